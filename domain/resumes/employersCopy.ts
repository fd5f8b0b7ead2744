import type { CvBasic, ModuleRow, Resume, User, UserJobInfo } from '../records'
import { availability, internshipAhead } from '../people/profileText'
import { escapeHtml, plainLines } from '../richText'
import { summaryOf } from './advantage'

const listed = (names = '') => names.replaceAll(',', '、')
/** Jobs for graduates are whole ones; a resume has no word for part-time work. */
export const applyStatuses: Record<string, number> = { 1: 1, 2: 2, 4: 1 }

/** What the account knows of the wanted work, in the fields of a resume's header. */
function wantedWork(wishes: UserJobInfo, { expectIndustry }: CvBasic, user: Partial<User>): Partial<CvBasic> {
  const { jobType, preferenceIndustry, preferenceJob, preferenceCity, minSalary, maxSalary, onceAWeek } = wishes
  const isIntern = Number(jobType) === 2
  const { start, months } = internshipAhead(wishes)
  return {
    expectJob: listed(preferenceJob),
    targetCityName: listed(preferenceCity),
    // Most resumes name none.
    ...expectIndustry && { expectIndustry: listed(preferenceIndustry) },
    applyStatus: applyStatuses[jobType],
    ...Number(jobType) === 1 && { expectSalary: [minSalary, maxSalary].filter(Boolean).join('-') },
    joinTime: isIntern ? start : availability(user, wishes),
    ...isIntern && { onceAWeek: String(onceAWeek), internship: months ? String(months) : '' },
  }
}

/** The resume's own summary follows what the account says; without one, that stands first. */
function withAdvantage(resume: Resume, advantage: string): Resume {
  const [lists] = resume.info
  const own = summaryOf(resume)
  const lines = plainLines(advantage).split('\n').filter(line => line.trim())
  if (!lines.length)
    return resume
  const row = resume.sort.find(({ resumeModule }) => resumeModule === 'personal')
  const shown = { ...row, id: row?.id ?? 0, resumeModule: 'personal', isShow: true } as ModuleRow
  const description = lines.map(line => `<p>${escapeHtml(line)}</p>`).join('') + own
  return {
    ...resume,
    sort: own
      ? resume.sort
      : [{ ...shown, customModuleName: '个人优势' }, ...resume.sort.filter(one => one !== row)],
    info: [{ ...lists, personal: [{ ...lists.personal[0], isShow: true, description }] }],
  }
}

/**
 * The online resume as employers read it: with what its owner's account says of them and of the work they want.
 * Nobody may apply without these, and they stand in no section.
 */
export function employersCopy(
  { resume, basic }: { resume: Resume, basic: CvBasic },
  user: User,
  wishes?: UserJobInfo,
) {
  const { personalAdvantage } = user
  // An English resume stays English.
  const fits = (text: unknown) => !!text && !(resume.lang === 1 && /\p{Script=Han}/u.test(String(text)))
  const known = Object.entries(wishes ? wantedWork(wishes, basic, user) : {}).filter(([, value]) => fits(value))
  // What was looked for once, such as an internship.
  const past: Partial<CvBasic> = wishes?.jobType
    ? { applyStatus: '', expectSalary: '', joinTime: '', onceAWeek: '', internship: '' }
    : {}
  return {
    resume: fits(personalAdvantage) ? withAdvantage(resume, personalAdvantage) : resume,
    basic: { ...basic, ...past, ...Object.fromEntries(known) },
  }
}
