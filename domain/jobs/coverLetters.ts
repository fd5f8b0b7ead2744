import type { EmailBody } from '../records'
import { hasPlaceholder } from '../resumes/borrowed'
import { escapeHtml, plainLines } from '../richText'
import { normalizePhoneNumber } from '../validators'

/** A cover letter that the app offers. The placeholders in 【】 are filled in from the user's resume. */
const letter = (id: number, title: string, ...lines: string[]): EmailBody =>
  ({ id, lang: id >= 6 ? 1 : 0, title, content: lines.map(line => `<p>${line}</p>`).join('') })

const achievementLine = '先说一件我做过的事：【做过的一件事】。更多经历在附件的简历里。'

export const letters: EmailBody[] = [
  letter(
    1,
    '应届求职',
    '您好：',
    '我是【学校】【专业】专业的【姓名】，【毕业时间】毕业，想应聘贵单位正在招聘的这个职位。',
    achievementLine,
    '希望有机会当面谈谈，我的电话：【电话】，邮箱：【邮箱】。',
    '感谢您抽时间阅读，祝工作顺利。',
    '【姓名】',
  ),
  letter(
    2,
    '实习求职',
    '您好：',
    '我是【学校】【专业】专业的学生【姓名】，想申请贵单位的实习职位。',
    '我每周可以到岗【每周几天】，时间是【从几月到几月】。',
    achievementLine,
    '希望有机会当面谈谈，我的电话：【电话】，邮箱：【邮箱】。',
    '期待您的回复。',
    '【姓名】',
  ),
  letter(
    3,
    '主动自荐',
    '您好：',
    '我是【姓名】，【一句话介绍自己】，希望加入贵单位。',
    achievementLine,
    '希望有机会当面谈谈；如果现在没有合适的位置，也请您留下这份简历。我的电话：【电话】，邮箱：【邮箱】。',
    '感谢您的时间。',
    '【姓名】',
  ),
  letter(
    5,
    '跳槽求职',
    '您好：',
    '我是【姓名】，【一句话介绍自己】，想应聘贵单位正在招聘的这个职位。',
    achievementLine,
    '到岗时间可以商量，我的电话：【电话】，邮箱：【邮箱】。',
    '期待与您交流。',
    '【姓名】',
  ),
  letter(
    6,
    'Graduate application',
    'Dear Hiring Manager,',
    'My name is 【Name】. My subject is 【Major】, at 【University】, and I would like to apply for the position you have advertised.',
    'One thing from my résumé, which is attached: 【one thing you did, and how it turned out】.',
    'I would be glad to tell you more. You can reach me on 【Phone】 or at 【Email】.',
    'Thank you for reading.',
    'Kind regards,',
    '【Name】',
  ),
  letter(
    8,
    'Internship or first contact',
    'Dear Hiring Manager,',
    'My name is 【Name】, and I am looking for a place in your team, as an intern or wherever I can be of use.',
    'One thing from my résumé, which is attached: 【one thing you did, and how it turned out】.',
    'I am available from 【date】. You can reach me on 【Phone】 or at 【Email】.',
    'Kind regards,',
    '【Name】',
  ),
  letter(
    9,
    'Experienced application',
    'Dear Hiring Manager,',
    'My name is 【Name】, and I would like to apply for the position you have advertised.',
    'One thing from my résumé, which is attached: 【one thing you did, and how it turned out】.',
    'My starting date is open to discussion. You can reach me on 【Phone】 or at 【Email】.',
    'Kind regards,',
    '【Name】',
  ),
]

/** Replaces "the position you have advertised" in a cover letter by the name of the position. */
export const withJobName = (content: string, jobName: string) => !jobName
  ? content
  : content.replace('正在招聘的这个职位', () => `的${escapeHtml(jobName)}职位`)
      .replace('the position you have advertised', found => /^[\x20-\x7E]+$/.test(jobName) ? `the position of ${escapeHtml(jobName)}` : found)

/** The types of cover letters, each with the ids of its Chinese and its English version. */
export const letterKinds = [
  { name: '应届求职', text: '第一份正式工作', ids: [1, 6] },
  { name: '跳槽求职', text: '有工作经验，或停了几年再回来', ids: [5, 9] },
  { name: '实习求职', text: '在校生找实习', ids: [2, 8] },
  { name: '主动自荐', text: '有没有招聘信息都可以', ids: [3, 8] },
] as const

/** Tips for writing to employers. */
export const letterTips = [
  { title: '主题怎么写', content: '招聘信息里有要求，就照着写；没有要求时写“应聘职位-姓名-学校或年限”，让对方不打开也知道是谁、投什么。' },
  { title: '正文写多长', content: '手机上一屏以内。说清三件事：你是谁，为什么是这个职位，哪一段经历能证明。其余的留给简历。' },
  { title: '怎么说自己的优势', content: '一个例子胜过三个形容词。把“沟通能力强”换成“组织过两百人的迎新，提前一周把分工讲清楚”。' },
  { title: '附件要注意什么', content: '简历用PDF，文件名写上姓名和职位。作品太大时放最好的一件，正文里说明其余的可以再发。' },
  { title: '什么时候发', content: '工作日上午更容易被当天看到。三到五个工作日没有回复，可以礼貌地跟进一次。' },
]

/** Matches placeholders without brackets, as in letters copied from websites: 尊敬的XX公司, 我是××大学, 在____工作. */
const blank = /(?:尊敬的|我[是叫])([x×]{2,})|(__)\p{Script=Han}/iu
const gapsIn = (text: string) => text.match(/【[^【】]+】|\[[^[\]]+\]/g) ?? []
const ownPlaceholders = new Set(letters.flatMap(({ content }) => gapsIn(content)))

const isUnfilled = (gap: string) => hasPlaceholder(gap) || /\bx{2,}(?![a-z])|某.{0,2}】|[你您]的|公司名称|^.(?:insert|your)\b/i.test(gap)
/** Matches placeholders that name a fact, such as 【公司名称】 and [Job Title]. */
const namesFact = new RegExp([
  '^.(?:贵|应聘|目标|联系|毕业)?(?:公司|单位|企业|学校|大学|院校|专业|姓名|名字|电话|手机|邮箱|职位|岗位|日期|时间)(?:名称?|号码?)?.$',
  '^.(?:company|employer|school|university|major|name|phone|email|number|address|position|job|title|date| )+.$',
].join('|'), 'i')

/** Matches a label that is followed by its value, such as 【姓名】林晓, but no salutation or signature. */
const label = /^(?![^】\]]{1,30}(?:名字?|name)[】\]]\n+(?:\d|\S*@))(?:【[^【】]+】|\[[^[\]]+\])(?!.*[：:]$)(?=[^\S\n]*[^\s，。,.【[]|\n+[^\n：:，,。！!【[]+$)/gm

/**
 * Returns a warning about the first placeholder that the user hasn't replaced, or ''. Letters also use brackets for
 * headings, such as 【自我介绍】, and for labels, such as 【姓名】林晓.
 */
export function blankWarning(emailBody: unknown) {
  const text = plainLines(emailBody)
    .replace(/^[^\p{L}\n【[]{1,5}(?=[【[])/gmu, '')
    .replace(/^[【[].*/gm, line => line.replace(/[\s｜|](?=[【[])/g, '\n').replace(/[^于在是自聘](?=【)/g, '$&\n'))
    .replace(label, name => isUnfilled(name) ? name : '')
  const gap = blank.exec(text)?.slice(1).find(Boolean)
    ?? gapsIn(text).find(gap => ownPlaceholders.has(gap) || namesFact.test(gap) || isUnfilled(gap))
  return gap ? `信里的${gap}还没有填写` : ''
}

const normalized = (contact = '') => normalizePhoneNumber(contact).toLowerCase()
const internshipPeriod = /天(?:以上)?，时间是.*?(\d{4})年(?:\d+月[到至-])?(\d+)月。/

/**
 * Returns a warning if a letter contradicts the `facts` in the resume, or ''. The letter may contain another phone
 * number or mail address, the name of another person in `people`, or an internship period that is over.
 */
export function outdatedFactWarning(
  texts: string[],
  facts: Partial<Record<string, string>>,
  today: string,
  people: string[],
) {
  // A letter may also contain a referee's contact details, so it is enough if the applicant's are among them. The
  // patterns are inside this function, which only the server uses: in the app, lookbehinds would break pages in Safari
  // before iOS 16.4.
  const contacts = {
    电话: /(?<!\d)1[3-9]\d([- ]?)\d{4}\1\d{4}(?!\d)/g,
    邮箱: /[\w.+-]{1,64}@[\w.-]+\w/g,
  }
  const names = people.filter(name => /^\p{Script=Han}{2,}$/u.test(name)).join('|')
  for (const text of texts.map(plainLines)) {
    for (const [name, pattern] of Object.entries({ ...contacts, ...names && { 姓名: new RegExp(names, 'g') } })) {
      const found = text.match(pattern)
      // The resume may contain two phone numbers.
      if (facts[name] && found && !found.some(contact => normalized(facts[name]).includes(normalized(contact))))
        return `信里的${name}是${found[0]}，简历里的是${facts[name]}`
    }
    const [, year, month] = internshipPeriod.exec(text) ?? []
    if (year && `${year}-${month.padStart(2, '0')}` < today.slice(0, 7))
      return '信里的实习时间已经过去了'
  }
  return ''
}
