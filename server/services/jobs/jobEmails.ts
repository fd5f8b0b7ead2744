import type { Taken } from '@domain/calls'
import type { EmailBody, EmailSendInfo, JobEmail, Lang, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Facts } from './letterFacts'
import { formatDate } from '@domain/dates'
import { aboutJob, letterKinds, letters, missingIn, outdatedIn } from '@domain/jobs/letters'
import { refusals } from '@domain/money/memberships'
import { availability } from '@domain/people/profileText'
import { hasName } from '@domain/resumes/onlineResume'
import { isEmail } from '@domain/validators'
import { request } from '../../limits'
import { check, Refusal } from '../../refusals'
import { richText } from '../../richText'
import { isAbout } from '../resumes/owner'
import { westernName } from '../resumes/translation/names'
import { filledIn, letterFacts } from './letterFacts'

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

/** What goes along: resumes and files. */
type Enclosed = { cvId?: number }[]

/** For which position and resumes facts are asked. */
interface Asked { jobName?: string, enclosed?: Enclosed }

/** The codes that pages have sent along. */
const styleIn = ({ emailStyle, ifUseCard }: Pick<JobEmail, 'emailStyle' | 'ifUseCard'>) => ({
  ...emailStyle !== undefined && { emailStyle },
  ...ifUseCard !== undefined && { ifUseCard },
})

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
    const list = this.records.find({ userId: user.id }, { latestFirst: true }).map(this.filled(user))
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
    return this.filled(user)(letter)
  }

  /** What was still open as a letter was written, say before there was a resume, may be known by now. */
  private filled(user: User) {
    let facts: Facts | undefined
    return (letter: JobEmail) => missingIn(letter.emailBody)
      ? { ...letter, emailBody: filledIn(letter.emailBody, facts ??= this.facts(user)) }
      : letter
  }

  /** What is still open in a letter or a mail, or says otherwise of its writer than the resumes beside it. */
  faultIn(user: User, { emailTitle, emailBody }: Pick<JobEmail, 'emailTitle' | 'emailBody'>, enclosed?: Enclosed) {
    const { resumes, store } = this.services
    const own = resumes.of(user)
    const people = own.map(({ id }) => resumes.basic(id)).filter(hasName).map(({ name }) => name)
    const now = own.length ? this.facts(user, { enclosed }) : {}
    return missingIn(emailBody) || outdatedIn([emailTitle, emailBody], now, formatDate(store.now()), people)
  }

  /**
   * What is true of the user now, by the online resume or else the latest, and by their wishes. Their name and how they
   * are reached stand as in the resume that is `enclosed`, if it shows that.
   */
  facts(user: User, { jobName = '', enclosed = [] }: Asked = {}): Facts {
    const { resumes, store } = this.services
    const local = resumes.local(user)
    const english = local.find(({ lang }) => lang === 1)
    const resume = resumes.records.get(user.onlineCvId) ?? local.find(({ lang }) => !lang) ?? english
    const info = resume ? resumes.told(resume).info[0] : {}
    const inEnglish = english && resumes.told(english).info[0]
    const wishes = store.records('userJobInfo').first({ userId: user.id })
    const wanted = (jobName || wishes?.preferenceJob || '').split(',')
    const isEnclosed = enclosed.some(({ cvId }) => cvId === resume?.id)
    const told = (isEnclosed ? [] : enclosed)
      .flatMap(({ cvId }) => resumes.remembered(cvId, user) ?? [])
      .filter(({ ifHideInfo }) => !ifHideInfo)
      .concat(resume ?? [])
      .map(({ id }) => ({ cvId: id, ...resumes.basic(id) }))
    const phone = told.find(({ phone }) => phone)?.phone || user.tel
    const { email } = this.sender(user, told)
    return {
      ...letterFacts(info, wishes, formatDate(store.now()), wanted, inEnglish),
      姓名: this.nameIn(0, user, told),
      电话: phone,
      邮箱: email,
      Name: this.nameIn(1, user, enclosed),
      Phone: phone,
      Email: email,
      可以立即到岗: /立即|随时/.test(availability(user, wishes)) ? '是' : '',
    }
  }

  /** Where employers answer: at the address in the resume that they get. Many accounts have none of their own. */
  sender(user: User, sent: Enclosed = []) {
    const addressIn = (cvId?: number) => cvId ? this.services.resumes.basic(cvId).email : ''
    const addresses = [
      ...[...sent.map(({ cvId }) => cvId), user.onlineCvId].map(addressIn),
      user.email,
      ...this.services.resumes.local(user).map(({ id }) => addressIn(id)),
    ]
    return { id: user.id, email: addresses.find(isEmail) ?? '' }
  }

  /** Applications are in the language of what is sent: their letter, or else the resume. */
  langOf(sent: Enclosed) {
    const resumes = sent.flatMap(({ cvId }) => cvId ? this.services.resumes.records.get(cvId) ?? [] : [])
    return resumes.length && resumes.every(({ lang }) => lang === 1) ? 1 : 0
  }

  /** As the resume names them that is `sent`, and in English else the latest. */
  nameIn(lang: number, user: User, sent: Enclosed = []) {
    const { resumes } = this.services
    const own = lang ? resumes.of(user).filter(({ id }) => isAbout(resumes.basic(id), user)) : []
    const named = [...sent.flatMap(({ cvId }) => resumes.remembered(cvId, user) ?? []), ...own]
      .filter(resume => resume.lang === lang)
      .map(({ id }) => resumes.basic(id).name)
      .find(name => hasName({ name }) && !(lang && /\p{Script=Han}/u.test(name)))
    const name = named ?? resumes.nameOf(user)
    return lang && !named ? user.userEnglishName || westernName(name) : name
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
      ...styleIn(body),
      emailTitle: titleIn(body),
      emailBody: richText(body.emailBody),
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
  update(user: User, body: Taken<'app/email/jobemailinfo/update'>) {
    const { id, lang, ...before } = this.owned(body.id, user)
    const letter = this.records.update(id, {
      ...styleIn(body),
      emailTitle: titleIn(body),
      ...(body.lang !== undefined && { lang: this.allowedLang(user, body, lang) }),
      ...(body.emailBody !== undefined && { emailBody: richText(body.emailBody) }),
    })
    if (letter.emailBody.length > before.emailBody.length)
      this.checkLength(user)
    return letter
  }

  copy(user: User, id: unknown) {
    const { emailTitle, emailBody, lang, ...letter } = this.owned(id, user)
    check(refusals.copyJobEmail(user), 403)
    this.records.insert({ userId: user.id, lang, emailTitle, emailBody, ...styleIn(letter), ifDefault: 0 })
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
    const facts = this.facts(user, { jobName })
    // Whoever has worked needs no graduate's letter first.
    const first: readonly number[] = letterKinds.find(({ name }) => facts.有工作经验 && name === '跳槽求职')?.ids ?? []
    const rank = ({ id, lang }: EmailBody) => lang * 2 - Number(first.includes(id))
    return letters
      .map(({ content, ...letter }) => ({ ...letter, content: aboutJob(filledIn(content, facts), jobName) }))
      .sort((a, b) => rank(a) - rank(b))
  }
}

function titleIn({ emailTitle }: { emailTitle: string }) {
  if (!emailTitle)
    throw new Refusal('请填写邮件主题')
  return emailTitle
}
