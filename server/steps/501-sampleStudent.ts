/*
 * Completes the student from step 241, who is found by nickname, so that step has to run first.
 * The updated user and the updated basics are passed on to the later calls, which therefore work
 * with the new data.
 */
import type { UserJobInfo } from '@domain/records'
import type { Step } from '.'
import { inLastYear, resumeOf, revisedBy } from './texts/tutorRevisions'

const jobPreferences: Partial<UserJobInfo> = {
  identityType: 1,
  jobType: 4,
  sex: 2,
  step: 4,
  schoolName: '浙江工商大学',
  preferenceCity: '杭州,武汉',
  preferenceIndustry: '企业软件',
  preferenceJob: '用户运营,客户成功专员',
  jobState: 2,
  // The welcome gift was claimed.
  ifReceiveGift: 1,
}

const advantage = `每天用英文回复海外店主的邮件，写过一篇打印机说明，同类来信少了一大半
两年陪7名留学生办手续，习惯把复杂的事写成别人看得懂的步骤`

/** Adds job preferences, a photo, an online resume and an application for the sample student. */
export const fill: Step = ({ advice, jobApplications, positions, now, onlineResumes, resumes, users }) => {
  const student = users.records.first({ nickName: '桐花开了没（示例）' })
  const resume = student && resumes.exceptOnline(student).find(({ lang }) => !lang)
  // Also covers a missing student, as `resume` is undefined then. An existing online resume means
  // that this was done before, so nothing is added twice.
  if (!resume || student.onlineCvId)
    return
  users.changeJobInfo(student, jobPreferences)
  const updated = users.records.update(student.id, { headImg: 'sample/portrait1.svg', birthday: inLastYear('2005-04-16', now()), personalAdvantage: advantage })
  const basic = resumes.basics.update(resumes.basic(resume.id).id, { headImg: 'sample/portrait1.svg', expectJob: '用户运营' })
  // The online resume is the tutor's second revision.
  const revision = revisedBy(now()).find(({ fields: [number] }) => number === '2')!
  const online = resumes.create(student, resumeOf(revision, 'second', basic), { resumeName: '在线简历移动端' })
  onlineResumes.putOnline(online, updated)
  // Checked last, when the basics of the first resume have changed and the second one exists.
  for (const checked of [resume, online])
    advice.check(checked)
  // Asks for one position at most. If none is found, the student simply has no application.
  const [position] = positions.recommended(['客户成功专员'], updated, 1)
  if (position) {
    jobApplications.records.insert({
      userId: student.id,
      companyJobsId: position.id,
      deliveryStatus: 0,
      gmtView: '',
      messageId: 0,
      feedbackInfoEntity: null,
    })
  }
}
