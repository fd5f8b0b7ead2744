import type { Resume } from '@domain/records'
import type { Job } from '@domain/tables/jobs'
import type { Target } from './applicant'
import type { InterviewPart, QuestionText, SampleMark } from './content'
import type { QuestionTopic } from './resumeFacts'
import { withinQuotes } from '@domain/excerpts'
import { questionsPerMock } from '@domain/questions/mockInterview'
import { escapeHtml } from '@domain/richText'
import { findMajor } from '@domain/tables/majors'
import { schools } from '@domain/tables/schools'
import { lazy } from '../../utils/lazy'
import { professionOf } from '../professions/internships'
import { jobDataOf } from '../professions/jobData'
import { jobMeant } from '../professions/jobsMeant'
import { isKindOf } from '../professions/similarJobs'
import { shareOf } from '../textIndex'
import { wordsIn } from '../writing/wordLists'
import { wantedJob } from './applicant'
import {
  admissionQuestions,
  englishQuestions,
  generalQuestions,
  interviewParts,
  jobQuestions,
  questionTemplates,
  schoolQuestions,
  tipsOf,
} from './content'
import { topicsOf } from './resumeFacts'
import { majorsOf } from './studies'

/** Everything that decides which questions are predicted. */
export interface PredictionFacts extends Target {
  /** The applicant's resume, without sample texts. */
  resume?: Pick<Resume, 'info'>
  /** The resume as plain text, for language models. */
  resumeInfo: string
  /** Questions that were predicted for the user before. */
  asked: string[]
  today: string
}

export interface PredictedQuestion {
  question: string
  /** How to answer the question, as rich text. */
  suggest: string
}

declare module '../aiTasks' {
  interface AiTaskTypes {
    interviewQuestions: { facts: PredictionFacts, text: PredictedQuestion[] }
  }
}

/**
 * A possible question. Those of one `group` are similar. The lower `distance` is, the closer the question is to the
 * wanted job or school.
 */
interface Question {
  written: QuestionText
  part: InterviewPart
  needs: string[]
  group: string
  distance: number
}
/** A question about one topic of the resume. */
interface Candidate extends PredictedQuestion {
  source: Question
  topic: QuestionTopic
}

/** Whether a question can only be the last one of an interview. */
const isLast = ({ needs }: Question) => needs.includes('最后一题')
/** The question, which may contain placeholders for facts. */
const templateOf = ({ written }: Question) => written.fields[0]
const hasPlaceholders = (question: Question) => /\{\w+\}/.test(templateOf(question))
/** Every interview has questions about results and courses. */
const hasPriority = (question: Question) => /\{(?:result|course)\}/.test(templateOf(question))
/** Whether a question is about something in the resume or about a duty, and not only about the employer. */
const isSpecific = (question: Question) =>
  /\{(?!target|employer|school|required|degree)\w+\}/.test(templateOf(question))

function toQuestions(texts: QuestionText[], distance = 0): Question[] {
  return texts.map((written) => {
    const { part, needs } = interviewParts().get(written.fields[0]) ?? { part: '专业', needs: [] }
    return { written, part, needs, group: written.heading[0] + (written.subheading[0] ?? ''), distance }
  })
}

const questionsWithJobs = lazy(() => jobQuestions().map(written => ({ written, about: jobMeant(written.fields[1])! })))

/** Questions for a job: its own, and those of the more general job to which it belongs. */
function questionsAbout(job?: Job): Question[] {
  if (!job)
    return []
  return questionsWithJobs()
    .filter(({ about }) => isKindOf(job, about))
    .flatMap(({ written, about }) => toQuestions([written], professionOf(about) === professionOf(job) ? 0 : 0.2))
}

const dutyTemplates = lazy(() => questionTemplates().filter(({ fields: [question] }) => question.includes('{duty}')))

/** The number of questions for a job, including those about its duties. */
export const countQuestionsAbout = (job: Job) =>
  questionsAbout(job).length + dutyTemplates().length * jobDataOf(job).duties.length

// English questions of schools abroad are also used for Chinese schools, unless they contain these words.
const abroadWords = /abroad|country|pay for your studies/
const universityWords = /degree|universit|seminar|your field|this subject|you graduate/

/** Fields of study without measurements and surveys. Questions about measuring aren't asked there. */
const humanities = /历史|(?<![天水])文学|法学类|数学|哲学|考古|语言|古籍|美术|音乐|舞蹈|戏剧|艺术|书法|翻译/
const measuringWords = /p 值|对照组|数据点|仪器|问卷/

function questionsFor({ schoolName, workYear, jobName, inEnglish, description, resume }: PredictionFacts): Question[] {
  // Questions about the resume come after those about the job itself.
  const ofResume = toQuestions(
    questionTemplates().filter(({ heading: [, lang] }) => (lang === 'en') === inEnglish),
    0.5,
  )
  const majors = majorsOf(resume?.info[0].education)
  if (!schoolName) {
    const job = wantedJob(jobName, resume?.info[0] ?? {})
    return [
      ...ofResume,
      ...(inEnglish ? toQuestions(englishQuestions()) : [...toQuestions(generalQuestions()), ...questionsAbout(job)]),
    ]
  }

  const levels = inEnglish && workYear !== '小升初' ? [workYear, '出国留学'] : [workYear]
  const isInChina = schools.some(({ name, level }) => name === schoolName && level !== '海外') || workYear === '初升高'
  const fields = majors.flatMap(name => [name, findMajor(name)?.category, findMajor(name)?.class])
  const isMeasuring = !humanities.test(description || fields.join())
  const ofSchool = schoolQuestions().filter(({ heading: [level], subheading: [, lang], fields: [question] }) =>
    levels.includes(level)
    && (lang === 'en') === inEnglish
    && !(level !== workYear && isInChina && abroadWords.test(question))
    && !(workYear === '初升高' && universityWords.test(question))
    && (isMeasuring || !measuringWords.test(question)))
  return [
    ...ofResume.filter(({ needs }) => needs.includes('有目标院校') || needs.includes('写了专业')),
    ...ofSchool.map((written): Question => {
      const [part, , needs] = written.subheading
      return {
        written,
        part: part as InterviewPart,
        needs: needs?.split('、') ?? [],
        group: part + (needs ?? written.fields[0]),
        distance: levels.indexOf(written.heading[0]),
      }
    }),
    ...(inEnglish
      ? []
      : toQuestions(admissionQuestions().filter(({ heading: [level] }) => level === workYear)).map(question => ({
          ...question,
          group: templateOf(question),
        }))),
  ]
}

/** Replaces placeholders by facts. Returns `undefined` if one is missing. */
function fillTemplate(template: string, facts: Record<string, string>) {
  const isMissing = [...template.matchAll(/\{(\w+)\}/g)].some(([, name]) => !facts[name])
  return isMissing ? undefined : template.replace(/\{(\w+)\}/g, (_, name: string) => facts[name])
}

/** Words that are too common to connect a line of the resume with a requirement. */
const commonWords = /^(?:负责|工作|经验|经历|以上|以下|能力|具备|熟悉|熟练|相关|优先|良好|公司|客户|管理|进行|专员|工程师|助理|经理|实习)$/

/** The line of an entry that is best to quote: one about the requirement, or else with a result or about the job. */
function lineToQuote({ lines, facts: { requirement = '', target = '', result } }: QuestionTopic) {
  const isAbout = (line: string, subject: string) => wordsIn(subject).some(word =>
    /^[\u4E00-\u9FFF]{2,}$/.test(word) && !commonWords.test(word) && line.includes(word))
  const points = (line: string) =>
    Number(isAbout(line, requirement)) * 4
    + Number(!!result && line.includes(result)) * 2
    + Number(isAbout(line, target))
    + Number(/\d/.test(line))
  return lines
    .toSorted((a, b) => points(b) - points(a))
    .slice(0, 1)
    .map(line => (line.length > 90 ? `${line.slice(0, 90)}…` : line))
}

const sampleMarkFor = ({ conditions }: QuestionTopic): SampleMark =>
  conditions.has('工作过') ? conditions.has('坐办公室') ? '§' : '»' : conditions.has('没上过大学') ? '›' : '>'

function suggestion(question: Question, topic: QuestionTopic, inEnglish: boolean) {
  if (!hasPlaceholders(question))
    return tipsOf(question.written, sampleMarkFor(topic))
  const points = (question.written.lines['-'] ?? []).flatMap(line => fillTemplate(line, topic.facts) ?? [])
  // A question with a result already quotes the resume.
  const quoted = templateOf(question).includes('{result}') ? [] : lineToQuote(topic)
  return `<ul>${points.map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>${quoted
    .map(line => `<p>${inEnglish ? 'From your resume: ' : '简历里可以展开的一句：'}“${escapeHtml(withinQuotes(line))}”</p>`)
    .join('')}`
}

const otherEmployers = /医院|诊所|妇幼|保健|卫生|学校|幼儿园|[中小大]学|学院|派出所|政府|街道|委员会|协会|[院局所馆站村队]$/
/** Hospitals, schools and authorities aren't companies: 我们公司 is replaced by their names. */
const nameEmployer = (employer: string, question: string) =>
  otherEmployers.test(employer) ? question.replace('我们公司', withinQuotes(employer)) : question

/** The requirement, skill or result in a question. No other question of the interview may be about the same fact. */
function uniqueFact({ source, topic }: Candidate) {
  const [, fact = ''] = /\{(requirement|skill|result)\}/.exec(templateOf(source)) ?? []
  return topic.facts[fact]
}

/** A hash instead of a random number, so that the same facts always lead to the same questions. */
function hashOf(text: string, seed = 7) {
  for (const char of text)
    seed = (seed * 48271 + char.charCodeAt(0)) % 2_147_483_647
  return seed
}

/** Compares two lists of numbers by the first number that differs. */
const compareRanks = (rank: number[], other: number[]) =>
  rank.map((value, index) => value - other[index]).find(Boolean) ?? 0

/** What users type in the required field for the employer if they have none in mind. */
const missingEmployer = /^(?:暂?无|没有|不限|随便|都可以|[待未]定|不知道|还?没(?:想好|定|确定)|[某x]+公司)$/i

/** Chooses a question for each part of the interview. Earlier questions are only repeated if there are no new ones. */
function chooseQuestions(parts: readonly InterviewPart[], given: PredictionFacts): PredictedQuestion[] {
  const facts = { ...given, companyName: missingEmployer.test(given.companyName.trim()) ? '' : given.companyName }
  const topics = topicsOf(facts.resume, facts, facts.today)
  const seed = hashOf(facts.resumeInfo + facts.jobName + facts.asked.length)
  const asked = new Set(facts.asked)
  const candidates = questionsFor(facts).flatMap((source): Candidate[] => {
    const variants = topics.flatMap((topic) => {
      const question = source.needs.every(need => need === '最后一题' || topic.conditions.has(need))
        ? fillTemplate(nameEmployer(facts.companyName, templateOf(source)), topic.facts)
        : undefined
      return question ? [{ question, suggest: suggestion(source, topic, facts.inEnglish), source, topic }] : []
    })
    return hasPlaceholders(source) ? variants : variants.slice(0, 1)
  })

  const chosen: Candidate[] = []
  parts.forEach((part, index) => {
    const sameGroup = (next: Candidate) =>
      chosen.filter(({ source }) => source.group === next.source.group).length
    const sameTopic = (next: Candidate) =>
      (isSpecific(next.source) ? chosen.filter(({ topic }) => topic === next.topic).length : 0)
    // If there are no new questions for a part of the interview, a question of another part is asked, but preferably
    // neither from the opening nor from the end.
    const otherPart = ({ source }: Candidate) =>
      source.part === part ? 0 : ['开场', '收尾'].includes(source.part) ? 2 : 1
    const ranked = candidates
      .filter(({ source }) => !isLast(source) || index === parts.length - 1)
      .map(candidate => ({
        candidate,
        rank: [
          Number(asked.has(candidate.question)),
          // The same question about another topic would sound repetitive.
          Number(chosen.some(({ source }) => source.written === candidate.source.written)),
          otherPart(candidate),
          Number(!hasPriority(candidate.source) || sameGroup(candidate) > 0),
          part === '专业'
            ? candidate.source.distance + Number(candidate.topic.conditions.has('岗位用不上'))
            : Number(!isSpecific(candidate.source)),
          part === '专业' && !isSpecific(candidate.source) ? 0 : sameGroup(candidate) + sameTopic(candidate),
          hashOf(candidate.question, seed),
        ],
      }))
    const isDifferent = (next: Candidate) => chosen.every(other =>
      other.question !== next.question
      && shareOf(next.question, other.question) <= 0.6
      && !(uniqueFact(next) && uniqueFact(next) === uniqueFact(other)))
    const next = ranked.sort((a, b) => compareRanks(a.rank, b.rank)).find(({ candidate }) => isDifferent(candidate))
    if (next)
      chosen.push(next.candidate)
  })
  return chosen.map(({ question, suggest }) => ({ question, suggest }))
}

const halfHourParts: InterviewPart[] = ['开场', '经历', '经历', '经历', '专业', '专业', '专业', '行为', '行为', '动机', '动机', '收尾']
/** Predicts the questions of an interview that takes half an hour. */
export const predictQuestions = (facts: PredictionFacts) => chooseQuestions(halfHourParts, facts)

/** Questions for a mock interview. Every third one ends with the salary or with the applicant's own questions. */
export function practiceQuestions(facts: PredictionFacts, earlierInterviews: number, aboutWork = false) {
  const parts: InterviewPart[] = aboutWork ? ['开场', '专业', '专业', '专业', '动机'] : ['开场', '经历', '专业', '行为', '动机']
  return chooseQuestions(earlierInterviews % 3 === 2 ? [...parts.slice(0, questionsPerMock - 1), '收尾'] : parts, facts)
}
