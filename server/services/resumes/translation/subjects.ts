import type { Lang } from '@domain/records'
import type { Pair, Word } from './words'
import { majors } from '@domain/tables/majors'
import colleges from './colleges.tsv?raw'
import otherMajors from './majors.tsv?raw'
import { all, dictionary, pairsIn } from './words'

const majorNames = (): Pair[] => [...majors.map(({ name, nameEn }) => [name, nameEn] as const), ...pairsIn(otherMajors)]
const subject = dictionary(majorNames)
const field = dictionary(() => [...pairsIn(colleges), ...majorNames()])

/** 英语（师范） as English (Teacher Education), and back. */
export const major: Word = (name, to) => {
  const known = subject(name, to)
  if (known)
    return known
  const taught = subject(/^(.+?)(?:[（(]?师范类?[）)]?| \(Teacher Education\))$/.exec(name.trim())?.[1] ?? '', to)
  return taught && `${taught}${['（师范）', ' (Teacher Education)'][to]}`
}

/** 外国语学院 as School of Foreign Languages and 护理系 as Department of Nursing, and back. */
function schoolOf(name: string, to: Lang) {
  const [, chinese, series, kind, english] = /^(?:(.+?)(?:学院|(系))|(.+?) of (.+))$/.exec(name) ?? []
  const own = [english, chinese][to] ?? ''
  const fieldIn = (name: string) => field(name, to) ?? (to ? field(`${name}学`, to) : undefined)
  const known = fieldIn(own) ?? all(own.split(/[与和]| and /), fieldIn, ['与', ' and '][to])
  if (to)
    return known && `${series ? 'Department' : 'School'} of ${known}`
  // 护理系, but 哲学系; 哲学院, but 数学学院.
  return known && (kind === 'Department'
    ? `${known.replace(/(?<![数化科文哲法])学$/, '')}系`
    : `${known.replace(/(?<![数化科])学$/, '')}学院`)
}

export const college: Word = (name, to) => field(name, to) ?? schoolOf(name.trim(), to)
