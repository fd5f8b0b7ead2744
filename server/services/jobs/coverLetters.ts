import type { CallInput } from '@domain/calls'
import type { CoverLetter, EmailBody, EmailSendInfo, Lang, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { LetterFacts } from './letterFacts'
import { formatDate } from '@domain/dates'
import { blankWarning, letterKinds, letters, outdatedFactWarning, withJobName } from '@domain/jobs/coverLetters'
import { refusals } from '@domain/money/memberships'
import { availability } from '@domain/people/profileText'
import { hasName } from '@domain/resumes/onlineResume'
import { isEmail } from '@domain/validators'
import { bodyLimits } from '../../limits'
import { Refusal, refuseIf } from '../../refusals'
import { richText } from '../../utils/richText'
import { isAbout } from '../resumes/owner'
import { westernName } from '../resumes/translation/names'
import { filledIn, letterFacts } from './letterFacts'

declare module '../../store' {
  interface Kinds {
    jobEmail: CoverLetter
    emailSendInfo: EmailSendInfo
  }
}

declare module '..' {
  interface Services { coverLetters: CoverLetters }
}

export const provides: Provides = { coverLetters: services => new CoverLetters(services) }

/** The attachments of a mail. `cvId` is the id of a resume; files have none. */
type AttachedFiles = { cvId?: number }[]

/** The position and the attached resumes that the facts are for. */
interface FactsQuery { jobName?: string, attached?: AttachedFiles }

/** Fields that pages store with a letter and the server doesn't interpret. */
const styleIn = ({ emailStyle, ifUseCard }: Pick<CoverLetter, 'emailStyle' | 'ifUseCard'>) => ({
  ...emailStyle !== undefined && { emailStyle },
  ...ifUseCard !== undefined && { ifUseCard },
})

/** The user's cover letters, and the mails that they wrote themselves. */
export class CoverLetters {
  readonly records: Records<CoverLetter>
  readonly sent: Records<EmailSendInfo>

  constructor(private services: Pick<Services, 'resumes' | 'store'>) {
    const { store } = services
    this.records = store.records('jobEmail')
    this.sent = store.records('emailSendInfo')
  }

  of(user: User) {
    const list = this.records.find({ userId: user.id }, { latestFirst: true }).map(this.gapFiller(user))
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
    // `requireOwn` throws a general message. This message says that the letter is missing, and not the position or a
    // file.
    if (letter?.userId !== user.id)
      throw new Refusal('求职信不存在或已删除', 404)
    return this.gapFiller(user)(letter)
  }

  /**
   * Returns a function that fills gaps in a letter with facts that were unknown when the letter was written, for
   * example because the user had no resume yet.
   */
  private gapFiller(user: User) {
    let facts: LetterFacts | undefined
    return (letter: CoverLetter) => blankWarning(letter.emailBody)
      ? { ...letter, emailBody: filledIn(letter.emailBody, facts ??= this.facts(user)) }
      : letter
  }

  /** What should be corrected before sending: a gap in the text, or facts that contradict the attached resumes. */
  faultIn(user: User, { emailTitle, emailBody }: Pick<CoverLetter, 'emailTitle' | 'emailBody'>, attached?: AttachedFiles) {
    const { resumes, store } = this.services
    const ownResumes = resumes.of(user)
    const people = ownResumes.map(({ id }) => resumes.basic(id)).filter(hasName).map(({ name }) => name)
    const facts = ownResumes.length ? this.facts(user, { attached }) : {}
    const today = formatDate(store.now())
    return blankWarning(emailBody) || outdatedFactWarning([emailTitle, emailBody], facts, today, people)
  }

  /**
   * Facts about the user for letters, from the online resume or else the latest one, and from their job preferences.
   * Name and contacts are those of the attached resume, if it shows them.
   */
  facts(user: User, { jobName = '', attached = [] }: FactsQuery = {}): LetterFacts {
    const { resumes, store } = this.services
    const others = resumes.exceptOnline(user)
    const english = others.find(({ lang }) => lang === 1)
    const resume = resumes.records.get(user.onlineCvId) ?? others.find(({ lang }) => !lang) ?? english
    const info = resume ? resumes.withoutSamples(resume).info[0] : {}
    const inEnglish = english && resumes.withoutSamples(english).info[0]
    const preferences = store.records('userJobInfo').first({ userId: user.id })
    const wanted = (jobName || preferences?.preferenceJob || '').split(',')
    const isAttached = attached.some(({ cvId }) => cvId === resume?.id)
    const shownResumes = (isAttached ? [] : attached)
      .flatMap(({ cvId }) => resumes.findOwned(cvId, user) ?? [])
      .filter(({ ifHideInfo }) => !ifHideInfo)
      .concat(resume ?? [])
      .map(({ id }) => ({ cvId: id, ...resumes.basic(id) }))
    const phone = shownResumes.find(({ phone }) => phone)?.phone || user.tel
    const { email } = this.sender(user, shownResumes)
    return {
      ...letterFacts(info, preferences, formatDate(store.now()), wanted, inEnglish),
      姓名: this.nameIn(0, user, shownResumes),
      电话: phone,
      邮箱: email,
      Name: this.nameIn(1, user, attached),
      Phone: phone,
      Email: email,
      可以立即到岗: /立即|随时/.test(availability(user, preferences)) ? '是' : '',
    }
  }

  /** The reply address: the one in the attached resume, or else any address of the user. Many accounts have none. */
  sender(user: User, sent: AttachedFiles = []) {
    const addressIn = (cvId?: number) => cvId ? this.services.resumes.basic(cvId).email : ''
    const addresses = [
      ...[...sent.map(({ cvId }) => cvId), user.onlineCvId].map(addressIn),
      user.email,
      ...this.services.resumes.exceptOnline(user).map(({ id }) => addressIn(id)),
    ]
    return { id: user.id, email: addresses.find(isEmail) ?? '' }
  }

  /** The language of an application without a letter: that of the attached resumes. */
  langOf(sent: AttachedFiles) {
    const resumes = sent.flatMap(({ cvId }) => cvId ? this.services.resumes.records.get(cvId) ?? [] : [])
    return resumes.length && resumes.every(({ lang }) => lang === 1) ? 1 : 0
  }

  /**
   * The user's name in the attached resumes. For English letters, the name may also come from another resume or be
   * transcribed.
   */
  nameIn(lang: number, user: User, sent: AttachedFiles = []) {
    const { resumes } = this.services
    const ownResumes = lang ? resumes.of(user).filter(({ id }) => isAbout(resumes.basic(id), user)) : []
    const named = [...sent.flatMap(({ cvId }) => resumes.findOwned(cvId, user) ?? []), ...ownResumes]
      .filter(resume => resume.lang === lang)
      .map(({ id }) => resumes.basic(id).name)
      .find(name => hasName({ name }) && !(lang && /\p{Script=Han}/u.test(name)))
    const name = named ?? resumes.nameOf(user)
    return lang && !named ? user.userEnglishName || westernName(name) : name
  }

  /** The text of a mail whose sender wrote nothing. */
  defaultText(user: User, sent: { cvId?: number, name: string }[], jobName = '') {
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

  /** Creates a letter. The user's first letter becomes the default for applications. */
  create(user: User, { begun, ...body }: CallInput<'app/email/jobemailinfo/save'>) {
    const alreadyCreated = begun ? this.records.first({ userId: user.id, begun }) : undefined
    // The response to an earlier request got lost: the letter exists, and this is a newer text for it.
    if (alreadyCreated)
      return this.update(user, { ...body, id: alreadyCreated.id })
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

  /** Limits the total length of a user's letters, as pages load all of them at once. */
  private checkLength({ id: userId }: User) {
    if (JSON.stringify(this.records.find({ userId })).length > bodyLimits.text)
      throw new Refusal('求职信太多了，请先删除不再用的')
  }

  /** Throws if the user needs a membership for another letter in this language. */
  private allowedLang(user: User, { lang: wanted }: { lang?: number }, now?: Lang): Lang {
    const lang = wanted === 1 ? 1 : 0
    if (lang !== now)
      refuseIf(refusals.coverLetter(user, this.records.count({ userId: user.id, lang })), 403)
    return lang
  }

  /** Changes a letter, or only its name. */
  update(user: User, body: CallInput<'app/email/jobemailinfo/update'>) {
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
    refuseIf(refusals.copyCoverLetter(user), 403)
    this.records.insert({ userId: user.id, lang, emailTitle, emailBody, ...styleIn(letter), ifDefault: 0 })
    this.checkLength(user)
  }

  setDefault(user: User, id: unknown) {
    const email = this.owned(id, user)
    this.records.find({ userId: user.id, ifDefault: 1 })
      .forEach(other => this.records.updateQuietly(other, { ifDefault: 0 }))
    this.records.updateQuietly(email, { ifDefault: 1 })
  }

  clearDefault(user: User, id: unknown) {
    this.records.updateQuietly(this.owned(id, user), { ifDefault: 0 })
  }

  /** The letters that the app offers, filled in with facts from the user's resume. */
  templates(user: User, jobName = ''): EmailBody[] {
    const facts = this.facts(user, { jobName })
    // Letters for experienced applicants come first if the user has worked before.
    const first: readonly number[] = letterKinds.find(({ name }) => facts.有工作经验 && name === '跳槽求职')?.ids ?? []
    const rank = ({ id, lang }: EmailBody) => lang * 2 - Number(first.includes(id))
    return letters
      .map(({ content, ...letter }) => ({ ...letter, content: withJobName(filledIn(content, facts), jobName) }))
      .sort((a, b) => rank(a) - rank(b))
  }
}

function titleIn({ emailTitle }: { emailTitle: string }) {
  if (!emailTitle)
    throw new Refusal('请填写邮件主题')
  return emailTitle
}
