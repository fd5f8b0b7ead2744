import type { ReportFacts } from './facts'
import { rulesOf, sentencesOf } from './sentences'

const parts = (text: string) => text.split(/[，,]/)

/** Who says it of themselves: 老人听不清 is about somebody else. */
const own = '^(?:我|本人|自己|因为|从小|天生|一直|现在|就?是|也|还|有点|[左右]?耳朵?)*'
const saysOfSelf = (said: string, words: string[]) => parts(said).some(part => new RegExp(`${own}(?:${words.join('|')})`).test(part))

/** How far the nearest of the words is from a fear. What is feared mostly follows: 喜欢夜班安静，怕开口. */
function distanceFrom(fears: string[], said: string) {
  const placesOf = (words: string[]) => [...said.matchAll(new RegExp(words.join('|'), 'g'))].map(({ index }) => index)
  const places = placesOf(fears)
  return (words: string[]) => Math.min(
    ...placesOf(words).flatMap(at => places.map(fear => at >= fear ? at - fear : said.length + fear - at)),
  )
}

/** What its user is afraid of or can't do, in their own words, and whether the job really has it. */
export function worryIn({ reason, effort }: ReportFacts, facts: Set<string>) {
  const [[fears, calm], ...rows] = rulesOf('worry').map(fields => fields.map(field => field.split('、')))
  const topics = rows.map(([[name], words, cases, marks]) => ({ name, words, cases, mark: marks?.[0] }))
  const sentences = `${reason}。${effort}`.replace(/哪怕|恐怕|可怕/g, '').split(/[。！？!?\n；;]/)
  const answered = ({ name, words, cases, mark }: typeof topics[number], said: string) => ({
    name,
    words,
    canTry: mark === '可以试',
    said: said.trim().replace(/^(?:可是|不过|但是?|就是|只是)/, ''),
    isTrue: cases.some(one => facts.has(one)),
  })
  for (const topic of topics.filter(({ mark }) => mark === '不用怕')) {
    const said = sentences.find(said => saysOfSelf(said, topic.words))
    if (said)
      return answered(topic, said)
  }
  for (const said of sentences) {
    const isLiked = (part: string) => part.includes('喜欢') && !/不[太怎么]*喜欢/.test(part)
    const feared = parts(said).filter(part => !isLiked(part) && !calm.some(word => part.includes(word))).join('，')
    const distance = distanceFrom(fears, feared)
    const found = topics
      .map(topic => ({ topic, far: distance(topic.words) }))
      .filter(({ far }) => far < Infinity)
      .sort((a, b) => a.far - b.far)
    // "怕转行以后降薪" is afraid for the money.
    const [first, second] = found
    const closest = first?.topic.name === '转行' && second?.far < feared.length ? second : first
    if (closest)
      return answered(closest.topic, said)
  }
}
export type Worry = NonNullable<ReturnType<typeof worryIn>>

/** "腰也不太好" is 腰不好. */
const bare = (text: string) => text.replace(/[也都就又太]|有点/g, '')

/** An ailment that a text speaks of, and what to say about it. */
export function ailmentIn(said: string) {
  for (const { conditions: [words], text } of sentencesOf('health')) {
    const word = words.split('、').find(word => bare(said).includes(word))
    if (word)
      return text.replace('{word}', word)
  }
  return ''
}

/** A word to whoever speaks of an ailment: first a doctor, then the job. */
export const healthIn = ({ reason, effort }: ReportFacts) => ailmentIn(`${reason}。${effort}`)

/** Whoever can't hear, or wants no calls, isn't shown work on the phone. */
export const avoidsCalls = ({ reason, effort }: ReportFacts) => `${reason}。${effort}`.split(/[。！？!?\n；;]/).some(said =>
  saysOfSelf(said, ['听不见', '听不清', '听障', '聋(?!校)'])
  || /(?:不用|不想|不要|不爱|不喜欢|没法|不能|讨厌|怕|[打接]不了)[总再一直天老是去]*[打接]?电话/.test(said))

/** Whoever says that they study beside their work needn't look for a school. */
export const isStudyingBeside = ({ reason, effort }: ReportFacts) => `${reason}。${effort}`.split(/[。！？!?\n；;]/).some(said =>
  saysOfSelf(said, ['正?(?:在读|读着).{0,6}(?:函授|自考|成人|开放大学|夜大|大专|专科|专升本|本科)']))
