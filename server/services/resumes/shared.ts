import type { Printed } from './printer'
import type { Resumes } from './resumes'
import { formatAge } from '@domain/resumes/paper/filters'
import { linkIds } from '../../linkIds'
import { Refusal } from '../../refusals'

/** The resume behind a link that its owner passes on. */
export function sharedResume(resumes: Resumes, desId: string) {
  const resume = resumes.records.first({ desId: linkIds(desId), delFlag: 1 })
  if (!resume)
    throw new Refusal('简历不存在或已删除', 404)
  return resume
}

/** Where anybody reads it who knows this address. */
export const pageOf = (resume?: { desId: string }) =>
  resume ? `/pages/cv/shareCv?cvId=${resume.desId}` : '（简历已删除）'

/** What whoever has the link sees of it. Neither hidden contacts leave the server, nor the birthday behind an age. */
export function seenByOthers({ resume, basic }: Printed): Printed {
  const age = formatAge(basic.birthday)
  const birthday = basic.birthdayShow ? basic.birthday : age ? `${new Date().getFullYear() - age}-01-01` : ''
  const contacts = resume.ifHideInfo ? { phone: '', email: '', wechat: '', qq: '', website: '' } : {}
  return { resume, basic: { ...basic, birthday, ...contacts } }
}
