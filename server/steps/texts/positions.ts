import type { Services } from '../../services'
import { companyOf, mailOf, parts } from './company'
import { positionIn } from './position'

const headings: Record<string, string> = { 做: '你会做什么', 要: '我们希望你', 得: '你会得到' }
/** "做 a；b" is a heading with a list below it. */
const inFull = (text: string) =>
  text.replace(/^([做要得]) (.+)$/gm, (_, kind, list: string) =>
    [`## ${headings[kind]}`, ...list.split('；').map(point => `- ${point}`)].join('\n'))

/**
 * Puts positions in, by companies old and new. A company that is known needs its name and mail address only. Where that
 * address is whole, as in `jobs@velto.cn`, applications go there, and nothing is marked as a sample.
 */
export function addPositions(services: Services, text: string) {
  parts(text, '#').slice(1).forEach((company) => {
    const [head, ...positions] = parts(company, '*')
    const { id, companyName, mail } = companyOf(services, head)
    const resumeEmail = mailOf('jobs', mail ?? companyName)
    services.jobs.records.insertAll(positions.map(position => positionIn(inFull(position), id, resumeEmail)))
  })
}
