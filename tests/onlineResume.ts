/*
 * Fills the services with one user's complete online resume. The outer call fixes the gaps, and
 * the function that it returns does the work, so that it can run once services and user exist. It
 * creates the resume first, since the later steps need its id.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { findSample } from '@domain/resumes/samples'

/** Creates a complete online resume, for the option `given` of `openApp`. `gaps` can clear fields of the education. */
export const withOnlineResume = (
  gaps: { honor?: string } = {},
) => ({ onlineResumes, resumes, users }: Services, user?: User) => {
  const sample = findSample(785)!
  // `gaps` is spread last and wins: `{ honor: '' }` blanks the honor of each school, `{}` keeps
  // the sample.
  const resume = resumes.create(user!, {
    ...sample,
    info: { ...sample.info, education: sample.info.education!.map(school => ({ ...school, ...gaps })) },
  })
  onlineResumes.putOnline(resume, user!)
  resumes.basics.update(resumes.basic(resume.id).id, {
    name: '宋佳怡',
    headImg: 'sample/person1.svg',
    birthday: '2003-05-20',
    gender: 2,
    phone: user!.tel,
    email: 'song@mail.cn',
  })
  users.records.update(user!.id, { personalAdvantage: '细心' })
  users.changeJobInfo(user!, {
    jobType: 2,
    preferenceIndustry: '互联网',
    preferenceJob: '产品运营',
    preferenceCity: '杭州',
    onceAWeek: 3,
    internshipStart: '2099-07',
    internshipEnd: '2099-12',
  })
}
