import type { Flag } from '../records'

/** The price for a project or camp: from yuan to fen, with 2 % off for job-seeking members. */
export const projectFee = (price: number, user?: { ifCourseMember: Flag }) =>
  Math.round(price * (user?.ifCourseMember ? 98 : 100))

const digits = [...'零壹贰叁肆伍陆柒捌玖']
const places = ['', '拾', '佰', '仟']

/** Up to four digits: 1980 is 壹仟玖佰捌拾. */
const fourInWords = (amount: number) => [...String(amount)]
  .map((digit, index, all) => digit === '0' ? '零' : digits[Number(digit)] + places[all.length - 1 - index])
  .join('')
  .replace(/零+/g, '零')
  .replace(/零$/, '')

/** An amount of whole yuan in words, as contracts have it: 23800 is 贰万叁仟捌佰元整. */
export function yuanInWords(price: number) {
  const [above, below] = [Math.floor(price / 10_000), price % 10_000]
  const words = [above && `${fourInWords(above)}万`, above && below && below < 1000 && '零', below && fourInWords(below)]
  return `${words.filter(Boolean).join('') || '零'}元整`
}
