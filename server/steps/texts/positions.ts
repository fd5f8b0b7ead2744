import type { Services } from '../../services'
import { companyIn, fields } from './company'
import { positionIn } from './position'

const headings: Record<string, string> = { 做: '你会做什么', 要: '我们希望你', 得: '你会得到' }
/** "做 a；b" is a heading with a list below it. */
const inFull = (text: string) =>
  text.replace(/^([做要得]) (.+)$/gm, (_, kind, list: string) =>
    [`## ${headings[kind]}`, ...list.split('；').map(point => `- ${point}`)].join('\n'))

/** Puts sample positions in, by companies old and new. */
export function addPositions({ jobs }: Services, text: string) {
  const known = new Map(jobs.companies.find().map(company => [company.companyNickName, company.id]))

  text.trim().split(/^# /m).slice(1).forEach((company) => {
    const [head, ...positions] = company.split(/^\* /m)
    const [name, address] = fields(head)
    const id = known.get(name)
    const { facts, mail } = companyIn(head)
    const companyId = id ?? jobs.companies.insert({ ...facts, companyLogo: '' }).id
    jobs.records.insertAll(positions.map(position =>
      positionIn(inFull(position), companyId, `jobs@${id ? address : mail}.example`)))
  })
}
