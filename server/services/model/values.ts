import { valueOf } from './unfoundedClaims'

const months = 'january february march april may june july august september october november december'.split(' ')
const small = 'zero one two three four five six seven eight nine ten eleven twelve'.split(' ')
const ordinals = 'first second third fourth fifth sixth seventh eighth ninth tenth'.split(' ')
const tens = 'twenty thirty forty fifty sixty seventy eighty ninety'.split(' ')
const numberWords = new Map<string, number>([
  ...small.map((word, value) => [word, value] as const),
  ...ordinals.map((word, place) => [word, place + 1] as const),
  ...months.map((word, place) => [word, place + 1] as const),
  ...months.map((word, place) => [word.slice(0, 3), place + 1] as const),
  ...tens.map((word, place) => [word, (place + 2) * 10] as const),
  ['once', 1],
  ['twice', 2],
  ['double', 2],
  ['dozen', 12],
  ['half', 0.5],
  ['hundred', 100],
  ['thousand', 1000],
])

const units: Record<string, number> = {
  百: 100,
  千: 1e3,
  万: 1e4,
  亿: 1e8,
  成: 10,
  k: 1e3,
  w: 1e4,
  m: 1e6,
  thousand: 1e3,
  million: 1e6,
  billion: 1e9,
}
const numberPattern = /(\d[\d,]*(?:\.\d+)?)\s*(百万|[百千万亿成]|[kwm](?![a-z])|thousand|million|billion)?/gi

/**
 * The values of all numbers in a Chinese or English text: 1.2万 is 12,000. `figures` are those that are written in
 * digits.
 */
function valuesIn(text: string) {
  const figures = [...text.matchAll(numberPattern)].map(([, digits, unit = '']) => {
    const factor = [...(unit.length > 2 || /^[a-z]+$/i.test(unit) ? [unit.toLowerCase()] : unit)].reduce((product, one) => product * (units[one] ?? 1), 1)
    return Number((Number(digits.replaceAll(',', '')) * factor).toPrecision(12))
  })
  const inWords = [...text.toLowerCase().matchAll(/[a-z]+/g)].flatMap(([word]) => numberWords.get(word) ?? [])
  const numerals = (text.match(/[一二两三四五六七八九十百千]+/g) ?? []).map(valueOf)
  const halves = /半/.test(text) ? [0.5, 6, 30] : []
  const tenths = numerals.flatMap(value => (text.includes('成') ? value * 10 : []))
  return { figures, all: new Set([...figures, ...inWords, ...numerals, ...halves, ...tenths]) }
}

/** Whether two texts contain the same numbers. Those written in digits must occur in both. */
export function haveSameNumbers(text: string, otherText: string) {
  const [before, after] = [valuesIn(text), valuesIn(otherText)]
  return before.figures.every(value => after.all.has(value)) && after.figures.every(value => before.all.has(value))
}

const numerals = /(?<=第)一|一(?=[万亿])|[一二两三四五六七八九十百千]{2,}|[二两三四五六七八九十]/g
/** The numbers of a Chinese text in their order. 第二名 and 排名第2 both contain 2. */
export const figuresIn = (text: string) => valuesIn(text.replace(numerals, numeral => `${valueOf(numeral)}`)).figures
