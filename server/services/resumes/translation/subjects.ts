import type { Lang } from '@domain/records'
import type { Pair, Translate } from './words'
import { majors } from '@domain/tables/majors'
import colleges from './colleges.tsv?raw'
import otherMajors from './majors.tsv?raw'
import { dictionary, namePairs, translateEach } from './words'

const majorNames = (): Pair[] => [
  ...majors.map(({ name, nameEn }) => [name, nameEn] as const),
  ...namePairs(otherMajors),
]
const lookUpMajor = dictionary(majorNames)
const lookUpCollege = dictionary(() => [...namePairs(colleges), ...majorNames()])

/** Translates majors: 英语（师范） as English (Teacher Education), and back. */
export const translateMajor: Translate = (name, to) => {
  const translation = lookUpMajor(name, to)
  if (translation)
    return translation
  const taught = lookUpMajor(/^(.+?)(?:[（(]?师范类?[）)]?| \(Teacher Education\))$/.exec(name.trim())?.[1] ?? '', to)
  return taught && `${taught}${['（师范）', ' (Teacher Education)'][to]}`
}

/**
 * Translates a college by its subject: 外国语学院 as School of Foreign Languages, 护理系 as Department of Nursing, and back.
 */
function translateCollegeBySubject(name: string, to: Lang) {
  const [, chinese, series, kind, english] = /^(?:(.+?)(?:学院|(系))|(.+?) of (.+))$/.exec(name) ?? []
  const fieldName = [english, chinese][to] ?? ''
  const fieldIn = (name: string) => lookUpCollege(name, to) ?? (to ? lookUpCollege(`${name}学`, to) : undefined)
  const translation = fieldIn(fieldName) ?? translateEach(fieldName.split(/[与和]| and /), fieldIn, ['与', ' and '][to])
  if (to)
    return translation && `${series ? 'Department' : 'School'} of ${translation}`
  // 护理学 becomes 护理系 but 哲学 becomes 哲学系; likewise 哲学院, but 数学学院.
  return translation && (kind === 'Department'
    ? `${translation.replace(/(?<![数化科文哲法])学$/, '')}系`
    : `${translation.replace(/(?<![数化科])学$/, '')}学院`)
}

/** Translates a college or department of a university. */
export const translateCollege: Translate = (name, to) =>
  lookUpCollege(name, to) ?? translateCollegeBySubject(name.trim(), to)
