import type { Word } from './words'
import { common } from './common'
import states from './states.tsv?raw'
import { dictionary, pairsIn } from './words'

const known = dictionary(() => [...common(), ...pairsIn(states)])
const counted: [RegExp, string][][] = [
  [[/^Class of (20\d\d)$/, '$1届'], [/^Aged (\d+)$/, '$1岁']],
  [[/^(?:20)?(\d\d)年?应?届[^,，、/]*$/, 'Class of 20$1'], [/^(20\d\d)级[^,，、/]*$/, 'Enrolled in $1'], [/^(\d+)岁$/, 'Aged $1']],
]

/** What somebody is at the moment: in a year at the university, out of it, at work, or so many years old. */
export const state: Word = (name, to) => {
  const form = counted[to].find(([written]) => written.test(name))
  return form ? name.replace(...form) : known(name, to) ?? known(name.replace(/在读$/, ''), to)
}
