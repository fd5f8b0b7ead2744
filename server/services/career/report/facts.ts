import type { Interest } from '@domain/personality/scoring'
import type { CvBasic, Resume, SectionEntry, StoredPlan, StoredSubjectTest, SubjectKind, SubjectQuestion, UserJobInfo } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { isCareerBreak } from '@domain/resumes/careerBreaks'
import { endOf } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'
import { hasNotEnded, isStudent } from '@domain/resumes/studentStatus'
import { listMark, listNumber, plainLines, plainText } from '@domain/richText'
import { jobs } from '@domain/tables/jobs'
import { splitOutsideBrackets } from '../../../utils/splitOutsideBrackets'
import { isCertificate } from '../../professions/certificates'
import { standardMajorName } from '../library'

/** An entry of the resume: a job, a project or an activity. */
export interface Experience {
  kind: 'work' | 'project' | 'activity' | 'other'
  place: string
  role: string
  /** "2026-07"; `end` is '' if it isn't over. */
  start: string
  end: string
  lines: string[]
}

interface Schooling {
  school: string
  major: string
  /** One of `degreeLevels`, 在读 for studies beside a job, or ''. */
  level: string
}

/** Everything that a report is based on. */
export interface ReportFacts {
  today: string
  name: string
  job: string
  industry: string
  goalMajor: string
  schooling: Schooling[]
  isStudent: boolean
  city: string
  experiences: Experience[]
  skills: string[]
  certificates: string[]
  resumeScore: number
  interests: Record<Interest, number>
  tests: { kind: SubjectKind, name: string, questions: SubjectQuestion[], answers: number[] }[]
  reason: string
  effort: string
}

export const goalJob = ({ job }: ReportFacts) => jobs.find(({ nameThree }) => nameThree === job)!

/** Users at school, who have to choose a major before a job. */
export const isPupil = ({ isStudent, schooling }: ReportFacts) =>
  isStudent && schooling.length > 0 && schooling.every(({ major, level }) => !major && ['初中', '高中'].includes(level))

export const degreeLevels = ['初中', '高中', '大专', '本科', '硕士', '博士']
/** Levels by the degree codes of resumes. A year abroad (7) has none. */
const levelByCode: Record<string, string> = { 0: '初中', 1: '高中', 2: '高中', 3: '大专', 4: '本科', 5: '硕士', 6: '博士', 8: '本科', 9: '硕士' }

const kindsBySection: Partial<Record<SectionKey, Experience['kind']>> = {
  practice: 'work',
  pioneer: 'work',
  project: 'project',
  research: 'project',
  schoolyard: 'activity',
  custom: 'other',
}

const nextItem = new RegExp(`\\n|[；;。]\\s*(?=${listNumber})`)
/** The items of a text, without bullets. Numbered lists may also be written in one line. */
export const itemsIn = (html: unknown) =>
  plainLines(html).split(nextItem).map(line => line.replace(listMark, '').trim())
/** Removes the bullet, and the punctuation at the end. 无 and 暂无 become ''. */
const trimItem = (line: string) => /^(?!暂?无。?$)[\s\S]*[^\s。；;，,]/.exec(line.replace(listMark, ''))?.[0] ?? ''
const linesOf = (html: unknown) => itemsIn(html).map(line => trimItem(plainText(line))).filter(Boolean)
/** Words before a certificate or skill, which are removed: "证书：", "持有". But not "英语四级：", nor 有 in 有机化学. */
const introduction = /^(?:[^:：]*(?:证书|资[格质]|技能)[:：]\s*)?(?:持?有(?!机))?/
/** Splits lines such as "熟悉Java、Redis；英语六级", but not within brackets. */
const splitList = (line: string) =>
  splitOutsideBrackets(line, /[、，；;]|,(?! ?\d)/g).map(part => trimItem(part).replace(introduction, '')).filter(Boolean)
const hobbyWords = /^(?:业余|兴趣|爱好|Interest|Hobb)/
/** Titles of groups with certificates: "证书" and "荣誉奖项", but not "技能证书". */
const certificateWords = /^(?!.*(?:技能|Skill)).*(?:[证奖考]|资[格质]|荣誉|Certif|Tests|Award|Hono)/
const skillWords = /技能|熟[练悉]|精通|掌握|会用/
const monthOf = (date = '') => date.slice(0, 7).replace(/[./]/, '-')

type Info = Partial<Record<SectionKey, SectionEntry[]>>

/** Skills and certificates, wherever the user has written them: in a section, a group, or a section of their own. */
function skillsAndCertificatesOf(info: Info): Pick<ReportFacts, 'skills' | 'certificates'> {
  const inGroups = (isWanted: (title: string) => boolean) => (info.skillOrCert ?? [])
    .filter(({ customName = '' }) => isWanted(customName))
    .flatMap(({ skillorcertInfoEntityList = [] }) => skillorcertInfoEntityList)
    // A skill with a description is not split.
    .flatMap(({ name, describe }) => describe ? plainText(`${name} ${describe}`) : splitList(plainText(name)))
  const customLines = (info.custom ?? [])
    .filter(({ startTime, endTime }) => !startTime && !endTime)
    .flatMap(({ customName, customOne, description }) => [customName, customOne, description])
    .flatMap(linesOf)
  const skillLines = [
    ...(info.skill ?? []).flatMap(({ description }) => linesOf(description)),
    ...customLines.filter(line => skillWords.test(line)),
  ]

  const listedSkills = [
    ...skillLines.filter(line => !hobbyWords.test(line)).flatMap(splitList),
    ...inGroups(title => !certificateWords.test(title) && !hobbyWords.test(title)),
  ]
  const listedCertificates = [
    ...(info.cert ?? []).map(({ cert }) => trimItem(plainText(cert))),
    ...inGroups(title => certificateWords.test(title)),
  ]
  // 英语六级 is the same certificate as 大学英语六级.
  const isListed = (text: string) =>
    listedCertificates.some(certificate => certificate.includes(/[四六八]级/.exec(text)?.[0] ?? text))
  const certificatesElsewhere = [...listedSkills, ...customLines.flatMap(splitList)]
    .filter(text => isCertificate(text) && !isListed(text))
  return {
    skills: listedSkills.filter(text => !isCertificate(text)),
    certificates: [...listedCertificates, ...new Set(certificatesElsewhere)],
  }
}

function experiencesOf(info: Info): Experience[] {
  return (Object.keys(kindsBySection) as SectionKey[]).flatMap((key) => {
    const { name, role, text } = sections[key]
    return (info[key] ?? []).filter(entry => !isCareerBreak(entry)).map((entry): Experience => ({
      kind: kindsBySection[key]!,
      place: trimItem(plainText(entry[name])),
      role: trimItem(plainText(entry[role!])),
      start: monthOf(entry.startTime),
      end: entry.ifNow ? '' : monthOf(entry.endTime),
      lines: linesOf(entry[text]),
    }))
  }).filter(({ place, role, lines }) => place || role || lines.length)
}

interface Sources {
  plan: StoredPlan
  resume: Resume
  basic: CvBasic
  interests: Record<Interest, number>
  goals: Record<'major' | 'industry' | 'job', StoredSubjectTest | undefined>
  /** From the user's job preferences. */
  identityType?: UserJobInfo['identityType']
  today: string
}

export function reportFactsOf({ plan, resume, basic, interests, goals, identityType, today }: Sources): ReportFacts {
  const [info] = resume.info
  const isStudying = isStudent(goals.major?.identity || identityType, info, today)
  const isBesideJob = (school: SectionEntry) => !isStudying && !!endOf(school) && hasNotEnded(school, today)
  // If the resume has no degree, the user was asked for the degree in the career plan.
  const { schoolName: schoolOfGoal, educationBackground: degreeOfGoal = '' } = goals.major ?? {}
  const levelAt = ({ schoolName, educationBackground }: SectionEntry) =>
    levelByCode[educationBackground ?? ''] ?? (schoolName && schoolName === schoolOfGoal ? levelByCode[degreeOfGoal] : undefined) ?? ''
  const isAnswered = plan.ifSkipSupp === 1

  return {
    today,
    name: basic.name,
    job: plan.linkJobName,
    industry: plan.linkIndustryName,
    goalMajor: standardMajorName(plan.linkMajorName),
    schooling: (info.education ?? [])
      .filter(({ educationBackground }) => String(educationBackground) !== '7')
      .map(school => ({
        school: school.schoolName ?? '',
        major: school.specialtyName ?? '',
        level: isBesideJob(school) ? '在读' : levelAt(school),
      })),
    isStudent: isStudying,
    city: basic.targetCityName || basic.nowCityName,
    experiences: experiencesOf(info),
    ...skillsAndCertificatesOf(info),
    resumeScore: plan.cvSc ?? 0,
    interests,
    tests: [goals.major, goals.industry, goals.job].flatMap(test =>
      test ? [{ kind: test.linkType, name: test.linkName, questions: test.questions, answers: test.answers }] : [],
    ),
    reason: isAnswered ? plan.suppReason : '',
    effort: isAnswered ? plan.suppEffort : '',
  }
}
