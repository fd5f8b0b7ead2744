import type { SubjectQuestion } from '@domain/records'
import type { IndustryEntry, JobEntry, MajorEntry, Subject } from './library'
import { questionsOfATest, subjects } from '@domain/career/subjects'
import reportTexts from '@domain/personality/content/reportTexts.json'
import { industries } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { lazy } from '../../lazy'
import { ownWorkOf, workOf } from '../professions/professions'
import { industryEntries, isWritten, jobEntries, majorEntries, nearestWritten, payRemark, subjectsOf } from './library'
import {
  coursesNotIn,
  entriesBeside,
  entriesOfKind,
  industriesBeside,
  industriesOfKind,
  isAlike,
  jobsBeside,
  jobsElsewhere,
  jobsNotAfter,
  mainBeside,
  majorsBeside,
  majorsNotFor,
} from './lookalikes'
import testTexts from './texts/tests.md?raw'

/** "# 职位 | 护士", and below it each question "*" with its options in their order, the right one marked "+". */
const written = lazy(() => new Map(testTexts.trim().split(/^# /m).slice(1).map((test): [string, SubjectQuestion[]] => {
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

/** What the encyclopedia knows, as a question. Three of the wrong answers are taken; the likeliest come first. */
interface Made {
  question: string
  right: string | undefined
  wrong: (string | undefined)[]
  explanation: string
  /** Others could say nearly the same of themselves: asked only where there is nothing better. */
  isSpare?: boolean
}

/** The same text always gives the same row of numbers from 0 to 1. */
function numbersFrom(text: string) {
  let seed = [...text].reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % 233_280, 7)
  return () => {
    seed = (seed * 9301 + 49_297) % 233_280
    return seed / 233_280
  }
}

/** Out of the likeliest those that are about as long: nobody shall find the right answer by its length. */
function likeliest(right: string, wrong: (string | undefined)[]) {
  const others = new Set<string>()
  for (const option of wrong) {
    if (others.size === 8)
      break
    if (option && option !== right)
      others.add(option)
  }
  const apart = (option: string) => Math.abs(option.length - right.length)
  return [...others].sort((a, b) => apart(a) - apart(b)).slice(0, 5)
}

function asked({ question, right, wrong, explanation }: Made): SubjectQuestion | undefined {
  const next = numbersFrom(question)
  const others = likeliest(right ?? '', wrong)
  if (!right || others.length < 3)
    return undefined
  const options = Array.from({ length: 3 }, () => others.splice(Math.floor(next() * others.length), 1)[0])
  const place = Math.floor(next() * 4)
  options.splice(place, 0, right)
  return { question, options, right: place + 1, explanation }
}

/** What an entry says first is short enough for an option. */
const first = (text = '') => text.split(/[。；]/)[0]
const nameOfInterest = Object.fromEntries([['R', '动手操作'], ['I', '钻研问题'], ['A', '表达创作'], ['S', '帮助别人'], ['E', '影响别人'], ['C', '按规矩整理']])

const [lowest, highest] = [0, 1].map(end => (pay: string) => Number(pay.match(/[\d.]+/g)?.[end]))
/** How far one range of pay lies from another; 0 where somebody could take one for the other. */
const gapBetween = (one: string, other: string) =>
  other.endsWith('K') ? Math.max(lowest(other) - highest(one), lowest(one) - highest(other), 0) : 0

const describedJobs = lazy(() => jobs.filter(ownWorkOf))

/** Questions about a job that the tables answer, whether it has an entry or not. */
function tableQuestions({ id, name, parents: [nameOne, nameTwo] }: Subject): Made[] {
  const job = jobs[id - 1]
  const { duties } = workOf(job)
  // What a whole group does, not each of its jobs does.
  const whose = ownWorkOf(job) ? name : `“${nameTwo}”这一类`
  const beside = jobsBeside(job, describedJobs()).slice(0, 30).map(other => ({ other, work: workOf(other) }))
  const isOthers = (duty: string) => !!duty && !isAlike(duty, duties)
  const foreign = (index: number) => beside.flatMap(({ work }) => work.duties[index] ?? []).filter(isOthers)
  const letters = jobEntries().get(name)?.letters
  const list = `${whose}常做的有${duties.slice(0, 4).join('、')}。`
  const neighbours = beside.filter(({ work }) => isOthers(work.duties[2]))
  const close = neighbours.filter(({ other }) => other.nameOne === nameOne)
  const neighbour = close.length ? close[id % close.length] : neighbours[0]
  const duty = (question: string, index: number): Made =>
    ({ question, right: duties[index], wrong: foreign(index), explanation: list })
  return [
    duty(`哪件事是${whose}的本职工作？`, 0),
    {
      question: `哪件事一般不归${whose}做？`,
      right: neighbour?.work.duties[2],
      wrong: duties.slice(1, 4),
      explanation: `那是${neighbour?.other.nameThree}的事。${list}`,
    },
    duty(`下面哪件事，${whose}也常做？`, 4),
    {
      question: `哪个职位和${name}同属“${nameTwo}”？`,
      right: jobs.find(other => other.nameTwo === nameTwo && other.id !== id)?.nameThree,
      wrong: beside.map(({ other }) => other.nameThree),
      explanation: `它们都在“${nameOne}”下面的“${nameTwo}”里。`,
      isSpare: true,
    },
    // What a whole category is like doesn't hold for each of its jobs.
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

/** Whoever takes anybody says nothing that would be wrong of another job. */
const takesAnybody = /专业不|不限专业|学历|大专(?:可以|就|机会|以上)/

function jobQuestions(entry: JobEntry): Made[] {
  const { name, pay: [pay], majors } = entry
  const job = jobs.find(({ nameThree }) => nameThree === name)!
  const others = entriesBeside(entry)
  const closest = [...entriesOfKind(entry), ...others]
  const part = (question: string, field: 'day' | 'needs' | 'entry' | 'after3' | 'after10' | 'drawback'): Made => ({
    question,
    right: first(entry[field]),
    // Days differ even within a group. How one gets there, and what is hard, is often the same elsewhere.
    wrong: field === 'day' || field === 'needs'
      ? closest.map(other => first(other[field]))
      : others
          .map(other => first(other[field]))
          .filter(other => !takesAnybody.test(other) && !isAlike(entry[field], [other])),
    explanation: entry[field],
    isSpare: field === 'after3' || field === 'after10',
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
      wrong: majorsNotFor(job, majors),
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

function majorQuestions(entry: MajorEntry): Made[] {
  const { name, courses, jobs } = entry
  const others = majorsBeside(entry)
  const otherCourses = coursesNotIn(entry, others)
  const otherJobs = jobsNotAfter(entry, others)
  const part = (question: string, field: 'learns' | 'hard' | 'further'): Made => ({
    question,
    right: first(entry[field]),
    wrong: others.map(other => first(other[field])),
    explanation: entry[field],
    isSpare: field === 'further',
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

function industryQuestions(entry: IndustryEntry): Made[] {
  const { name, jobs } = entry
  const others = industriesBeside(name)
  const closest = industriesOfKind(name)
  const foreign = jobsElsewhere(entry, others)
  const otherJobs = [...jobsElsewhere(entry, closest), ...foreign]
  const part = (question: string, field: 'lives' | 'employers' | 'changes' | 'advice'): Made => ({
    question,
    right: first(entry[field]),
    // What is new, and what to know, can be the same among the closest.
    wrong: [...closest, ...others].map(other => first(other[field])).filter(other => !isAlike(entry[field], [other])),
    explanation: entry[field],
  })
  const job = (question: string, index: number): Made =>
    ({ question, right: jobs[index], wrong: otherJobs.slice(index), explanation: `常见的职位有${jobs.join('、')}。` })
  return [
    part(`${name}靠什么赚钱或运转？`, 'lives'),
    part(`在${name}，招人的多半是哪些单位？`, 'employers'),
    job(`哪个职位在${name}最常见？`, 0),
    part(`${name}最近在怎样变？`, 'changes'),
    part(`刚进${name}的新人，最该知道什么？`, 'advice'),
    job(`${name}还常招哪个职位？`, 1),
    { question: `下面谁不大会在${name}上班？`, right: foreign[0], wrong: jobs.slice(2, 5), explanation: `常见的职位有${jobs.join('、')}。` },
    job(`想进${name}，还可以投哪个职位？`, 3),
    job(`下面谁更可能在${name}上班？`, 2),
  ]
}

/** Where a major stands among the others. */
function classQuestions({ name, parents: [category, group] }: Subject): Made[] {
  const inCategory = subjectsOf(1).filter(other => other.name !== name && other.parents[0] === category)
  const siblings = inCategory.filter(({ parents }) => parents[1] === group)
  const others = [...inCategory, ...subjectsOf(1)].filter(({ parents }) => parents[1] !== group)
  return [{
    question: `在专业目录里，哪个专业和${name}同属一类？`,
    right: siblings[0]?.name,
    wrong: others.map(({ name }) => name),
    explanation: `它们都在“${category}”的“${group}”里。`,
  }]
}

/** The same for an industry. */
function placeQuestions({ name, parents: [main] }: Subject): Made[] {
  const within = (wanted: string) =>
    industries.filter(industry => industry.main === wanted && industry.name !== name).map(({ name }) => name)
  const siblings = within(main)
  const beside = mainBeside(main)
  return [
    { question: `${name}属于哪个大类？`, right: main, wrong: beside, explanation: `“${main}”里还有${siblings.slice(0, 3).join('、')}。` },
    { question: `哪个行业和${name}同属一个大类？`, right: siblings[0], wrong: beside.flatMap(main => within(main).slice(0, 4)), explanation: `它们都属于“${main}”。` },
  ]
}

/** Which subject the questions speak of where nobody has written about the one that is tested. */
export function stoodInFor(subject: Subject) {
  return written().has(`${subjects[subject.kind].name} | ${subject.name}`) || isWritten(subject) ? '' : nearestWritten(subject).name
}

/** They are asked about all neighbours that have no entry, too. */
const ofEntries = new Map<string, Made[]>()
function entryQuestions({ kind, name }: Subject) {
  const key = `${kind} ${name}`
  const made = ofEntries.get(key) ?? (kind === 1
    ? majorQuestions(majorEntries().get(name)!)
    : kind === 2 ? industryQuestions(industryEntries().get(name)!) : jobQuestions(jobEntries().get(name)!))
  ofEntries.set(key, made)
  return made
}

/**
 * Ten questions for any subject, the same each time: written ones, or what follows from its entry or its neighbour's.
 */
export function questionsFor(subject: Subject): SubjectQuestion[] {
  const { kind, name } = subject
  const known = written().get(`${subjects[kind].name} | ${name}`)
  if (known)
    return known
  const made = entryQuestions(nearestWritten(subject))
  const own = { 1: classQuestions, 2: placeQuestions, 3: tableQuestions }[kind](subject)
  // What is known of the subject itself comes before what is only near.
  const all = isWritten(subject) ? [...made, ...own] : [...own, ...made]
  return [...all.filter(({ isSpare }) => !isSpare), ...all.filter(({ isSpare }) => isSpare)]
    .flatMap(question => asked(question) ?? [])
    .slice(0, questionsOfATest)
}
