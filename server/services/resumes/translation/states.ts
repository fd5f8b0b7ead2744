import type { Word } from './words'
import { common } from './common'
import states from './states.tsv?raw'
import { dictionary, pairsIn } from './words'

const known = dictionary(() => [...common(), ...pairsIn(states)])
/** Of a year, only the schooling may be left out, and never what somebody has added, such as 每周到岗4天. */
const counted: [RegExp, string][][] = [
  [[/^Class of (20\d\d)$/, '$1届'], [/^Enrolled in (20\d\d)$/, '$1级'], [/^Aged (\d+)$/, '$1岁']],
  [[/^(?:20)?([0-4]\d)年?应?届[应届高校本专大科硕博士研究毕业学生]*$/, 'Class of 20$1'], [/^(20\d\d)级[本专大科硕博士研究学新生]*$/, 'Enrolled in $1'], [/^(\d+)岁$/, 'Aged $1']],
]

/** What somebody is at the moment: in a year at the university, out of it, at work, or so many years old. */
export const state: Word = (name, to) => {
  const form = counted[to].find(([written]) => written.test(name))
  return form ? name.replace(...form) : known(name, to) ?? known(name.replace(/在读$/, ''), to)
}
