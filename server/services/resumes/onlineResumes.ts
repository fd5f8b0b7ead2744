import type { CvBasic, ResumeRecord, User, UserJobInfo } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Resumes } from './resumes'
import { refusals } from '@domain/money/memberships'
import { finishedLines, sentences } from '@domain/resumes/borrowed'
import { newResume, onlineName } from '@domain/resumes/newResume'
import { describeMissingFields, hasName } from '@domain/resumes/onlineResume'
import { sectionStates } from '@domain/resumes/sections'
import { ownSummary } from '@domain/resumes/strengths'
import { canEndIn, latestSchool } from '@domain/resumes/studentStatus'
import { escapeHtml, oneLine, plainLines } from '@domain/richText'
import { isSameName } from '../people/names'

declare module '..' {
  interface Services { onlineResumes: OnlineResumes }
}

export const provides: Provides = { onlineResumes: ({ resumes, store }) => new OnlineResumes(resumes, store) }

/** Checks and replaces online resumes, which job applications use, and updates the user's account from them. */
export class OnlineResumes {
  constructor(private resumes: Resumes, private store: Store) {}

  /** What the online resume still needs before an employer may see it. */
  describeMissing(user: User, jobInfo?: UserJobInfo | null) {
    const resume = this.resumes.records.get(user.onlineCvId)
    return resume
      ? describeMissingFields({
          basic: this.resumes.basic(resume.id),
          user,
          jobInfo,
          resume: this.resumes.whole(resume),
        })
      : '请先创建在线简历'
  }

  /**
   * Makes `resume` the online resume, which job applications use. The former online resume becomes an ordinary resume
   * if the user may have another ordinary resume, and is deleted otherwise.
   */
  putOnline(resume: ResumeRecord, user: User) {
    this.store.transaction(() => {
      const former = this.replaceFormer(resume, user)
      const basic = this.resumes.basic(resume.id)
      const [formerBasic] = former.map(({ id }) => this.resumes.basic(id))
      // Some users also write resumes for their parents. Data of one person must not get into the resume of another.
      const isOtherPerson = !!formerBasic && [formerBasic, basic].every(hasName)
        && !isSameName(formerBasic.name, basic.name) && formerBasic.phone !== basic.phone
      const { birthday } = this.completeBasic(basic, user, isOtherPerson, formerBasic)
      if (isOtherPerson)
        this.addToSummary(former[0], user.personalAdvantage)
      this.store.records('user').update(user.id, {
        onlineCvId: resume.id,
        ...birthday && { birthday },
        ...isOtherPerson && { graduationYear: '' },
        personalAdvantage: isOtherPerson ? '' : this.remainingSummary(resume, user, former[0]),
      })
      this.updateProfileSchool(resume.id, user)
      this.showEducation(resume.id)
    })
  }

  /** Returns the former online resumes, which are ordinary or deleted now. */
  private replaceFormer(resume: ResumeRecord, user: User) {
    const former = this.resumes.records
      .find({ userId: user.id, ifOnline: 1, delFlag: 1 })
      .filter(({ id }) => id !== resume.id)
    this.resumes.records.update(resume.id, { ifOnline: 1 })
    this.replaceAttachment(user, resume.id)
    const refusal = refusals.create(user, this.resumes.counts(user), 0)
    for (const { id, resumeName: name } of former) {
      const resumeName = name === onlineName ? newResume.resumeName : name
      if (refusal)
        this.resumes.delete(id)
      else this.resumes.records.update(id, { ifOnline: 0, resumeName })
    }
    return former
  }

  /**
   * Fills in missing personal data from the account. Many users have given their photo and gender only in the former
   * online resume.
   */
  private completeBasic(basic: CvBasic, user: User, isOtherPerson: boolean, former?: CvBasic) {
    const sex = this.store.records('userJobInfo').first({ userId: user.id })?.sex
    const known = {
      name: user.userName,
      phone: user.tel,
      email: user.email,
      ...!isOtherPerson && {
        birthday: user.birthday,
        gender: sex || user.gender || former?.gender,
        ...!basic.headImg && { headImg: former?.headImg, headImgId: former?.headImgId },
      },
    }
    const missing = Object.entries(known).filter(([field, value]) => value && !basic[field as 'name'])
    return this.resumes.basics.update(basic.id, Object.fromEntries(missing))
  }

  private addToSummary(resume: ResumeRecord, text: string) {
    if (!text)
      return
    const [summary] = this.resumes.whole(resume).info[0].personal
    const description = text + (summary?.description ?? '')
    this.resumes.replaceEntries(resume.id, 'personal', [{ ...summary, description }])
  }

  /**
   * Returns the new `personalAdvantage` of the user's account: its lines that the new online resume lacks. If that
   * resume has no summary, the summary of the former online resume is added.
   */
  private remainingSummary(resume: ResumeRecord, user: User, former?: ResumeRecord) {
    const newSentences = sentences(ownSummary(this.resumes.whole(resume)))
    const isFormerNeeded = former && !newSentences.length
    const lines = [
      ...plainLines(user.personalAdvantage).split('\n'),
      ...isFormerNeeded ? finishedLines(ownSummary(this.resumes.whole(former))).split('\n') : [],
    ]
    const missing = [...new Set(lines)].filter(line => !newSentences.includes(oneLine(line)))
    return escapeHtml(missing.join('\n').trim())
  }

  /** Employers always see the education section. */
  private showEducation(resumeId: number) {
    const { hidden, shown } = sectionStates
    const section = this.resumes.sections.first({ resumeId, resumeModule: 'education', delFlag: hidden })
    if (section)
      this.resumes.sections.update(section.id, { delFlag: shown })
  }

  /**
   * If a former online resume, even a deleted one, is among the files that the user's applications have by default, the
   * new one replaces it.
   */
  private replaceAttachment({ id: userId }: User, newId: number) {
    const defaults = this.store.records('defaultFileList')
    const { id, chosen } = defaults.first({ userId }) ?? { id: 0, chosen: [] }
    const isFormer = ({ cvId = 0 }) => cvId !== newId && !!this.resumes.records.get(cvId)?.ifOnline
    if (chosen.some(isFormer)) {
      const others = chosen.filter(file => !isFormer(file) && file.cvId !== newId)
      defaults.update(id, { chosen: [{ cvId: newId }, ...others] })
    }
  }

  /** Copies the latest school of the online resume to the user's profile. */
  updateProfileSchool(resumeId: number, { id }: User) {
    const latest = latestSchool(this.resumes.ownEntries(resumeId, 'education'))
    if (!latest)
      return
    const users = this.store.records('user')
    const { schoolName, educationBackground = '', endTime, ifNow } = latest
    // 至今 gives no graduation year. The profile then keeps its year, unless that belongs to an earlier school.
    const { graduationYear: profileYear } = users.get(id)!
    const graduationYear = (!ifNow && endTime) || (canEndIn(profileYear, latest) ? profileYear : '')
    users.update(id, { schoolName, graduationYear, educationBackground: String(educationBackground) })
  }
}
