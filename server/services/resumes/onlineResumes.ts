import type { ResumeRecord, User, UserJobInfo } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Resumes } from './resumes'
import { refusals } from '@domain/money/memberships'
import { ownSummary } from '@domain/resumes/advantage'
import { latestSchool, mayEndIn } from '@domain/resumes/besideWork'
import { finishedLines, sentences } from '@domain/resumes/borrowed'
import { newResume, onlineName } from '@domain/resumes/newResume'
import { hasName, sayLacking } from '@domain/resumes/onlineResume'
import { escapeHtml, oneLine, plainLines } from '@domain/richText'
import { isSameName } from '../people/names'

declare module '..' {
  interface Services { onlineResumes: OnlineResumes }
}

export const provides: Provides = { onlineResumes: ({ resumes, store }) => new OnlineResumes(resumes, store) }

/** The resume that applications use: what it needs, how it replaces another, and what the account learns of it. */
export class OnlineResumes {
  constructor(private resumes: Resumes, private store: Store) {}

  /** What the online resume still needs before an employer may see it. */
  lacking(user: User, jobInfo?: UserJobInfo | null) {
    const resume = this.resumes.records.get(user.onlineCvId)
    return resume
      ? sayLacking({ basic: this.resumes.basic(resume.id), user, jobInfo, resume: this.resumes.whole(resume) })
      : '请先创建在线简历'
  }

  /**
   * Makes this the resume that applications use. The former one becomes an ordinary resume, where the user may have
   * another.
   */
  putOnline(resume: ResumeRecord, user: User) {
    this.store.transaction(() => {
      const former = this.resumes.records
        .find({ userId: user.id, ifOnline: 1, delFlag: 1 })
        .filter(({ id }) => id !== resume.id)
      this.resumes.records.update(resume.id, { ifOnline: 1 })
      this.encloseAnew(user, resume.id)
      const refusal = refusals.create(user, this.resumes.counts(user), 0)
      for (const { id, resumeName: name } of former) {
        const resumeName = name === onlineName ? newResume.resumeName : name
        if (refusal)
          this.resumes.delete(id)
        else this.resumes.records.update(id, { ifOnline: 0, resumeName })
      }
      const basic = this.resumes.basic(resume.id)
      // Many have given a photo and their sex for applications alone.
      const [before] = former.map(({ id }) => this.resumes.basic(id))
      // Some apply for their parents, too: what is known of one of them isn't true of the other.
      const isOther = !!before && [before, basic].every(hasName)
        && !isSameName(before.name, basic.name) && before.phone !== basic.phone
      // What the account knows isn't asked again.
      const sex = this.store.records('userJobInfo').first({ userId: user.id })?.sex
      const known = {
        name: user.userName,
        phone: user.tel,
        email: user.email,
        ...!isOther && {
          birthday: user.birthday,
          gender: sex || user.gender || before?.gender,
          ...!basic.headImg && { headImg: before?.headImg, headImgId: before?.headImgId },
        },
      }
      const missing = Object.entries(known).filter(([field, value]) => value && !basic[field as 'name'])
      const { birthday } = this.resumes.basics.update(basic.id, Object.fromEntries(missing))
      // Nor is what spoke for them in the former one, where this one says nothing. What both say, once is enough.
      const [told, now] = [former[0], resume].map(one => one && ownSummary(this.resumes.whole(one)))
      const said = sentences(now)
      const lines = [plainLines(user.personalAdvantage), said.length ? '' : finishedLines(told)].flatMap(text => text.split('\n'))
      const left = isOther ? [] : [...new Set(lines)].filter(line => !said.includes(oneLine(line)))
      if (isOther && user.personalAdvantage) {
        const [summary] = this.resumes.whole(former[0]).info[0].personal
        const description = user.personalAdvantage + (summary?.description ?? '')
        this.resumes.replaceItems(former[0].id, 'personal', [{ ...summary, description }])
      }
      this.store.records('user').update(user.id, {
        onlineCvId: resume.id,
        ...birthday && { birthday },
        ...isOther && { graduationYear: '' },
        personalAdvantage: escapeHtml(left.join('\n').trim()),
      })
      this.tellSchool(resume.id, user)
      // Employers always see the schools.
      const schools = this.resumes.rows.first({ resumeId: resume.id, resumeModule: 'education', delFlag: 0 })
      if (schools)
        this.resumes.rows.update(schools.id, { delFlag: 1 })
    })
  }

  /** Where the former online resume went along with applications, also one that was deleted, the new one does. */
  private encloseAnew({ id: userId }: User, now: number) {
    const defaults = this.store.records('defaultFileList')
    const { id, chosen } = defaults.first({ userId }) ?? { id: 0, chosen: [] }
    const isFormer = ({ cvId = 0 }) => cvId !== now && !!this.resumes.records.get(cvId)?.ifOnline
    if (chosen.some(isFormer)) {
      const others = chosen.filter(one => !isFormer(one) && one.cvId !== now)
      defaults.update(id, { chosen: [{ cvId: now }, ...others] })
    }
  }

  /** The latest school of the online resume stands in the profile too. */
  tellSchool(resumeId: number, { id }: User) {
    const latest = latestSchool(this.resumes.ownEntries(resumeId, 'education'))
    if (!latest)
      return
    const users = this.store.records('user')
    const { schoolName, educationBackground = '', endTime, ifNow } = latest
    // 至今 tells no year: the one in the profile stays, unless it is that of an earlier school.
    const { graduationYear: told } = users.get(id)!
    const graduationYear = (!ifNow && endTime) || (mayEndIn(told, latest) ? told : '')
    users.update(id, { schoolName, graduationYear, educationBackground: String(educationBackground) })
  }
}
