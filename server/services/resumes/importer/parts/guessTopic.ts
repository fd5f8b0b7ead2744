import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import { dateBefore, periodIn } from '../words/dates'
import { looksLike } from '../words/looksLike'

/** Words in unknown titles that tell their section: 家教经历, "Community Service". */
const hints: [topic: SectionKey, words: RegExp][] = [
  ['education', /教育|学历|education/i],
  ['practice', /实习|工作|兼职|勤工|务工|家教|带[教团]|\bjob|internship|experience/i],
  ['project', /项目|作品|工程|实训|project|\bwork\b|engagement/i],
  ['research', /研究|论文|research/i],
  ['schoolyard', /校|志愿|社区|社团|community|campus|volunteer|service/i],
]

/** Guesses the section of a title that headings.tsv doesn't have, by its words and the lines below it. */
export function guessTopic(title: string, lines: Line[]): SectionKey {
  const dated = lines.map(({ cells }) => periodIn(cells.join('\t')) ?? dateBefore(cells.join('\t'))).filter(date => !!date)
  if (lines[0]?.markedAs !== 'entry' && !dated.length) {
    const isSkill = /技能|技术|工具|操作|基本功|能力|语言|skill|language|method|tool/i.test(title)
    return isSkill ? 'skill' : /(?:情况|业绩|成果)$/.test(title) ? 'custom' : 'personal'
  }
  if (lines.every(({ markedAs }) => markedAs === 'entry') && /奖|荣誉|竞赛|证书|资格|honou?r|award|certificat/i.test(title))
    return 'cert'
  const names = dated.map(({ rest }) => rest.split(/[\s，,|]+/))
  const isOf = (look: (text: string) => boolean) => names.some(texts => texts.some(look))
  const likely = isOf(looksLike.role) ? isOf(looksLike.company) && 'practice' : isOf(looksLike.school) && 'education'
  // 演出经历 at a theatre is work. Single concerts, 培训经历 and 比赛经历 aren't.
  const isWork = !/[训学修赛]经历$/.test(title) && dated.some(({ period }) => period.startTime)
  const isOther = likely === 'practice' ? !isWork : title.endsWith('经历')
  return hints.find(([, words]) => words.test(title))?.[0] ?? ((!isOther && likely) || 'custom')
}
