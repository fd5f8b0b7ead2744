import type { CvBasic, Resume, ResumeSection, User, UserJobInfo } from '../records'
import { jobTypeCodes } from '../jobs/states'
import { availability, internshipAhead } from '../people/profileText'
import { escapeHtml, plainLines } from '../richText'
import { applyStatusCodes } from './resumeCodes'
import { summaryText } from './strengths'

const withChineseCommas = (names = '') => names.replaceAll(',', '、')
/** The `applyStatus` of a resume for each `jobType` in the account. Part-time work has none. */
export const applyStatuses: Record<string, number> = {
  [jobTypeCodes.fullTime]: applyStatusCodes.fullTime,
  [jobTypeCodes.campus]: applyStatusCodes.fullTime,
  [jobTypeCodes.internship]: applyStatusCodes.internship,
}

/** The job preferences from the user's account, as personal details of a resume. */
function wantedWork(preferences: UserJobInfo, { expectIndustry }: CvBasic, user: Partial<User>): Partial<CvBasic> {
  const { jobType, preferenceIndustry, preferenceJob, preferenceCity, minSalary, maxSalary, onceAWeek } = preferences
  const isIntern = Number(jobType) === jobTypeCodes.internship
  const { start, months } = internshipAhead(preferences)
  return {
    expectJob: withChineseCommas(preferenceJob),
    targetCityName: withChineseCommas(preferenceCity),
    // The industry is only added if the resume itself names one, which most resumes don't.
    ...expectIndustry && { expectIndustry: withChineseCommas(preferenceIndustry) },
    applyStatus: applyStatuses[jobType],
    ...Number(jobType) === jobTypeCodes.fullTime && { expectSalary: [minSalary, maxSalary].filter(Boolean).join('-') },
    joinTime: isIntern ? start : availability(user, preferences),
    ...isIntern && { onceAWeek: String(onceAWeek), internship: months ? String(months) : '' },
  }
}

/** Adds the strengths from the user's account: above the resume's summary, or as first section if there is none. */
function withStrengths(resume: Resume, strengths: string): Resume {
  const [lists] = resume.info
  const summary = summaryText(resume)
  const lines = plainLines(strengths).split('\n').filter(line => line.trim())
  if (!lines.length)
    return resume
  const row = resume.sort.find(({ resumeModule }) => resumeModule === 'personal')
  const summaryRow = { ...row, id: row?.id ?? 0, resumeModule: 'personal', isShow: true } as ResumeSection
  const description = lines.map(line => `<p>${escapeHtml(line)}</p>`).join('') + summary
  return {
    ...resume,
    sort: summary
      ? resume.sort
      : [{ ...summaryRow, customModuleName: '个人优势' }, ...resume.sort.filter(other => other !== row)],
    info: [{ ...lists, personal: [{ ...lists.personal[0], isShow: true, description }] }],
  }
}

/**
 * The online resume as employers see it: with the strengths and job preferences from the user's account. Applications
 * must contain them, but the resume doesn't store them.
 */
export function resumeForEmployers(
  { resume, basic }: { resume: Resume, basic: CvBasic },
  user: User,
  preferences?: UserJobInfo,
) {
  const { personalAdvantage } = user
  // Chinese texts aren't added to an English resume.
  const isSuitable = (text: unknown) => !!text && !(resume.lang === 1 && /\p{Script=Han}/u.test(String(text)))
  const current = Object.entries(preferences ? wantedWork(preferences, basic, user) : {})
    .filter(([, value]) => isSuitable(value))
  // Clears old preferences in the resume, such as an internship.
  const cleared: Partial<CvBasic> = preferences?.jobType
    ? { applyStatus: '', expectSalary: '', joinTime: '', onceAWeek: '', internship: '' }
    : {}
  return {
    resume: isSuitable(personalAdvantage) ? withStrengths(resume, personalAdvantage) : resume,
    basic: { ...basic, ...cleared, ...Object.fromEntries(current) },
  }
}
