import { parseTable } from '@domain/tables/rows'
import table from './degrees.tsv?raw'

const splitList = (text: string) => text.split(' ').filter(Boolean)
/**
 * The degrees and how they are written, from the highest to the lowest. The names of schools contain the words in the
 * column `alone`, such as 中专, so that these only count if they are the whole text.
 */
const degreeRows = parseTable<Record<'code' | 'words' | 'english' | 'alone', string>>(table)
  .map(({ code, words, english, alone = '' }) => ({ code: Number(code), words: splitList(words), english: splitList(english), alone: splitList(alone) }))

/** The spellings of English degrees: "BSc" is also "B.Sc.", and "Master" also "Master's". */
const spellings = (words: string[]) =>
  words
    .map(word =>
      /^[A-Z]+(?:[a-z]{1,3}[A-Z]*)?[a-z]?$/.test(word) && word.length < 6
        ? [...word].join('\\.?')
        : `${word}(?:'?s)?`,
    )
    .join('|')
const degreeSuffix = '(?:学历|学位|毕业|在读|文化(?:程度)?)?'

const patterns = degreeRows.map(({ code, words, english, alone }) => ({
  code,
  pattern: alone.length
    ? new RegExp(`^(?:${alone.join('|').replace('HighSchool', 'High School(?: Diploma)?')})${degreeSuffix}$`, 'im')
    : new RegExp(`${words.join('|')}|\\b(?:${spellings(english)})(?![\\w'])`),
}))

/** The code of the degree in a text, as in `domain/resumes/resumeCodes`: 4 for 本科 and "BSc". */
export const degreeIn = (text: string) => patterns.find(({ pattern }) => pattern.test(text))?.code

const chineseDegrees = degreeRows.flatMap(({ words }) => words).join('|')
const subjects = 'Science|Arts|Engineering|Philosophy|Business Administration|Commerce|Laws?|Economics|Technology|Education|Fine Arts|Applied Science'
/** A degree with the words around it: （全日制本科学历）, "BSc (Hons) in", "Bachelor of Science degree". */
const degreeWithDetails = new RegExp([
  `^(?:${degreeRows.flatMap(({ alone }) => alone).join('|')})${degreeSuffix}$`,
  `[（(]?(?:全日制|非全日制|统招|自考|成人|函授|在职)*(?:${chineseDegrees})(?:研究生)?${degreeSuffix}[）)]?`,
  `\\b(?:${spellings(degreeRows.flatMap(({ english }) => english))})(?![\\w'])\\.?(?: [Dd]egree)?(?: of (?:${subjects})| of [A-Z]\\w+(?= in ))?(?:\\s*\\((?:Hons|Honours)\\))?(?:\\s+in\\b)?`,
].join('|'), 'g')

/** Removes the degree from a text: "护理学（本科）" and "BSc in Physics" become the subject. */
export const withoutDegree = (text: string) => text.replace(degreeWithDetails, '').replace(/^[\s,.-]*(?:(?:of|in) )?|[（(]\s*[）)]/g, '').trim()
