import type { Services } from '../../services'
import { companyOf, mailOf, parts } from './company'
import { positionIn } from './position'

const headings: Record<string, string> = { 做: '你会做什么', 要: '我们希望你', 得: '你会得到' }
/** Converts "做 a；b" to a heading with a list. */
const withLists = (text: string) =>
  text.replace(/^([做要得]) (.+)$/gm, (_, kind, list: string) =>
    [`## ${headings[kind]}`, ...list.split('；').map(point => `- ${point}`)].join('\n'))

/**
 * Adds positions of existing or new companies. An existing company only needs its short name and the mail address for
 * applications. A single word instead of an address marks the positions as samples.
 */
export function addPositions(services: Services, text: string) {
  parts(text, '#').slice(1).forEach((company) => {
    const [head, ...positions] = parts(company, '*')
    const { id, companyName, mail } = companyOf(services, head)
    const resumeEmail = mailOf('jobs', mail ?? companyName)
    services.positions.records.insertAll(positions.map(position => positionIn(withLists(position), id, resumeEmail)))
  })
}
