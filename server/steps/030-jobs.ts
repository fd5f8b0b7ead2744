import type { Step } from '.'
import { companyIn, mailOf } from './texts/company'
import text from './texts/jobs.md?raw'
import { positionIn } from './texts/position'

/** Adds sample companies and their positions. */
export const fill: Step = ({ jobs }) => {
  text.trim().split(/^# /m).slice(1).forEach((company, index) => {
    const [head, ...positions] = company.split(/^\* /m)
    const { facts, mail } = companyIn(head)
    const { id } = jobs.companies.insert({ ...facts, companyLogo: `sample/company${index + 1}.svg` })
    for (const position of positions)
      jobs.records.insert(positionIn(position, id, mailOf('jobs', mail)))
  })
}
