import type { Taken } from '@domain/calls'
import type { CvBasic, EmailBody, EmailSendInfo, JobEmail, Lang, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatDate } from '@domain/dates'
import { letterKinds, letters } from '@domain/jobs/letters'
import { refusals } from '@domain/money/memberships'
import { availability } from '@domain/people/profileText'
import { ownResume } from '@domain/resumes/borrowed'
import { emptyBasic } from '@domain/resumes/newResume'
import { formatPhone } from '@domain/resumes/paper/filters'
import { escapeHtml } from '@domain/richText'
import { bareNumber, isEmail, isMobile } from '@domain/validators'
import { request } from '../../limits'
import { check, isOutdated, Refusal } from '../../refusals'
import { isAbout } from '../resumes/owner'
import { richText } from '../resumes/resumes'
import { westernName } from '../resumes/translation/names'
import { oneOf } from '../writing/wordLists'
import { clauses, englishFacts, letterFacts, withoutEndedJobs } from './letterFacts'

declare module '../../store' {
  interface Kinds {
    jobEmail: JobEmail
    emailSendInfo: EmailSendInfo
  }
}

declare module '..' {
  interface Services { jobEmails: JobEmails }
}

export const provides: Provides = { jobEmails: services => new JobEmails(services) }

type Contacts = Pick<CvBasic, 'phone' | 'email'>

/** The letters that users keep for their applications, and the mails that they have sent themselves. */
export class JobEmails {
  readonly records: Records<JobEmail>
  readonly sent: Records<EmailSendInfo>

  constructor(private services: Pick<Services, 'resumes' | 'store'>) {
    const { store } = services
    this.records = store.records('jobEmail')
    this.sent = store.records('emailSendInfo')
  }

  of(user: User) {
    const list = this.asOfNow(this.records.find({ userId: user.id }, { latestFirst: true }), user)
    const count = (lang: number) => list.filter(email => email.lang === lang).length
    return {
      list,
      defaultJobEmailInfo: list.find(({ ifDefault }) => ifDefault) ?? null,
      langChn: count(0),
      langEng: count(1),
    }
  }

  owned(id: unknown, user: User) {
    const letter = this.records.get(id)
    // It may be one of several things that go with an application.
    if (letter?.userId !== user.id)
      throw new Refusal('求职信不存在或已删除', 404)
    return this.asOfNow([letter], user)[0]
  }

  /** What the app has filled in follows the online resume and the wishes. What its writer has put otherwise stays. */
  private asOfNow(letters: JobEmail[], user: User) {
    const { resumes, store } = this.services
    const resume = letters.length ? resumes.records.get(user.onlineCvId) : undefined
    if (!resume)
      return letters
    const now = this.said(user)
    const told = withoutEndedJobs(resumes.shown(resume).info[0], formatDate(store.now()))
    return letters.map((letter) => {
      const { said = {} } = letter
      const changed = Object.keys(now).filter(clause => said[clause] !== now[clause])
      const emailBody = changed
        .filter(clause => said[clause])
        .reduce((text, clause) => text.replaceAll(said[clause], () => now[clause]), letter.emailBody)
      const kept = changed.length ? this.records.note(letter, { emailBody, said: { ...said, ...now } }) : letter
      return { ...kept, emailBody: told(kept.emailBody) }
    })
  }

  /** Where employers answer: at the address in the resume that they get. Many accounts have none of their own. */
  sender(user: User, sent: { cvId?: number }[] = []) {
    const addressIn = (cvId?: number) => cvId ? this.services.resumes.basic(cvId).email : ''
    const addresses = [
      ...[...sent.map(({ cvId }) => cvId), user.onlineCvId].map(addressIn),
      user.email,
      ...this.services.resumes.local(user).map(({ id }) => addressIn(id)),
    ]
    return { id: user.id, email: addresses.find(isEmail) ?? '' }
  }

  /** Applications are in the language of what is sent: their letter, or else the resume. */
  langOf(sent: { cvId?: number }[]) {
    const resumes = sent.flatMap(({ cvId }) => cvId ? this.services.resumes.records.get(cvId) ?? [] : [])
    return resumes.length && resumes.every(({ lang }) => lang === 1) ? 1 : 0
  }

  /** In English as their English resume names them: the one that is `sent`, or else the latest. */
  nameIn(lang: number, user: User, sent: { cvId?: number }[] = []) {
    const { resumes } = this.services
    const name = resumes.nameOf(user)
    if (!lang)
      return name
    const own = resumes.of(user).filter(({ id }) => isAbout(resumes.basic(id), user))
    const inEnglish = [...sent.flatMap(({ cvId }) => resumes.remembered(cvId, user) ?? []), ...own]
      .filter(({ lang }) => lang === 1)
      .map(({ id }) => resumes.basic(id).name)
      .find(name => name && !/\p{Script=Han}/u.test(name))
    return inEnglish || user.userEnglishName || westernName(name)
  }

  /** What a mail says whose sender has written nothing. */
  unwritten(user: User, sent: { cvId?: number, name: string }[], jobName = '') {
    const lang = this.langOf(sent)
    const name = this.nameIn(lang, user, sent)
    const hasResume = sent.some(({ cvId, name }) => cvId || /简历|r[eé]sum[eé]|\bcv\b/i.test(name))
    if (lang) {
      const wish = jobName && `, and I would like to apply for the position of ${jobName}`
      return `Hello. ${name && `My name is ${name}${wish}. `}My résumé is attached.`
    }
    const file = hasResume ? '附件是我的简历，请查收。' : sent.length ? '请查收附件。' : '期待您的回复。'
    return `您好，${name && `我是${name}${jobName && `，想应聘${jobName}`}。`}${file}`
  }

  /** The only letter is the one that applications carry. */
  create(user: User, { begun, ...body }: Taken<'app/email/jobemailinfo/save'>) {
    const unheard = begun ? this.records.first({ userId: user.id, begun }) : undefined
    // It was kept already, by a call that got no answer: what was written since belongs to the same letter.
    if (unheard)
      return this.update(user, { ...body, id: unheard.id })
    const lang = this.allowedLang(user, body)
    const letter = this.records.insert({
      userId: user.id,
      begun,
      lang,
      emailTitle: titleIn(body),
      emailBody: richText(body.emailBody),
      said: this.said(user),
      ifDefault: this.records.count({ userId: user.id }) ? 0 : 1,
    })
    this.checkLength(user)
    return letter
  }

  /** Pages read all letters at once. More than anybody writes would take everybody's time. */
  private checkLength({ id: userId }: User) {
    if (JSON.stringify(this.records.find({ userId })).length > request.text)
      throw new Refusal('求职信太多了，请先删除不再用的')
  }

  /** Without a membership there is one letter in each language: none may become a second, either. */
  private allowedLang(user: User, { lang: wanted }: { lang?: number }, now?: Lang): Lang {
    const lang = wanted === 1 ? 1 : 0
    if (lang !== now)
      check(refusals.jobEmail(user, this.records.count({ userId: user.id, lang })), 403)
    return lang
  }

  /** Each page sends what it changes: the name alone, or the whole letter. */
  update(user: User, { begun, gmtRead, ...body }: Taken<'app/email/jobemailinfo/update'>) {
    const { id, lang, ...before } = this.owned(body.id, user)
    if (isOutdated(before, gmtRead) && begun !== before.begun)
      throw new Refusal('求职信在别处更新过，请看过后再保存', 409)
    const letter = this.records.update(id, {
      ...(begun && { begun }),
      emailTitle: titleIn(body),
      ...(body.lang !== undefined && { lang: this.allowedLang(user, body, lang) }),
      ...(body.emailBody !== undefined && { emailBody: richText(body.emailBody) }),
    })
    if (letter.emailBody.length > before.emailBody.length)
      this.checkLength(user)
    return letter
  }

  /** The resume that goes with letters: the online one, or the only one. Of several each may name another number. */
  private companion(user: User) {
    const online = this.services.resumes.records.get(user.onlineCvId)
    if (online)
      return online
    const [only, ...others] = this.services.resumes.local(user)
    return others.length ? undefined : only
  }

  /** How that says that its owner is reached. */
  contacts(user: User): Contacts {
    const resume = this.companion(user)
    const { phone, email } = resume ? this.services.resumes.basic(resume.id) : emptyBasic
    return { phone, email }
  }

  /** What of this none of the user's resumes says any more. */
  unnamed(user: User, { phone, email }: Contacts): Contacts {
    const { resumes } = this.services
    const known = resumes.of(user).map(({ id }) => resumes.basic(id))
    return {
      phone: known.some(one => one.phone === phone) ? '' : phone,
      email: known.some(one => one.email === email) ? '' : email,
    }
  }

  /**
   * A letter names the same phone number and address as the resume beside it, also after they have changed. So does a
   * mail that is sent again.
   */
  follow({ id: userId }: User, before: Contacts, now: Contacts) {
    const renewed = renewing(before, now)
    if (!renewed)
      return
    const anew = ({ emailTitle, emailBody }: Pick<JobEmail, 'emailTitle' | 'emailBody'>) =>
      ({ emailTitle: renewed(emailTitle), emailBody: renewed(emailBody) })
    this.records.find({ userId }).forEach(letter => this.records.note(letter, anew(letter)))
    this.sent.find({ userId }).forEach(mail => this.sent.note(mail, { again: anew(mail.again ?? mail) }))
  }

  /** The same for a letter or a mail that comes only now, and was begun with other `contacts`. */
  followed<Sent extends Taken<'app/email/jobemailinfo/save'>>(user: User, sent: Sent): Sent {
    const { contacts, emailTitle, emailBody } = sent
    const renewed = contacts && renewing(contacts, this.contacts(user))
    return renewed ? { ...sent, emailTitle: renewed(emailTitle), emailBody: emailBody && renewed(emailBody) } : sent
  }

  /**
   * How the resume that is `enclosed` says that its owner is reached, of several the first in this language. Employers
   * always read it in the online one; others may hide it.
   */
  told(user: User, enclosed: { cvId?: number }[], lang = 0) {
    const resumes = enclosed
      .flatMap(({ cvId }) => this.services.resumes.remembered(cvId, user) ?? [])
      .filter(({ ifHideInfo, ifOnline }) => ifOnline || !ifHideInfo)
    const resume = resumes.find(resume => resume.lang === lang) ?? resumes.at(0)
    return resume && this.services.resumes.basic(resume.id)
  }

  /**
   * A letter or a mail as it fits the resume that is `enclosed`: where it names the number or address of the account or
   * of another resume, it names this one's. Resumes of friends and their numbers aren't its writer's.
   */
  fitted<Text extends Pick<JobEmail, 'emailTitle' | 'emailBody'> & { lang?: number }>(
    user: User,
    text: Text,
    enclosed: { cvId?: number }[] = [],
  ): Text {
    const { resumes } = this.services
    // Their account may call them otherwise than their resumes do.
    const writers = [user.userName, resumes.nameOf(user)].filter(Boolean).map(userName => ({ ...user, userName }))
    const isOwn = (basic: CvBasic) => writers.some(writer => isAbout(basic, writer))
    const now = this.told(user, enclosed, text.lang)
    if (!now || !isOwn(now))
      return text
    const { phone, email } = now
    const known = resumes.records.find({ userId: user.id }).map(({ id }) => resumes.basic(id))
    const former = [{ phone: user.tel, email: user.email }, ...known.filter(isOwn)]
    function renewed(text: string) {
      // Whoever names the right one may name another beside it.
      const missing = {
        phone: bareNumber(text).includes(bareNumber(phone)) ? '' : phone,
        email: text.includes(email) ? '' : email,
      }
      return former.reduce((text, before) => renewing(before, missing)?.(text) ?? text, text)
    }
    return { ...text, emailTitle: renewed(text.emailTitle), emailBody: renewed(text.emailBody) }
  }

  copy(user: User, id: unknown) {
    const { emailTitle, emailBody, said, lang } = this.owned(id, user)
    check(refusals.copyJobEmail(user), 403)
    this.records.insert({ userId: user.id, lang, emailTitle, emailBody, said, ifDefault: 0 })
    this.checkLength(user)
  }

  setDefault(user: User, id: unknown) {
    const email = this.owned(id, user)
    this.records.find({ userId: user.id, ifDefault: 1 }).forEach(other => this.records.note(other, { ifDefault: 0 }))
    this.records.note(email, { ifDefault: 1 })
  }

  clearDefault(user: User, id: unknown) {
    this.records.note(this.owned(id, user), { ifDefault: 0 })
  }

  /** The ready letters, with what the user's resume tells of such work already in its place. */
  templates(user: User, jobName = ''): EmailBody[] {
    const { known, filledIn } = this.filling(user, jobName)
    // Whoever has worked needs no graduate's letter first.
    const first: readonly number[] = letterKinds.find(({ name }) => known.有工作经验 && name === '跳槽求职')?.ids ?? []
    const rank = ({ id, lang }: EmailBody) => lang * 2 - Number(first.includes(id))
    return letters
      .map(({ content, ...letter }) => ({ ...letter, content: filledIn(content) }))
      .sort((a, b) => rank(a) - rank(b))
  }

  /** What such letters say of the user by now, by the clauses that they say it in. */
  private said(user: User): Record<string, string> {
    const { filledIn } = this.filling(user)
    return Object.fromEntries(clauses.map(clause => [clause, filledIn(clause)]).filter(([, said]) => !said.includes('【')))
  }

  private filling(user: User, jobName = '') {
    const local = this.services.resumes.local(user)
    const english = local.find(({ lang }) => lang === 1)
    const resume = this.services.resumes.records.get(user.onlineCvId) ?? local.find(({ lang }) => !lang) ?? english
    const basic = resume && this.services.resumes.basic(resume.id)
    const [info] = resume ? ownResume(this.services.resumes.shown(resume)).info : [{}]
    const name = basic?.name || user.userName
    const phone = basic?.phone || user.tel
    const { email } = this.sender(user)
    const wishes = this.services.store.records('userJobInfo').first({ userId: user.id })
    const wanted = (jobName || wishes?.preferenceJob || '').split(',')
    const inEnglish = english && ownResume(this.services.resumes.shown(english)).info[0]
    const known: Record<string, string | undefined> = {
      ...letterFacts(info, wishes, formatDate(this.services.store.now()), wanted, inEnglish),
      ...inEnglish && englishFacts(inEnglish, wanted),
      姓名: name,
      电话: phone,
      邮箱: email,
      Name: this.nameIn(1, user),
      Phone: phone,
      Email: email,
    }
    const isFree = /立即|随时/.test(availability(user, wishes))
    // Not every school has majors, not everybody is still there, has an address, or must give notice.
    const fitting = (content: string) => content
      .replaceAll('【专业】专业', known.学校 && !known.专业 ? '' : '【专业】专业')
      .replaceAll('的学生【姓名】', known.已毕业 ? '毕业的【姓名】' : '的学生【姓名】')
      .replace(/，邮箱：【邮箱】| or at 【Email】/, email ? '$&' : '')
      .replace('到岗时间可以商量', isFree ? '可以立即到岗' : '$&')
      .replace(/My starting date is open to discussion|I am available from 【date】/, isFree ? 'I can start immediately' : '$&')
    const filledIn = (content: string) => {
      const facts = content.includes('【一句话介绍自己】') && known.在那里做过的一件事
        ? { ...known, 做过的一件事: known.在那里做过的一件事 }
        : known
      return fitting(content).replace(/【([^【】]+)】/g, (gap, name) => facts[name] ? escapeHtml(facts[name]) : gap)
    }
    return { known, filledIn }
  }
}

/**
 * Where one of two numbers or addresses stands by itself. It may also be the end of somebody else's, or the name of a
 * mailbox, which keeps it. What is right already may hold the old one.
 */
const alone = (pair: string[]) => new RegExp(pair[0].includes('@')
  ? `(?<![\\w.+-])${oneOf(pair)}(?![\\w-]|\\.\\w)`
  : `(?<=(?<!\\d)(?:(?:00)?86)?)${oneOf(pair)}(?![\\d@])`, 'gi')

/** People also write 138-0000-0000, as the printed resume does, or with blanks. A +86 stays where it stands. */
function written({ phone = '', email }: Contacts) {
  const bare = bareNumber(phone.replace(/^00/, ''))
  return isMobile(bare)
    ? [bare, email, ...['-', ' '].map(gap => formatPhone(bare).replaceAll('-', gap))]
    : [phone, email]
}

/** Puts how somebody is reached `now` in the place of how they were; nothing where that is the same. */
function renewing(before: Contacts, now: Contacts) {
  const present = written(now)
  const changed = written(before)
    .map((old, index) => [old, present[index]])
    .filter(([old, present]) => old !== present && old?.length > 6 && present?.length > 6)
    .map(pair => pair.map(escapeHtml))
  const renewed = (text: string) =>
    changed.reduce((text, pair) => text.replace(alone(pair), () => pair[1]), text)
  return changed.length ? renewed : undefined
}

function titleIn({ emailTitle }: { emailTitle: string }) {
  if (!emailTitle)
    throw new Refusal('请填写邮件主题')
  return emailTitle
}
