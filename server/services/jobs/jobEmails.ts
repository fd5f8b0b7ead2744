import type { Taken } from '@domain/calls'
import type { EmailBody, JobEmail, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Resumes } from '../resumes/resumes'
import { formatDate } from '@domain/dates'
import { letters } from '@domain/jobs/letters'
import { refusals } from '@domain/money/memberships'
import { ownResume } from '@domain/resumes/borrowed'
import { escapeHtml } from '@domain/richText'
import { isEmail } from '@domain/validators'
import { check, own, Refusal } from '../../refusals'
import { categoryOf } from '../questions/studies'
import { richText } from '../resumes/resumes'
import { westernName } from '../resumes/translation'
import { letterFacts } from './letterFacts'

declare module '../../store' {
  interface Kinds {
    jobEmail: JobEmail
  }
}

declare module '..' {
  interface Services { jobEmails: JobEmails }
}

export const provides: Provides = { jobEmails: ({ store, resumes }) => new JobEmails(store, resumes) }

/** The letters that users keep for their applications. */
export class JobEmails {
  readonly records: Records<JobEmail>

  constructor(private store: Store, private resumes: Resumes) {
    this.records = store.records('jobEmail')
  }

  of(user: User) {
    const list = this.records.find({ userId: user.id }, { latestFirst: true })
    const count = (lang: number) => list.filter(email => email.lang === lang).length
    return {
      list,
      defaultJobEmailInfo: list.find(({ ifDefault }) => ifDefault) ?? null,
      langChn: count(0),
      langEng: count(1),
    }
  }

  owned(id: unknown, user: User) {
    return own(this.records.get(id), user)
  }

  /** Where employers answer: at the address in the resume that they get. Many accounts have none of their own. */
  sender(user: User, sent: { cvId?: number }[] = []) {
    const addressIn = (cvId?: number) => cvId ? this.resumes.basic(cvId).email : ''
    const addresses = [
      ...[...sent.map(({ cvId }) => cvId), user.onlineCvId].map(addressIn),
      user.email,
      ...this.resumes.local(user).map(({ id }) => addressIn(id)),
    ]
    return { id: user.id, email: addresses.find(isEmail) ?? '' }
  }

  /** The only letter is the one that applications carry. */
  create(user: User, body: Taken<'app/email/jobemailinfo/save'>) {
    const lang = body.lang === 1 ? 1 : 0
    const { langChn, langEng, list } = this.of(user)
    check(refusals.jobEmail(user, lang ? langEng : langChn), 403)
    return this.records.insert({
      userId: user.id,
      lang,
      emailTitle: titleIn(body),
      emailBody: richText(body.emailBody),
      ifDefault: list.length ? 0 : 1,
    })
  }

  /** Each page sends what it changes: the name alone, or the whole letter. */
  update(user: User, body: Taken<'app/email/jobemailinfo/update'>) {
    const { id } = this.owned(body.id, user)
    this.records.update(id, {
      emailTitle: titleIn(body),
      ...(body.lang !== undefined && { lang: body.lang === 1 ? 1 : 0 }),
      ...(body.emailBody !== undefined && { emailBody: richText(body.emailBody) }),
    })
  }

  copy(user: User, id: unknown) {
    const { emailTitle, emailBody, lang } = this.owned(id, user)
    check(refusals.copyJobEmail(user), 403)
    this.records.insert({ userId: user.id, lang, emailTitle, emailBody, ifDefault: 0 })
  }

  setDefault(user: User, id: unknown) {
    const email = this.owned(id, user)
    this.records.find({ userId: user.id, ifDefault: 1 }).forEach(other => this.records.note(other, { ifDefault: 0 }))
    this.records.note(email, { ifDefault: 1 })
  }

  clearDefault(user: User, id: unknown) {
    this.records.note(this.owned(id, user), { ifDefault: 0 })
  }

  /** The ready letters, with what the user's resume tells already in its place. */
  templates(user: User): EmailBody[] {
    const resume = this.resumes.records.get(user.onlineCvId) ?? this.resumes.local(user)[0]
    const basic = resume && this.resumes.basic(resume.id)
    const [info] = resume ? ownResume(this.resumes.whole(resume)).info : [{}]
    const name = basic?.name || user.userName
    const wishes = this.store.records('userJobInfo').first({ userId: user.id })
    const known: Record<string, string | undefined> = {
      ...letterFacts(info, wishes, formatDate(this.store.now())),
      姓名: name,
      电话: basic?.phone || user.tel,
      Name: user.userEnglishName || westernName(name),
      Phone: basic?.phone || user.tel,
    }
    const category = categoryOf(basic?.expectJob || wishes?.preferenceJob)
    // Hospitals and schools are no companies, not every school has majors, and not everybody is still there.
    const fitting = (content: string) => content
      .replaceAll('贵公司', ['医疗健康', '教育培训', '公共事业'].includes(category ?? '') ? '贵单位' : '贵公司')
      .replaceAll('【专业】专业', known.学校 && !known.专业 ? '' : '【专业】专业')
      .replaceAll('的学生【姓名】', known.已毕业 ? '毕业的【姓名】' : '的学生【姓名】')
    const filledIn = (content: string) =>
      fitting(content).replace(/【([^【】]+)】/g, (gap, name) => known[name] ? escapeHtml(known[name]) : gap)
    return letters.map(({ content, ...letter }) => ({ ...letter, content: filledIn(content) }))
  }
}

function titleIn({ emailTitle }: { emailTitle: string }) {
  if (!emailTitle)
    throw new Refusal('请填写邮件主题')
  return emailTitle
}
