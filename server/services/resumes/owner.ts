import type { CvBasic, Lang, SectionItem, User } from '@domain/records'
import type { Beginning } from '@domain/resumes/mall'
import type { Users } from '../people/users'
import type { Resumes, Source } from './resumes'
import { formatDate } from '@domain/dates'
import { isOwnWork, isStudent, leaving } from '@domain/resumes/besideWork'
import { borrowAll, ownResume } from '@domain/resumes/borrowed'
import { applyStatuses } from '@domain/resumes/employersCopy'
import { emptyBasic } from '@domain/resumes/newResume'
import { sections } from '@domain/resumes/sections'
import { tmplCv } from '@domain/resumes/tmplCv'
import { emptySource, placeHidden } from './resumes'
import { entryIn, inLanguage } from './translation'
import { isNameOf, isPinyin, westernName } from './translation/names'

interface Known { users: Users, resumes: Resumes }

const digits = (phone: string) => phone.replace(/\D/g, '').slice(-11)

const isChineseMobile = (phone: string) => /^(?:\+?86)?1[3-9]\d{9}$/.test(phone.replace(/[^\d+]/g, ''))

/**
 * Whether a resume is the user's own: a friend's may lie among theirs. Another name tells, and so does another mobile
 * number; but for employers abroad people give a number and an address that this account has never heard of.
 */
export function isAbout({ name, phone, email }: CvBasic, user: User) {
  const isReached = (!!phone && digits(phone) === user.tel) || (!!email && email === user.email)
  return !name || isReached || isNameOf(name, user) || (!user.userName && !isChineseMobile(phone ?? ''))
}

/**
 * What the user has already told the app, in the profile or in the own resume they changed last, if possible in this
 * language, as a new resume says it.
 */
function ownerIn(lang: Lang, user: User, { users, resumes }: Known) {
  const wishes = users.jobInfo(user)
  const online = resumes.remembered(user.onlineCvId, user)
  const own = [...resumes.local(user), ...online ? [online] : []].filter(({ id }) => isAbout(resumes.basic(id), user))
  const last = own.find(resume => resume.lang === lang) ?? own[0]
  const before = last ? resumes.basic(last.id) : emptyBasic
  const isTranslated = !!last && last.lang !== lang
  const basic: Partial<CvBasic> = {
    name:
      (!isTranslated && before.name)
      || (lang ? user.userEnglishName || westernName(user.userName || before.name) : user.userName)
      || (isPinyin(before.name) ? '' : before.name),
    phone: user.tel || before.phone,
    email: user.email || before.email,
    // Of several jobs the first is the dearest.
    expectJob: wishes?.preferenceJob.split(',')[0] || user.targetJob,
    applyStatus: applyStatuses[wishes?.jobType ?? ''] ?? '',
    // English resumes go without.
    ...(!lang && { headImg: before.headImg, headImgId: before.headImgId }),
  }
  const toldIn = (resume = last) => resume ? ownResume(resumes.whole(resume)).info[0] : { education: [], practice: [] }
  const attended = toldIn().education.filter(({ schoolName }) => schoolName)
  // One that was only begun says nothing of their work yet.
  const life = toldIn(own.find(({ id }) => resumes.ownEntries(id, 'practice').length))
  const isAtWork = !isStudent(wishes?.identityType, life, formatDate(resumes.store.now()))
    && (Number(wishes?.identityType) === 2 || life.practice.some(isOwnWork))
  const schools: Partial<SectionItem>[] = isTranslated ? attended.map(school => ({ ...school, honor: '' })) : attended
  const schoolName = user.schoolName || wishes?.schoolName
  if (!schools.length && schoolName) {
    const { educationBackground: level, graduationYear } = user
    schools.push({ schoolName, endTime: leaving(graduationYear), educationBackground: level && Number(level) })
  }
  const cities = (wishes?.preferenceCity ?? '').split(',').map(city => inLanguage({ city }, lang).city)
  basic.targetCityName = cities.join(lang ? ', ' : '、')
  return { basic: inLanguage(basic, lang, 'name'), schools: schools.map(school => entryIn(lang, school, user)), isAtWork }
}

/** What somebody does for a living stands above their schools. */
function workFirst(sort: Source['sort'], lang: Lang) {
  const [school, work] = (['education', 'practice'] as const).map(key => sort.findIndex(row => row.resumeModule === key))
  if (work < school || school < 0)
    return sort
  const moved = { ...sort[work], customModuleName: sections.practice.titles[lang][lang ? 0 : 1], delFlag: 1 as const }
  return sort.toSpliced(work, 1).toSpliced(school, 0, moved)
}

/** Another resume as a user begins with it: their own facts, and around them the texts to write over. */
export function madeOf(sample: Source, user: User, known: Known): Source {
  const { basic, schools, isAtWork } = ownerIn(sample.lang, user, known)
  const info = borrowAll(sample.info)
  const [example] = info.education!
  if (schools.length) {
    info.education = schools.map((school, index) =>
      index || school.honor ? school : { ...school, honor: example?.honor, borrowedText: example?.honor },
    )
  }
  // An application for further studies begins with those that one has.
  const sort = placeHidden(sample.sort)
  const isWorkFirst = isAtWork && sample.category !== '申请研究生'
  return { ...sample, sort: isWorkFirst ? workFirst(sort, sample.lang) : sort, basic, info }
}

/** What a new resume begins with. An online resume takes nothing of a sample: employers would read it as the user's. */
export function newSource(
  lang: Lang,
  user: User,
  known: Known,
  { beginning, online = false }: { beginning?: Beginning, online?: boolean } = {},
): Source {
  if (beginning && !online) {
    const { sample, tmplId } = beginning
    const source = madeOf({ ...sample }, user, known)
    // Whoever chose a sample by its job looks for such a one; those of the categories are chosen by what one has done.
    if (tmplId === sample.tmplId && !tmplCv.some(({ chId, enId }) => [chId, enId].includes(tmplId)))
      source.basic.expectJob ||= String(sample.basic.expectJob ?? '')
    return source
  }
  const { basic, schools } = ownerIn(lang, user, known)
  const empty = emptySource(lang)
  // Whoever says that they work, or has chosen a sample for people who do, may never have been an intern.
  const isForWork = (!lang && known.users.jobInfo(user)?.identityType === 2)
    || beginning?.sample.sort.some(({ customModuleName }) => customModuleName === '工作经历')
  const sort = empty.sort.map(row =>
    isForWork && row.resumeModule === 'practice' ? { ...row, customModuleName: '工作经历' } : row)
  return { ...empty, sort, basic, info: { ...empty.info, education: schools.length || !online ? schools : [{}] } }
}
