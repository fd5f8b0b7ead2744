import type { Resume } from '@domain/records'
import { plainLines } from '@domain/richText'
import { isCertificate, isTool } from '../professions/certificates'

const certificates = /证|资格|职称|考试|certif/i
/** Skills and certificates that are too common to ask about, or mandatory for the job anyway. */
const tooCommon
  = /英语[四六]级|CET|普通话|Mandarin|计算机等级|驾照|驾驶证|作业证|操作证|执业|护考|健康证|(?:从业|教师)资格|记者证|^(?:Excel|Word|PPT|PowerPoint|Office|Microsoft|WPS|英语|English|C1|C2|暂?无)$|能力|精神|意识/i
const contests = /赛|杯|奥林匹克|挑战|等奖|第.名|冠军|contest|competition|olympiad/i
const prizes = /奖|优秀|三好|荣誉|award|medal|scholarship|honou?r/i
const hobbies = /爱好|兴趣|interest|hobb/i
/** Names of software consist of capitalised words: Node.js, Adobe Premiere Pro. */
const software = /[A-Z][A-Za-z\d]+(?:\.[a-z]+)?[+#]*(?: [A-Z][A-Za-z\d]*[+#]*)*/g
const isSoftware = (name: string) => name.split(' ').every(word => /^[A-Z\d]/.test(word))
/** The skill level, which is removed: 熟练使用PS and Java（精通） become PS and Java. */
const skillLevel = /^能?(?:(?:熟练|精通|熟悉|掌握|了解|擅长)(?:使用|操作(?!系统)|运用|应用(?![文统数])|掌握)?|会(?:使用|操作|用))\s*|[\s（(:：]{1,2}(?:熟练|精通|熟悉|掌握|了解|良好|一般)[）)]?$/g
const isPrize = (name: string) => prizes.test(name) || contests.test(name)

/** The skills, certificates, contests and hobbies in a resume that are worth a question. */
export function abilitiesOf({ skillOrCert = [], cert = [], skill = [] }: Partial<Resume['info'][0]>) {
  const sorted = { skill: [] as string[], cert: [] as string[], prize: [] as string[], hobby: [] as string[] }
  for (const { customName = '', skillorcertInfoEntityList = [] } of skillOrCert) {
    const isCertificateList = certificates.test(customName) && !/技能|skill/i.test(customName)
    for (const { name } of skillorcertInfoEntityList) {
      const isCert = isCertificateList || isCertificate(name)
      const kind = hobbies.test(customName) ? 'hobby' : isPrize(name) ? 'prize' : isCert ? 'cert' : 'skill'
      sorted[kind].push(name)
    }
  }
  for (const name of cert.map(({ cert }) => String(cert ?? '')))
    sorted[isPrize(name) ? 'prize' : 'cert'].push(name)
  const mentioned = skill
    .flatMap(({ description }) => plainLines(description).match(software) ?? [])
    // Spring Cloud Alibaba is one name, Java MySQL Redis are three.
    .flatMap((names) => {
      const words = names.split(' ')
      return words.filter(word => isTool(word) || tooCommon.test(word)).length > 1 ? words : names
    })
  sorted.skill.push(...mentioned.filter(name => !isCertificate(name)))

  const select = (names: string[], maxLength: number) =>
    [...new Set(names)]
      .filter(name => name && (name.length <= maxLength || isSoftware(name)) && !tooCommon.test(name))
      .slice(0, 6)
  return {
    skills: select(sorted.skill.map(name => name.replace(skillLevel, '')), 14),
    // The question says 你考了…, so that 已通过 is removed.
    certificates: select(sorted.cert.map(name => name.replace(/^已?通过了?|(?:已|一次性?)?(?:通?过|合格)$/g, '').trim()), 20),
    // Scholarships aren't contests.
    contests: select(sorted.prize.filter(name => contests.test(name.replace(/[一二三]等奖学金|奖学金/g, ''))), 30),
    hobbies: select(sorted.hobby.filter(name => !/[、，,]/.test(name)), 8),
  }
}
