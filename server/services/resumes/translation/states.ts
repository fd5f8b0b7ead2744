import type { Translate } from './words'
import { commonNames } from './common'
import states from './states.tsv?raw'
import { dictionary, namePairs } from './words'

const lookUpState = dictionary(() => [...commonNames(), ...namePairs(states)])
/**
 * Years of study and ages, first from English to Chinese, then back. 2027届本科毕业生 becomes "Class of 2027", without 本科.
 * But a text with anything else, such as 每周到岗4天, isn't translated.
 */
const patterns: [RegExp, string][][] = [
  [[/^Class of (20\d\d)$/, '$1届'], [/^Enrolled in (20\d\d)$/, '$1级'], [/^Aged (\d+)$/, '$1岁']],
  [[/^(?:20)?([0-4]\d)年?应?届[应届高校本专大科硕博士研究毕业学生]*$/, 'Class of 20$1'], [/^(20\d\d)级[本专大科硕博士研究学新生]*$/, 'Enrolled in $1'], [/^(\d+)岁$/, 'Aged $1']],
]

/** Translates the current state of a person: a year at university, graduated, employed, or an age. */
export const translateState: Translate = (name, to) => {
  const form = patterns[to].find(([pattern]) => pattern.test(name))
  return form ? name.replace(...form) : lookUpState(name, to) ?? lookUpState(name.replace(/在读$/, ''), to)
}
