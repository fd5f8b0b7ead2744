import type { CvBasic, Lang, SectionItem, User, UserJobInfo } from '@domain/records'
import type { Beginning } from '@domain/resumes/mall'
import type { Source } from './resumes'
import { borrowAll } from '@domain/resumes/borrowed'
import { emptySource } from './resumes'
import { inLanguage, westernName } from './translation'

/** What the user has already told the app, as a new resume says it. */
function ownerIn(lang: Lang, user: User, wishes?: Pick<UserJobInfo, 'schoolName' | 'preferenceJob' | 'jobType'>) {
  const type = Number(wishes?.jobType)
  const basic: Partial<CvBasic> = {
    name: lang ? user.userEnglishName || westernName(user.userName) : user.userName,
    phone: user.tel,
    email: user.email,
    // Of several jobs the first is the dearest.
    expectJob: wishes?.preferenceJob.split(',')[0] || user.targetJob,
    applyStatus: type === 1 || type === 2 ? type : '',
  }
  const schoolName = user.schoolName || wishes?.schoolName
  // Whoever named no month leaves in June, as nearly all do.
  const endTime = /^\d{4}$/.test(user.graduationYear) ? `${user.graduationYear}-06` : user.graduationYear
  const school: Partial<SectionItem> | undefined = schoolName ? { schoolName, endTime, educationBackground: Number(user.educationBackground) || '' } : undefined
  return { basic: inLanguage(basic, lang, 'name'), school: school && inLanguage(school, lang) }
}

/**
 * What a new resume begins with: its owner's own facts, and around them the texts of a sample to write over. An online
 * resume takes none of these: employers would read them as the user's.
 */
export function newSource(lang: Lang, user: User, wishes?: UserJobInfo, { beginning, online = false }: { beginning?: Beginning, online?: boolean } = {}): Source {
  const { basic, school } = ownerIn(lang, user, wishes)
  const empty = emptySource(lang)
  if (online || !beginning)
    return { ...empty, basic, info: { ...empty.info, education: school || online ? [school ?? {}] : [] } }
  const { sample, tmplId } = beginning
  // Whoever chose a sample by its job looks for such a one.
  if (tmplId === sample.tmplId)
    basic.expectJob ||= String(sample.basic.expectJob ?? '')
  const info = borrowAll(sample.info)
  const [first, ...earlier] = info.education!
  if (school)
    info.education = [{ ...school, honor: first?.honor, borrowedText: first?.honor }, ...school.educationBackground >= 5 ? earlier : []]
  return { ...sample, basic, info }
}
