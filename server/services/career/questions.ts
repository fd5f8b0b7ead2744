import type { SubjectQuestion } from '@domain/records'
import type { CareerSubject, IndustryEntry, JobEntry, MajorEntry } from './library'
import { questionsPerTest, subjectKinds, subjects } from '@domain/career/subjects'
import reportTexts from '@domain/personality/content/reportTexts.json'
import { industries } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { lazy } from '../../utils/lazy'
import { jobDataOf, ownJobDataOf } from '../professions/jobData'
import { closestWithEntry, hasEntry, industryEntries, jobEntries, majorEntries, payRemark, subjectsOf } from './library'
import testTexts from './texts/tests.md?raw'
import {
  coursesOfOthers,
  differentIndustries,
  differentJobEntries,
  differentJobs,
  differentMajors,
  industriesInGroup,
  isSimilar,
  jobEntriesInGroup,
  jobsOfOthers,
  similarMainIndustries,
  unsuitableJobs,
  unsuitableMajors,
} from './wrongAnswers'

/**
 * Hand-written questions. "# 职位 | 护士" begins a subject, "*" a question, "+" its right option, "-" the others, and ">"
 * the explanation.
 */
const writtenQuestions = lazy(() => new Map(testTexts.trim().split(/^# /m).slice(1).map((test): [string, SubjectQuestion[]] => {
  const [title, ...questions] = test.split(/\n\* /)
  return [title.trim(), questions.map((text) => {
    const [question, ...lines] = text.trim().split('\n')
    const marked = (marks: string) => lines.filter(line => marks.includes(line[0]))
    const options = marked('+-')
    return {
      question,
      options: options.map(line => line.slice(2)),
      right: options.findIndex(line => line.startsWith('+')) + 1,
      explanation: marked('>').map(line => line.slice(2)).join(''),
    }
  })]
})))

/** A question generated from the encyclopedia. Three of the `wrong` options are used; the most plausible are first. */
interface GeneratedQuestion {
  question: string
  right: string | undefined
  wrong: (string | undefined)[]
  explanation: string
  /** Only used if there are too few other questions, because the right answer may also be true of similar subjects. */
  isReserve?: boolean
}

/** Pseudo-random numbers from 0 to 1, which are always the same for a text. */
function randomFrom(text: string) {
  let seed = [...text].reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % 233_280, 7)
  return () => {
    seed = (seed * 9301 + 49_297) % 233_280
    return seed / 233_280
  }
}

/** The most plausible options with a similar length, so that the length doesn't reveal the right one. */
function selectWrongOptions(right: string, wrong: (string | undefined)[]) {
  const others = new Set<string>()
  for (const option of wrong) {
    if (others.size === 8)
      break
    if (option && option !== right)
      others.add(option)
  }
  const difference = (option: string) => Math.abs(option.length - right.length)
  return [...others].sort((a, b) => difference(a) - difference(b)).slice(0, 5)
}

/** Puts the right option among three wrong ones. Returns `undefined` if there are too few. */
function withOptions({ question, right, wrong, explanation }: GeneratedQuestion): SubjectQuestion | undefined {
  const random = randomFrom(question)
  const others = selectWrongOptions(right ?? '', wrong)
  if (!right || others.length < 3)
    return undefined
  const options = Array.from({ length: 3 }, () => others.splice(Math.floor(random() * others.length), 1)[0])
  const place = Math.floor(random() * 4)
  options.splice(place, 0, right)
  return { question, options, right: place + 1, explanation }
}

/** The beginning of a text, which is short enough for an option. */
const firstClause = (text = '') => text.split(/[。；]/)[0]
const nameOfInterest = Object.fromEntries([['R', '动手操作'], ['I', '钻研问题'], ['A', '表达创作'], ['S', '帮助别人'], ['E', '影响别人'], ['C', '按规矩整理']])

const [lowest, highest] = [0, 1].map(end => (pay: string) => Number(pay.match(/[\d.]+/g)?.[end]))
/** The gap between two salary ranges, or 0 if they overlap. */
const gapBetween = (range: string, otherRange: string) =>
  otherRange.endsWith('K') ? Math.max(lowest(otherRange) - highest(range), lowest(range) - highest(otherRange), 0) : 0

const describedJobs = lazy(() => jobs.filter(ownJobDataOf))

/** Questions from the table of jobs, which need no encyclopedia entry. */
function tableQuestions({ id, name, parents: [nameOne, nameTwo] }: CareerSubject): GeneratedQuestion[] {
  const job = jobs[id - 1]
  const { duties } = jobDataOf(job)
  // If the table lists no duties for this job, the question is about the duties of the whole group of jobs.
  const jobOrGroup = ownJobDataOf(job) ? name : `“${nameTwo}”这一类`
  const otherJobs = differentJobs(job, describedJobs()).slice(0, 30).map(other => ({ other, work: jobDataOf(other) }))
  const isOthers = (duty: string) => !!duty && !isSimilar(duty, duties)
  const othersDuties = (index: number) => otherJobs.flatMap(({ work }) => work.duties[index] ?? []).filter(isOthers)
  const letters = jobEntries().get(name)?.letters
  const list = `${jobOrGroup}常做的有${duties.slice(0, 4).join('、')}。`
  const neighbours = otherJobs.filter(({ work }) => isOthers(work.duties[2]))
  const close = neighbours.filter(({ other }) => other.nameOne === nameOne)
  const neighbour = close.length ? close[id % close.length] : neighbours[0]
  const duty = (question: string, index: number): GeneratedQuestion =>
    ({ question, right: duties[index], wrong: othersDuties(index), explanation: list })
  return [
    duty(`哪件事是${jobOrGroup}的本职工作？`, 0),
    {
      question: `哪件事一般不归${jobOrGroup}做？`,
      right: neighbour?.work.duties[2],
      wrong: duties.slice(1, 4),
      explanation: `那是${neighbour?.other.nameThree}的事。${list}`,
    },
    duty(`下面哪件事，${jobOrGroup}也常做？`, 4),
    {
      question: `哪个职位和${name}同属“${nameTwo}”？`,
      right: jobs.find(other => other.nameTwo === nameTwo && other.id !== id)?.nameThree,
      wrong: otherJobs.map(({ other }) => other.nameThree),
      explanation: `它们都在“${nameOne}”下面的“${nameTwo}”里。`,
      isReserve: true,
    },
    // Only for jobs with interests of their own, as the interests of a whole category may not suit each of its jobs.
    ...letters
      ? [{
          question: `哪一种兴趣和${name}最合？`,
          right: nameOfInterest[letters[0]],
          wrong: Object.entries(nameOfInterest).filter(([letter]) => !letters.includes(letter)).map(([, text]) => text),
          explanation: `这份工作最看重“${reportTexts.interests.find(({ id }) => id === letters[0])!.demand}”。`,
        }]
      : [],
  ]
}

/** Low requirements, which are true of many jobs. */
const lowRequirements = /专业不|不限专业|学历|大专(?:可以|就|机会|以上)/

function jobQuestions(entry: JobEntry): GeneratedQuestion[] {
  const { name, pay: [pay], majors } = entry
  const job = jobs.find(({ nameThree }) => nameThree === name)!
  const others = differentJobEntries(entry)
  const closest = [...jobEntriesInGroup(entry), ...others]
  const part = (question: string, field: 'day' | 'needs' | 'entry' | 'after3' | 'after10' | 'drawback'): GeneratedQuestion => ({
    question,
    right: firstClause(entry[field]),
    // Typical days and skills differ even between jobs of the same group. Other facts are often the same for similar
    // jobs.
    wrong: field === 'day' || field === 'needs'
      ? closest.map(other => firstClause(other[field]))
      : others
          .map(other => firstClause(other[field]))
          .filter(other => !lowRequirements.test(other) && !isSimilar(entry[field], [other])),
    explanation: entry[field],
    isReserve: field === 'after3' || field === 'after10',
  })
  const otherPay = others.map(({ pay: [other] }) => ({ other, gap: pay && other ? gapBetween(pay, other) : 0 }))
  return [
    part(`哪一段最像${name}的一天？`, 'day'),
    part(`做${name}，要有什么本事？`, 'needs'),
    part(`想当${name}，实际要走哪条路？`, 'entry'),
    part(`${name}三年以后，多半在做什么？`, 'after3'),
    part(`做${name}的人，常为哪件事烦恼？`, 'drawback'),
    {
      question: `哪个专业和${name}最对口？`,
      right: majors[0],
      wrong: unsuitableMajors(job, majors),
      explanation: `常见的有${majors.join('、')}，别的专业也有人做。`,
    },
    {
      question: `在一线城市，${name}起薪大约多少？`,
      right: pay?.endsWith('K') ? pay : undefined,
      wrong: otherPay.filter(({ gap }) => gap).sort((a, b) => a.gap - b.gap).map(({ other }) => other),
      explanation: payRemark,
    },
    part(`做了十年的${name}，常见的去处是哪里？`, 'after10'),
  ]
}

function majorQuestions(entry: MajorEntry): GeneratedQuestion[] {
  const { name, courses, jobs } = entry
  const others = differentMajors(entry)
  const otherCourses = coursesOfOthers(entry, others)
  const otherJobs = unsuitableJobs(entry, others)
  const part = (question: string, field: 'learns' | 'hard' | 'further'): GeneratedQuestion => ({
    question,
    right: firstClause(entry[field]),
    wrong: others.map(other => firstClause(other[field])),
    explanation: entry[field],
    isReserve: field === 'further',
  })
  const taught = `主要课程有${courses.join('、')}。`
  const leads = `常见的去向有${jobs.join('、')}。`
  return [
    part(`${name}学的是什么？`, 'learns'),
    { question: `哪一门是${name}的主要课程？`, right: courses[0], wrong: otherCourses, explanation: taught },
    part(`学${name}，难在哪里？`, 'hard'),
    { question: `哪个职位和${name}最对口？`, right: jobs[0], wrong: otherJobs, explanation: leads },
    { question: `哪一门不是${name}的主要课程？`, right: otherCourses[0], wrong: courses.slice(1, 4), explanation: taught },
    part(`学完${name}想接着读，哪种说法对？`, 'further'),
    { question: `哪个职位和${name}不对口？`, right: otherJobs[0], wrong: jobs.slice(1, 4), explanation: leads },
    {
      question: `哪种人学${name}更容易投入？`,
      right: `喜欢${nameOfInterest[entry.letters[0]]}的人`,
      wrong: Object.entries(nameOfInterest).filter(([letter]) => !entry.letters.includes(letter)).map(([, text]) => `喜欢${text}的人`),
      explanation: `它最合“${nameOfInterest[entry.letters[0]]}”这种兴趣，别的人也能学好，只是更费劲。`,
    },
    { question: `${name}的课表上，会出现哪一门？`, right: courses[4] ?? courses[3], wrong: otherCourses.slice(3), explanation: taught },
    { question: `${name}毕业，还有哪个职位对口？`, right: jobs[1], wrong: otherJobs.slice(3), explanation: leads },
    { question: `下面哪门课，${name}也要学？`, right: courses[2], wrong: otherCourses.slice(1), explanation: taught },
  ]
}

function industryQuestions(entry: IndustryEntry): GeneratedQuestion[] {
  const { name, jobs } = entry
  const others = differentIndustries(name)
  const closest = industriesInGroup(name)
  const unusualJobs = jobsOfOthers(entry, others)
  const otherJobs = [...jobsOfOthers(entry, closest), ...unusualJobs]
  const part = (question: string, field: 'business' | 'employers' | 'changes' | 'advice'): GeneratedQuestion => ({
    question,
    right: firstClause(entry[field]),
    // Similar industries may have the same changes and advice.
    wrong: [...closest, ...others]
      .map(other => firstClause(other[field]))
      .filter(other => !isSimilar(entry[field], [other])),
    explanation: entry[field],
  })
  const job = (question: string, index: number): GeneratedQuestion =>
    ({ question, right: jobs[index], wrong: otherJobs.slice(index), explanation: `常见的职位有${jobs.join('、')}。` })
  return [
    part(`${name}靠什么赚钱或运转？`, 'business'),
    part(`在${name}，招人的多半是哪些单位？`, 'employers'),
    job(`哪个职位在${name}最常见？`, 0),
    part(`${name}最近在怎样变？`, 'changes'),
    part(`刚进${name}的新人，最该知道什么？`, 'advice'),
    job(`${name}还常招哪个职位？`, 1),
    { question: `下面谁不大会在${name}上班？`, right: unusualJobs[0], wrong: jobs.slice(2, 5), explanation: `常见的职位有${jobs.join('、')}。` },
    job(`想进${name}，还可以投哪个职位？`, 3),
    job(`下面谁更可能在${name}上班？`, 2),
  ]
}

/** Questions about the class (专业类) that a major belongs to. */
function classQuestions({ name, parents: [category, group] }: CareerSubject): GeneratedQuestion[] {
  const inCategory = subjectsOf(subjectKinds.major)
    .filter(other => other.name !== name && other.parents[0] === category)
  const siblings = inCategory.filter(({ parents }) => parents[1] === group)
  const others = [...inCategory, ...subjectsOf(subjectKinds.major)].filter(({ parents }) => parents[1] !== group)
  return [{
    question: `在专业目录里，哪个专业和${name}同属一类？`,
    right: siblings[0]?.name,
    wrong: others.map(({ name }) => name),
    explanation: `它们都在“${category}”的“${group}”里。`,
  }]
}

/** Questions about the main industry of an industry. */
function mainIndustryQuestions({ name, parents: [main] }: CareerSubject): GeneratedQuestion[] {
  const within = (wanted: string) =>
    industries.filter(industry => industry.main === wanted && industry.name !== name).map(({ name }) => name)
  const siblings = within(main)
  const similar = similarMainIndustries(main)
  return [
    { question: `${name}属于哪个大类？`, right: main, wrong: similar, explanation: `“${main}”里还有${siblings.slice(0, 3).join('、')}。` },
    { question: `哪个行业和${name}同属一个大类？`, right: siblings[0], wrong: similar.flatMap(main => within(main).slice(0, 4)), explanation: `它们都属于“${main}”。` },
  ]
}

/**
 * If there are no questions about the tested subject, the name of the similar subject that they are about; otherwise
 * ''.
 */
export function similarSubjectFor(subject: CareerSubject) {
  return writtenQuestions().has(`${subjects[subject.kind].name} | ${subject.name}`) || hasEntry(subject) ? '' : closestWithEntry(subject).name
}

/** Cached, because similar subjects without an entry share these questions. */
const entryQuestionsCache = new Map<string, GeneratedQuestion[]>()
function entryQuestions({ kind, name }: CareerSubject) {
  const key = `${kind} ${name}`
  const questions = entryQuestionsCache.get(key) ?? (kind === subjectKinds.major
    ? majorQuestions(majorEntries().get(name)!)
    : kind === subjectKinds.industry
      ? industryQuestions(industryEntries().get(name)!)
      : jobQuestions(jobEntries().get(name)!))
  entryQuestionsCache.set(key, questions)
  return questions
}

/**
 * Ten questions about a subject, always the same. If there are no hand-written ones, they are generated from the
 * encyclopedia entry of the subject or of a similar one.
 */
export function questionsFor(subject: CareerSubject): SubjectQuestion[] {
  const { kind, name } = subject
  const known = writtenQuestions().get(`${subjects[kind].name} | ${name}`)
  if (known)
    return known
  const generated = entryQuestions(closestWithEntry(subject))
  const aboutSubject = { 1: classQuestions, 2: mainIndustryQuestions, 3: tableQuestions }[kind](subject)
  // Questions about the subject itself come before those about a similar one.
  const candidates = hasEntry(subject) ? [...generated, ...aboutSubject] : [...aboutSubject, ...generated]
  return [...candidates.filter(({ isReserve }) => !isReserve), ...candidates.filter(({ isReserve }) => isReserve)]
    .flatMap(question => withOptions(question) ?? [])
    .slice(0, questionsPerTest)
}
