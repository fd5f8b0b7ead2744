import type { SaidFacts } from '@domain/jobs/letters'
import { formatPhone } from '@domain/resumes/paper/filters'
import { escapeHtml } from '@domain/richText'
import { bareNumber, isMobile } from '@domain/validators'
import { oneOf, wordsIn } from '../writing/wordLists'

/** What is known of a letter's sender, by the names of the gaps in the ready ones. */
export type Facts = SaidFacts & Partial<Record<string, string>>

/** A ready letter with what is known in the place of its gaps. */
export function filledIn(content: string, facts: Facts) {
  // Where the letter has just named that job, the deed doesn't name it again.
  const deed = (content.includes('【一句话介绍自己】') && facts.在那里做过的一件事) || facts.做过的一件事
  const known: Facts = { ...facts, 做过的一件事: deed }
  return content
    // Not every school has majors, not everybody is still there, has an address, or must give notice.
    .replaceAll('【专业】专业', facts.学校 && !facts.专业 ? '' : '【专业】专业')
    .replaceAll('的学生【姓名】', facts.已毕业 ? '毕业的【姓名】' : '的学生【姓名】')
    .replace(/，邮箱：【邮箱】| or at 【Email】/, facts.邮箱 ? '$&' : '')
    .replace('到岗时间可以商量', facts.可以立即到岗 ? '可以立即到岗' : '$&')
    .replace(/My starting date is open to discussion|I am available from 【date】/, facts.可以立即到岗 ? 'I can start immediately' : '$&')
    .replace(/【([^【】]+)】/g, (gap, name) => known[name] ? escapeHtml(known[name]) : gap)
}

/** How ready letters say what somebody does, with enough around each gap that nothing else can be meant. */
const clauses = [
  '我是【学校】【专业】专业的学生【姓名】，',
  '我是【学校】【专业】专业的',
  '【毕业时间】毕业',
  '，【一句话介绍自己】，',
  '每周可以到岗【每周几天】',
  '时间是【从几月到几月】',
  '到岗时间可以商量',
  '的学生【姓名】，',
  'My subject is 【Major】, at 【University】,',
  'My starting date is open to discussion',
]

/**
 * Where one of two names stands: what is right already may hold the old one. Some are words, too: 高峰 is a name only in
 * "我是高峰，" or "应聘-高峰".
 */
const named = (pair: string[]) =>
  new RegExp(wordsIn(pair[0]).length > 1 ? oneOf(pair) : `(?<=^|[是叫的>_-]| is )${oneOf(pair)}(?=$|[ ，,.<_-])`, 'g')

/**
 * Where one of two numbers or addresses stands by itself. It may also be the end of somebody else's, or the name of a
 * mailbox, which keeps it.
 */
const alone = (pair: string[]) => new RegExp(pair[0].includes('@')
  ? `(?<![\\w.+-])${oneOf(pair)}(?![\\w-]|\\.\\w)`
  : `(?<=(?<!\\d)(?:(?:00)?86)?)${oneOf(pair)}(?![\\d@])`, 'gi')

/** People also write 138-0000-0000, as the printed resume does, or with blanks. A +86 stays where it stands. */
function contactsIn({ 电话: phone = '', 邮箱: email = '' }: Facts) {
  const bare = bareNumber(phone.replace(/^00/, ''))
  return isMobile(bare)
    ? [bare, email, ...['-', ' '].map(gap => formatPhone(bare).replaceAll('-', gap))]
    : [phone, email]
}

/** What they say where all of it is known: months that are over are a gap again. */
function saidIn(clause: string, facts: Facts) {
  const text = filledIn(clause, facts)
  const gaps = text.match(/(?<=【)[^【】]+/g) ?? []
  return gaps.every(name => facts[name]) ? text : ''
}

/**
 * A letter says what is true `now` where it says what was true `before`. What its writer has put otherwise stays, and
 * so does what nobody knows any more. Names, numbers and addresses are found wherever they stand, all else as ready
 * letters word it.
 */
export function following(before: Facts, now: Facts) {
  const pairs = (of: (facts: Facts) => string[], least = 1) => {
    const present = of(now)
    return of(before)
      .map((old, index) => [old, present[index] ?? ''])
      .filter(([old, present]) => old !== present && old.length >= least && present.length >= least)
  }
  const said = pairs(facts => clauses.map(clause => saidIn(clause, facts)))
  const names = pairs(({ 姓名 = '', Name = '' }) => [姓名, Name].map(escapeHtml), 2)
  const contacts = pairs(facts => contactsIn(facts).map(escapeHtml), 7)
  return (text: string) => {
    const told = said.reduce((text, [old, present]) => text.replaceAll(old, () => present), text)
    const called = names.reduce((text, pair) => text.replace(named(pair), () => pair[1]), told)
    return contacts.reduce((text, pair) => text.replace(alone(pair), () => pair[1]), called)
  }
}
