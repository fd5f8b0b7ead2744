import type { Resume } from '@domain/records'
import { plainLines } from '@domain/richText'
import { isCertificate, isTool } from '../professions/professions'

const certificates = /证|资格|职称|考试|certif/i
/** Everybody has these, or may not work without them: there is little to ask about them. */
const usual
  = /英语[四六]级|CET|普通话|Mandarin|计算机等级|驾照|驾驶证|作业证|操作证|执业|护考|健康证|(?:从业|教师)资格|记者证|^(?:Excel|Word|PPT|PowerPoint|Office|Microsoft|WPS|英语|English|C1|C2|暂?无)$|能力|精神|意识/i
const contests = /赛|杯|奥林匹克|挑战|等奖|第.名|冠军|contest|competition|olympiad/i
const prizes = /奖|优秀|三好|荣誉|award|medal|scholarship|honou?r/i
const hobbies = /爱好|兴趣|interest|hobb/i
/** Adobe Premiere Pro, Node.js: names have capitals, and as many words as they like. */
const programs = /[A-Z][A-Za-z\d]+(?:\.[a-z]+)?[+#]*(?: [A-Z][A-Za-z\d]*[+#]*)*/g
const isProgram = (name: string) => name.split(' ').every(word => /^[A-Z\d]/.test(word))
/** How well: 熟练使用PS and Java（精通） are PS and Java. */
const level = /^能?(?:(?:熟练|精通|熟悉|掌握|了解|擅长)(?:使用|操作(?!系统)|运用|应用(?![文统数])|掌握)?|会(?:使用|操作|用))\s*|[\s（(:：]{1,2}(?:熟练|精通|熟悉|掌握|了解|良好|一般)[）)]?$/g
const isWon = (name: string) => prizes.test(name) || contests.test(name)

/** What somebody names in lists: what they can do, what they have passed and won, and what they like. */
export function abilitiesOf({ skillOrCert = [], cert = [], skill = [] }: Partial<Resume['info'][0]>) {
  const sorted = { skill: [] as string[], cert: [] as string[], prize: [] as string[], hobby: [] as string[] }
  for (const { customName = '', skillorcertInfoEntityList = [] } of skillOrCert) {
    const ofCertificates = certificates.test(customName) && !/技能|skill/i.test(customName)
    for (const { name } of skillorcertInfoEntityList) {
      const isPassed = ofCertificates || isCertificate(name)
      const kind = hobbies.test(customName) ? 'hobby' : isWon(name) ? 'prize' : isPassed ? 'cert' : 'skill'
      sorted[kind].push(name)
    }
  }
  for (const name of cert.map(({ cert }) => String(cert ?? '')))
    sorted[isWon(name) ? 'prize' : 'cert'].push(name)
  const told = skill
    .flatMap(({ description }) => plainLines(description).match(programs) ?? [])
    // Spring Cloud Alibaba is one thing, Java MySQL Redis are three.
    .flatMap((names) => {
      const words = names.split(' ')
      return words.filter(word => isTool(word) || usual.test(word)).length > 1 ? words : names
    })
  sorted.skill.push(...told.filter(name => !isCertificate(name)))

  const some = (names: string[], longest: number) =>
    [...new Set(names)]
      .filter(name => name && (name.length <= longest || isProgram(name)) && !usual.test(name))
      .slice(0, 6)
  return {
    skills: some(sorted.skill.map(name => name.replace(level, '')), 14),
    // 你考了CFA二级考试, whether they write that they have passed or not.
    certificates: some(sorted.cert.map(name => name.replace(/^已?通过了?|(?:已|一次性?)?(?:通?过|合格)$/g, '').trim()), 20),
    // Nobody takes part in a scholarship.
    contests: some(sorted.prize.filter(name => contests.test(name.replace(/[一二三]等奖学金|奖学金/g, ''))), 30),
    hobbies: some(sorted.hobby.filter(name => !/[、，,]/.test(name)), 8),
  }
}
