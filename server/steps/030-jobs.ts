import type { Step } from '.'
import { companyIn, mailOf } from './texts/company'
import text from './texts/jobs.md?raw'
import { positionIn } from './texts/position'

/** Adds sample companies and their positions. */
export const fill: Step = ({ positions }) => {
  text.trim().split(/^# /m).slice(1).forEach((company, index) => {
    const [head, ...entries] = company.split(/^\* /m)
    const { facts, mail } = companyIn(head)
    const { id } = positions.companies.insert({ ...facts, companyLogo: `sample/company${index + 1}.svg` })
    for (const entry of entries)
      positions.records.insert(positionIn(entry, id, mailOf('jobs', mail)))
  })
}
