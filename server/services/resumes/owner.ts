import type { CvBasic, Lang, SectionEntry, User } from '@domain/records'
import type { ResumeTemplate } from '@domain/resumes/mall'
import type { Users } from '../people/users'
import type { Resumes, Source } from './resumes'
import { formatDate } from '@domain/dates'
import { identityTypes } from '@domain/people/identityTypes'
import { markAllBorrowed, withoutBorrowed } from '@domain/resumes/borrowed'
import { emptyBasic } from '@domain/resumes/personalDetails'
import { applyStatuses } from '@domain/resumes/resumeForEmployers'
import { resumeKinds } from '@domain/resumes/resumeKinds'
import { sections, sectionStates } from '@domain/resumes/sections'
import { graduationMonth, isRegularJob, isStudent } from '@domain/resumes/studentStatus'
import { emptySource, placeHidden } from './resumes'
import { translateEntry, translateFields } from './translation'
import { isNameOf, isPinyin, westernName } from './translation/names'

interface Context { users: Users, resumes: Resumes }

const digits = (phone: string) => phone.replace(/\D/g, '').slice(-11)

const isChineseMobile = (phone: string) => /^(?:\+?86)?1[3-9]\d{9}$/.test(phone.replace(/[^\d+]/g, ''))

/**
 * Whether a resume is about the user, as some users also keep resumes of friends. If the account has no name, another
 * Chinese mobile number means another person. A foreign number doesn't: users get one when they look for work abroad.
 */
export function isAbout({ name, phone, email }: CvBasic, user: User) {
  const hasSameContact = (!!phone && digits(phone) === user.tel) || (!!email && email === user.email)
  return !name || hasSameContact || isNameOf(name, user) || (!user.userName && !isChineseMobile(phone ?? ''))
}

/**
 * The user's basic information and schools, and whether they work: from the profile and from their own resume that they
 * changed last, if possible in this language.
 */
function ownerData(lang: Lang, user: User, { users, resumes }: Context) {
  const preferences = users.jobInfo(user)
  const online = resumes.findOwned(user.onlineCvId, user)
  const ownResumes = [...resumes.exceptOnline(user), ...online ? [online] : []]
    .filter(({ id }) => isAbout(resumes.basic(id), user))
  const latest = ownResumes.find(resume => resume.lang === lang) ?? ownResumes[0]
  const previous = latest ? resumes.basic(latest.id) : emptyBasic
  const isTranslated = !!latest && latest.lang !== lang
  const basic: Partial<CvBasic> = {
    name:
      (!isTranslated && previous.name)
      || (lang ? user.userEnglishName || westernName(user.userName || previous.name) : user.userName)
      || (isPinyin(previous.name) ? '' : previous.name),
    phone: user.tel || previous.phone,
    email: user.email || previous.email,
    // The first of several wanted jobs is the preferred one.
    expectJob: preferences?.preferenceJob.split(',')[0] || user.targetJob,
    applyStatus: applyStatuses[preferences?.jobType ?? ''] ?? '',
    // English resumes have no photo.
    ...(!lang && { headImg: previous.headImg, headImgId: previous.headImgId }),
  }
  const ownSections = (resume = latest) =>
    resume ? withoutBorrowed(resumes.whole(resume)).info[0] : { education: [], practice: [] }
  const attended = ownSections().education.filter(({ schoolName }) => schoolName)
  // A resume that was only begun may not list any work yet.
  const history = ownSections(ownResumes.find(({ id }) => resumes.ownEntries(id, 'practice').length))
  const isAtWork = !isStudent(preferences?.identityType, history, formatDate(resumes.store.now()))
    && (Number(preferences?.identityType) === identityTypes.employed || history.practice.some(isRegularJob))
  const schools: Partial<SectionEntry>[] = isTranslated ? attended.map(school => ({ ...school, honor: '' })) : attended
  const schoolName = user.schoolName || preferences?.schoolName
  if (!schools.length && schoolName) {
    const { educationBackground: level, graduationYear } = user
    schools.push({ schoolName, endTime: graduationMonth(graduationYear), educationBackground: level && Number(level) })
  }
  const cities = (preferences?.preferenceCity ?? '').split(',').map(city => translateFields({ city }, lang).city)
  basic.targetCityName = cities.join(lang ? ', ' : '、')
  return { basic: translateFields(basic, lang, 'name'), schools: schools.map(school => translateEntry(lang, school, user)), isAtWork }
}

/** Puts work experience above education, for people who work. */
function workFirst(sort: Source['sort'], lang: Lang) {
  const [school, work] = (['education', 'practice'] as const).map(key => sort.findIndex(row => row.resumeModule === key))
  if (work < school || school < 0)
    return sort
  const customModuleName = sections.practice.titles[lang][lang ? 0 : 1]
  const moved = { ...sort[work], customModuleName, delFlag: sectionStates.shown }
  return sort.toSpliced(work, 1).toSpliced(school, 0, moved)
}

/** Prepares a sample or another resume for a new owner: with their own data, and with its texts marked as borrowed. */
export function personalized(sample: Source & { lang: Lang, category?: string }, user: User, context: Context): Source {
  const { basic, schools, isAtWork } = ownerData(sample.lang, user, context)
  const info = markAllBorrowed(sample.info)
  const [example] = info.education!
  if (schools.length) {
    info.education = schools.map((school, index) =>
      index || school.honor ? school : { ...school, honor: example?.honor, borrowedText: example?.honor },
    )
  }
  // Resumes for university applications keep education first.
  const sort = placeHidden(sample.sort)
  const isWorkFirst = isAtWork && sample.category !== '申请研究生'
  return { ...sample, sort: isWorkFirst ? workFirst(sort, sample.lang) : sort, basic, info }
}

/** What a new resume starts with. Online resumes get no sample text, because employers would take it for the user's. */
export function newSource(
  lang: Lang,
  user: User,
  context: Context,
  { template, online = false }: { template?: ResumeTemplate, online?: boolean } = {},
): Source {
  if (template && !online) {
    const { sample, tmplId } = template
    const source = personalized({ ...sample }, user, context)
    // A user who chose the sample of a job probably wants that job, unless it is a general sample from `resumeKinds`.
    if (tmplId === sample.tmplId && !resumeKinds.some(({ chId, enId }) => [chId, enId].includes(tmplId)))
      source.basic.expectJob ||= sample.basic.expectJob ?? ''
    return source
  }
  const { basic, schools } = ownerData(lang, user, context)
  const empty = emptySource(lang)
  // The default title includes internships, which people who work may never have done.
  const isForWork = (!lang && context.users.jobInfo(user)?.identityType === identityTypes.employed)
    || template?.sample.sort.some(({ customModuleName }) => customModuleName === '工作经历')
  const sort = empty.sort.map(row =>
    isForWork && row.resumeModule === 'practice' ? { ...row, customModuleName: '工作经历' } : row)
  return { ...empty, sort, basic, info: { ...empty.info, education: schools.length || !online ? schools : [{}] } }
}
