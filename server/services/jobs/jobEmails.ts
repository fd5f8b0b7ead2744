import type { Taken } from '@domain/calls'
import type { EmailBody, JobEmail, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Resumes } from '../resumes/resumes'
import { letters } from '@domain/jobs/letters'
import { refusals } from '@domain/money/memberships'
import { escapeHtml } from '@domain/richText'
import { majors } from '@domain/tables/majors'
import { schools } from '@domain/tables/schools'
import { check, own, Refusal } from '../../refusals'
import { richText } from '../resumes/resumes'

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

  constructor(store: Store, private resumes: Resumes) {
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

  /** Where employers answer: many accounts have no address of their own, but the resume names one. */
  sender({ id, email, onlineCvId }: User) {
    return { id, email: (onlineCvId && this.resumes.basic(onlineCvId).email) || email }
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
      ...(body.emailBody !== undefined && { emailBody: richText(body.emailBody) }),
    })
  }

  copy(user: User, id: unknown) {
    const { emailTitle, emailBody, lang } = this.owned(id, user)
    check(refusals.copyJobEmail(user), 403)
    this.records.insert({ userId: user.id, lang, emailTitle, emailBody, ifDefault: 0 })
  }

  setDefault(user: User, id: unknown, on = true) {
    const email = this.owned(id, user)
    this.records.find({ userId: user.id, ifDefault: 1 }).forEach(other => this.records.note(other, { ifDefault: 0 }))
    if (on)
      this.records.note(email, { ifDefault: 1 })
  }

  /** The ready letters, with what the user's resume tells already in its place. */
  templates(user: User): EmailBody[] {
    const resume = this.resumes.records.get(user.onlineCvId) ?? this.resumes.local(user)[0]
    const basic = resume && this.resumes.basic(resume.id)
    const school = resume && this.resumes.items.find({ resumeId: resume.id, section: 'education', delFlag: 1 }, { by: 'sort' })[0]
    const known: Record<string, string | undefined> = {
      姓名: basic?.name || user.userName,
      电话: basic?.phone || user.tel,
      学校: school?.schoolName,
      专业: school?.specialtyName,
      Name: user.userEnglishName,
      Phone: basic?.phone || user.tel,
      University: schools.find(({ name }) => name === school?.schoolName)?.nameEn,
      Major: majors.find(({ name }) => name === school?.specialtyName)?.nameEn,
    }
    return letters.map(({ content, ...letter }) => ({ ...letter, content: content.replace(/【(.+?)】/g, (gap, name) => known[name] ? escapeHtml(known[name]) : gap) }))
  }
}

function titleIn({ emailTitle }: { emailTitle: string }) {
  if (!emailTitle)
    throw new Refusal('请填写邮件主题')
  return emailTitle
}
