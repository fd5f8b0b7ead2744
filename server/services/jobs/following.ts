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

/**
 * What ready letters say of their sender, with enough around each gap that nothing else can be meant. A new school
 * brings its date along; where students have added more of themselves, that belongs to the old one, and both stay.
 */
const clauses = [
  '【学校】【专业】专业的【姓名】，【毕业时间】毕业',
  '【学校】【专业】专业的学生【姓名】，【毕业时间】毕业',
  '【学校】【专业】专业的学生【姓名】，想',
  '【姓名】，【一句话介绍自己】，',
  '我是【姓名】，',
  '>【姓名】<',
  '到岗【每周几天】，时间是',
  '天，时间是【从几月到几月】',
  '天以上，时间是【从几月到几月】',
  '>到岗时间可以商量，我的电话',
  'My name is 【Name】,',
  'My name is 【Name】. ',
  '>【Name】<',
  'My subject is 【Major】, at 【University】, and I would like',
  '>My starting date is open to discussion. You can reach me',
  '>I am available from 【date】. You can reach me',
]

/** A gap in a sentence, which goes on behind it. 【专业】历史学 is a heading. */
const openGap = /【[^【】]+】(?=[，。,.【]|专业|毕业)/g

const typedMonths = /(?<=天(?:以上)?，时间是)(\d{4})年(\d{1,2})月[到至-](?:(\d{4})年)?(\d{1,2})月(?=。)/g

/** Months of an internship that are over give way to those of the next one, also where their writer has typed them. */
export const withoutPast = (text: string, now: number, next?: string) =>
  text.replace(typedMonths, (months, year, start, endYear, end) => {
    const isClear = endYear || Number(start) <= Number(end)
    return isClear && (endYear ?? year) * 12 + Number(end) < now ? next || '【从几月到几月】' : months
  })

/** Where one of two names stands: what is right already may hold the old one. 小红书 is no 小红, and 李明辉 no 李明. */
const named = (pair: string[]) => new RegExp(`${oneOf(pair)}(?!(?![的是在应敬求毕谨])\\p{Script=Han})`, 'gu')

/**
 * Where one of these numbers or addresses stands by itself. It may also be the end of somebody else's, or the name of a
 * mailbox or, behind a letter, of a WeChat account, which keep it.
 */
const alone = (contacts: string[]) => new RegExp(contacts[0].includes('@')
  ? `(?<![\\w.+-])${oneOf(contacts)}(?![\\w-]|\\.\\w)`
  : `(?<=(?<![a-z\\d])(?:(?:00)?86)?)${oneOf(contacts)}(?![\\d@])`, 'gi')

/** People also write 138-0000-0000, as the printed resume does, or with blanks. A +86 stays where it stands. */
function contactsIn({ 电话: phone = '', 邮箱: email = '' }: Facts) {
  const bare = bareNumber(phone.replace(/^00/, ''))
  return isMobile(bare)
    ? [bare, email, ...['-', ' '].map(gap => formatPhone(bare).replaceAll('-', gap))]
    : [phone, email]
}

/**
 * A letter says what is true `now` where a ready one said what was true `before`, or has a gap. All else is its
 * writer's own and stays, but for names, numbers and addresses, which are found wherever they stand.
 */
export function following(before: Facts, now: Facts) {
  const changed = (of: (facts: Facts) => string[]) => {
    const present = of(now)
    return of(before)
      .map((old, index) => [old, present[index] ?? ''].map(escapeHtml))
      .filter(([old, present]) => old && present && old !== present)
  }
  // What nobody knows any more stays, too. Months that are over are a gap again.
  const said = clauses
    .map(clause => [filledIn(clause, before), filledIn(clause, now)])
    .filter(([old, present]) => [...present.matchAll(/【([^】]+)/g)].every(([gap, name]) => now[name] || old.includes(gap)))
  // 高峰 is a word, too, that may mean something else.
  const names = changed(({ 姓名 = '', Name = '' }) => [姓名, Name]).filter(([old]) => wordsIn(old).length > 1)
  const contacts = changed(contactsIn).filter(pair => pair.every(({ length }) => length > 6))
  return (text: string) => {
    const told = said.reduce((text, [old, present]) => text.replaceAll(old, () => present), text)
    const filled = told.replace(openGap, gap => filledIn(gap, before) === gap ? filledIn(gap, now) : gap)
    const called = names.reduce((text, pair) => text.replace(named(pair), () => pair[1]), filled)
    return contacts.reduce((text, pair) => text.replace(alone(pair), () => pair[1]), called)
  }
}
