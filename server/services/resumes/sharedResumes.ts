import type { PrintedResume } from './printer'
import type { Resumes } from './resumes'
import { formatAge } from '@domain/resumes/paper/filters'
import { Refusal } from '../../refusals'
import { possibleLinkIds } from '../../utils/possibleLinkIds'

/** Returns the resume that a shared link leads to. */
export function sharedResume(resumes: Resumes, desId: string) {
  const resume = resumes.records.first({ desId: possibleLinkIds(desId), delFlag: 1 })
  if (!resume)
    throw new Refusal('简历不存在或已删除', 404)
  return resume
}

/** The public page of a resume, which everyone with the link can read. */
export const publicPageOf = (resume?: { desId: string }) =>
  resume ? `/pages/cv/shareCv?cvId=${resume.desId}` : '（简历已删除）'

/** What people with the link see: no hidden contacts, and no exact birthday where only the age is shown. */
export function seenByOthers({ resume, basic }: PrintedResume): PrintedResume {
  const age = formatAge(basic.birthday)
  const birthday = basic.birthdayShow ? basic.birthday : age ? `${new Date().getFullYear() - age}-01-01` : ''
  const contacts = resume.ifHideInfo ? { phone: '', email: '', wechat: '', qq: '', website: '' } : {}
  return { resume, basic: { ...basic, birthday, ...contacts } }
}
