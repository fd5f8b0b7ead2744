import type { Resume } from '@domain/records'
import type { Job } from '@domain/tables/jobs'
import type { Target } from './applicant'
import type { Part, Voice, Written } from './content'
import type { Scene } from './resumeFacts'
import { withinQuotes } from '@domain/excerpts'
import { mockQuestions } from '@domain/questions/mockInterview'
import { escapeHtml } from '@domain/richText'
import { majorNamed } from '@domain/tables/majors'
import { schools } from '@domain/tables/schools'
import { lazy } from '../../lazy'
import { isKindOf, jobMeant, professionOf, workOf } from '../professions/professions'
import { shareOf } from '../textIndex'
import { wordsIn } from '../writing/wordLists'
import { wantedJob } from './applicant'
import {
  admissionQuestions,
  courseOf,
  englishQuestions,
  generalQuestions,
  jobQuestions,
  patterns,
  schoolQuestions,
  tipsOf,
} from './content'
import { scenesOf } from './resumeFacts'
import { majorsOf } from './studies'

/** All that the questions are made of. */
export interface InterviewFacts extends Target {
  /** What its owner has written of it. */
  resume?: Pick<Resume, 'info'>
  /** The same as one text, as a model takes it. */
  resumeInfo: string
  /** What earlier sets have asked. */
  asked: string[]
  today: string
}

export interface Predicted {
  question: string
  /** How to answer it, as rich text. */
  suggest: string
}

declare module '../aiTasks' {
  interface AiTaskTypes {
    interviewQuestions: { facts: InterviewFacts, text: Predicted[] }
  }
}

/** A question that can be asked here: `group` is what it is one of, `steps` how far it is from the wanted job. */
interface Question {
  written: Written
  part: Part
  needs: string[]
  group: string
  steps: number
}
interface Candidate extends Predicted {
  of: Question
  scene: Scene
}

/** Only what somebody has said can follow it. */
const isLast = ({ needs }: Question) => needs.includes('最后一题')
const hasFacts = ({ written }: Question) => /\{\w+\}/.test(written.fields[0])
/** What somebody has achieved, and what they study, is asked about in each interview. */
const comesFirst = ({ written }: Question) => /\{(?:result|course)\}/.test(written.fields[0])
/** About one thing of the applicant's or of their work, and not about the target alone. */
const isOwn = ({ written }: Question) => /\{(?!target|employer|school|required|degree)\w+\}/.test(written.fields[0])

function inCourse(all: Written[], steps = 0): Question[] {
  return all.map((written) => {
    const { part, needs } = courseOf().get(written.fields[0]) ?? { part: '专业', needs: [] }
    return { written, part, needs, group: written.one[0] + (written.two[0] ?? ''), steps }
  })
}

const aboutJobs = lazy(() => jobQuestions().map(written => ({ written, about: jobMeant(written.fields[1])! })))

/** What people are asked in this job: its own questions first, then those of the wider one that it is a kind of. */
function questionsAbout(job?: Job): Question[] {
  if (!job)
    return []
  return aboutJobs()
    .filter(({ about }) => isKindOf(job, about))
    .flatMap(({ written, about }) => inCourse([written], professionOf(about) === professionOf(job) ? 0 : 0.2))
}

const aboutDuties = lazy(() => patterns().filter(({ fields: [question] }) => question.includes('{duty}')))

/** How many there are, with those about each thing that is done there. */
export const numberAbout = (job: Job) =>
  questionsAbout(job).length + aboutDuties().length * workOf(job).duties.length

// Schools here borrow the English questions of those abroad, as far as they are true of them.
const aboutAbroad = /abroad|country|pay for your studies/
const aboutUniversity = /degree|universit|seminar|your field|this subject|you graduate/

/** Nobody measures anything there, nor counts answers. */
const humanities = /历史|(?<![天水])文学|法学类|数学|哲学|考古|语言|古籍|美术|音乐|舞蹈|戏剧|艺术|书法|翻译/
const aboutMeasuring = /p 值|对照组|数据点|仪器|问卷/

function questionsFor({ schoolName, workYear, jobName, inEnglish, description, resume }: InterviewFacts): Question[] {
  // What somebody can do is asked after what the job itself asks.
  const ofResume = inCourse(
    patterns().filter(({ one: [, lang] }) => (lang === 'en') === inEnglish),
    0.5,
  )
  const majors = majorsOf(resume?.info[0].education)
  if (!schoolName) {
    const job = wantedJob(jobName, resume?.info[0] ?? {})
    return [
      ...ofResume,
      ...(inEnglish ? inCourse(englishQuestions()) : [...inCourse(generalQuestions()), ...questionsAbout(job)]),
    ]
  }

  const levels = inEnglish && workYear !== '小升初' ? [workYear, '出国留学'] : [workYear]
  const isHere = schools.some(({ name, level }) => name === schoolName && level !== '海外') || workYear === '初升高'
  const fields = majors.flatMap(name => [name, majorNamed(name)?.category, majorNamed(name)?.class])
  const isMeasuring = !humanities.test(description || fields.join())
  const ofSchool = schoolQuestions().filter(({ one: [level], two: [, lang], fields: [question] }) =>
    levels.includes(level)
    && (lang === 'en') === inEnglish
    && !(level !== workYear && isHere && aboutAbroad.test(question))
    && !(workYear === '初升高' && aboutUniversity.test(question))
    && (isMeasuring || !aboutMeasuring.test(question)))
  return [
    ...ofResume.filter(({ needs }) => needs.includes('有目标院校') || needs.includes('写了专业')),
    ...ofSchool.map((written): Question => {
      const [part, , needs] = written.two
      return {
        written,
        part: part as Part,
        needs: needs?.split('、') ?? [],
        group: part + (needs ?? written.fields[0]),
        steps: levels.indexOf(written.one[0]),
      }
    }),
    ...(inEnglish
      ? []
      : inCourse(admissionQuestions().filter(({ one: [level] }) => level === workYear)).map(question => ({
          ...question,
          group: question.written.fields[0],
        }))),
  ]
}

/** A pattern with its facts, unless one is missing. */
function filled(pattern: string, facts: Record<string, string>) {
  const missing = [...pattern.matchAll(/\{(\w+)\}/g)].some(([, name]) => !facts[name])
  return missing ? undefined : pattern.replace(/\{(\w+)\}/g, (_, name: string) => facts[name])
}

/** Words of every demand and every resume. */
const usualWords = /^(?:负责|工作|经验|经历|以上|以下|能力|具备|熟悉|熟练|相关|优先|良好|公司|客户|管理|进行|专员|工程师|助理|经理|实习)$/

/** The line of an entry that says most: one about what is asked for, then what came of it, then one with a number. */
function material({ lines, facts: { requirement = '', target = '', result } }: Scene) {
  const isAbout = (line: string, asked: string) => wordsIn(asked).some(word =>
    /^[\u4E00-\u9FFF]{2,}$/.test(word) && !usualWords.test(word) && line.includes(word))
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

const voiceFor = ({ holds }: Scene): Voice =>
  holds.has('工作过') ? holds.has('坐办公室') ? '§' : '»' : holds.has('没上过大学') ? '›' : '>'

function suggestion(question: Question, scene: Scene, inEnglish: boolean) {
  if (!hasFacts(question))
    return tipsOf(question.written, voiceFor(scene))
  const points = (question.written.lines['-'] ?? []).flatMap(line => filled(line, scene.facts) ?? [])
  // What the question quotes already needs no second quotation.
  const quoted = question.written.fields[0].includes('{result}') ? [] : material(scene)
  return `<ul>${points.map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>${quoted
    .map(line => `<p>${inEnglish ? 'From your resume: ' : '简历里可以展开的一句：'}“${escapeHtml(line)}”</p>`)
    .join('')}`
}

const offices = /医院|诊所|妇幼|保健|卫生|学校|幼儿园|[中小大]学|学院|派出所|政府|街道|委员会|协会|[院局所馆站村队]$/
/** Hospitals, schools and police stations are no companies: they are called by their names. */
const saidBy = (employer: string, question: string) =>
  offices.test(employer) ? question.replace('我们公司', withinQuotes(employer)) : question

/** What is asked about only once: a demand that wants to be proven, a tool, a result. */
function onceAsked({ of, scene }: Candidate) {
  const [, fact = ''] = /\{(requirement|skill|result)\}/.exec(of.written.fields[0]) ?? []
  return scene.facts[fact]
}

/** A number that follows from a text: the same facts begin at the same place of a list, others elsewhere. */
function placeIn(text: string, before = 7) {
  for (const char of text)
    before = (before * 48271 + char.charCodeAt(0)) % 2_147_483_647
  return before
}

/** Compares by the first number that differs. */
const byNumbers = (one: number[], other: number[]) =>
  one.map((value, index) => value - other[index]).find(Boolean) ?? 0

/** The form wants an employer, also of those who have none in mind. */
const anyEmployer = /^(?:暂?无|没有|不限|随便|都可以|[待未]定|不知道|还?没(?:想好|定|确定)|[某x]+公司)$/i

/** An interview of these parts. Everything that wasn't asked yet comes before anything is asked again. */
function interview(parts: readonly Part[], told: InterviewFacts): Predicted[] {
  const facts = { ...told, companyName: anyEmployer.test(told.companyName.trim()) ? '' : told.companyName }
  const scenes = scenesOf(facts.resume, facts, facts.today)
  const seed = placeIn(facts.resumeInfo + facts.jobName + facts.asked.length)
  const asked = new Set(facts.asked)
  const candidates = questionsFor(facts).flatMap((of): Candidate[] => {
    const fitting = scenes.flatMap((scene) => {
      const question = of.needs.every(need => need === '最后一题' || scene.holds.has(need))
        ? filled(saidBy(facts.companyName, of.written.fields[0]), scene.facts)
        : undefined
      return question ? [{ question, suggest: suggestion(of, scene, facts.inEnglish), of, scene }] : []
    })
    return hasFacts(of) ? fitting : fitting.slice(0, 1)
  })

  const chosen: Candidate[] = []
  parts.forEach((part, index) => {
    const group = (one: Candidate) => chosen.filter(({ of }) => of.group === one.of.group).length
    const scene = (one: Candidate) => (isOwn(one.of) ? chosen.filter(({ scene }) => scene === one.scene).length : 0)
    // A part that has nothing new is filled from the others, but neither with a beginning nor with an end.
    const away = ({ of }: Candidate) => (of.part === part ? 0 : ['开场', '收尾'].includes(of.part) ? 2 : 1)
    const ranked = candidates
      .filter(({ of }) => !isLast(of) || index === parts.length - 1)
      .map(one => ({
        one,
        rank: [
          Number(asked.has(one.question)),
          // The same about another thing of theirs sounds like the question before.
          Number(chosen.some(({ of }) => of.written === one.of.written)),
          away(one),
          Number(!comesFirst(one.of) || group(one) > 0),
          part === '专业' ? one.of.steps + Number(one.scene.holds.has('岗位用不上')) : Number(!isOwn(one.of)),
          part === '专业' && !isOwn(one.of) ? 0 : group(one) + scene(one),
          placeIn(one.question, seed),
        ],
      }))
    const isNew = (next: Candidate) => chosen.every(one =>
      one.question !== next.question
      && shareOf(next.question, one.question) <= 0.6
      && !(onceAsked(next) && onceAsked(next) === onceAsked(one)))
    const next = ranked.sort((a, b) => byNumbers(a.rank, b.rank)).find(({ one }) => isNew(one))
    if (next)
      chosen.push(next.one)
  })
  return chosen.map(({ question, suggest }) => ({ question, suggest }))
}

const half: Part[] = ['开场', '经历', '经历', '经历', '专业', '专业', '专业', '行为', '行为', '动机', '动机', '收尾']
/** What interviewers will probably ask, as many questions as an interview of half an hour has. */
export const predictQuestions = (facts: InterviewFacts) => interview(half, facts)

/** A short interview to practise; every third one ends with what one asks back, or with the salary. */
export function practiceQuestions(facts: InterviewFacts, held: number, aboutWork = false) {
  const parts: Part[] = aboutWork ? ['开场', '专业', '专业', '专业', '动机'] : ['开场', '经历', '专业', '行为', '动机']
  return interview(held % 3 === 2 ? [...parts.slice(0, mockQuestions - 1), '收尾'] : parts, facts)
}
