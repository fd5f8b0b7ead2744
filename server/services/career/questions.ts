import type { SubjectQuestion } from '@domain/records'
import type { IndustryEntry, JobEntry, MajorEntry, Subject } from './library'
import { questionsOfATest, subjects } from '@domain/career/subjects'
import reportTexts from '@domain/personality/content/reportTexts.json'
import { industries } from '@domain/tables/industries'
import { jobs } from '@domain/tables/jobs'
import { once } from '../../once'
import { workOf } from '../professions/professions'
import { fits, industryEntries, isWritten, jobEntries, mainIndustries, majorEntries, nearestWritten, payRemark, subjectsOf } from './library'
import testTexts from './texts/tests.md?raw'

/** "# 职位 | 护士", and below it each question "*" with its options in their order, the right one marked "+". */
const written = once(() => new Map(testTexts.trim().split(/^# /m).slice(1).map((test): [string, SubjectQuestion[]] => {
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

/** A question that follows from what the encyclopedia knows. Of the wrong answers three are taken. */
interface Made { question: string, right: string | undefined, wrong: (string | undefined)[], explanation: string }

/** The same text always gives the same row of numbers from 0 to 1. */
function numbersFrom(text: string) {
  let seed = [...text].reduce((sum, letter) => (sum * 31 + letter.codePointAt(0)!) % 233_280, 7)
  return () => {
    seed = (seed * 9301 + 49_297) % 233_280
    return seed / 233_280
  }
}

function asked({ question, right, wrong, explanation }: Made): SubjectQuestion | undefined {
  const next = numbersFrom(question)
  const others = [...new Set(wrong)].filter((option): option is string => !!option && option !== right)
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
/** Whether nobody could take one range of pay for the other. */
const isApart = (one: string, other: string) => other.endsWith('K') && (highest(one) < lowest(other) || highest(other) < lowest(one))

/** Questions about a job that the tables answer, whether it has an entry or not. */
function tableQuestions(subject: Subject): Made[] {
  const { id, name, parents: [nameOne, nameTwo] } = subject
  const job = jobs[id - 1]
  const { duties, tools } = workOf(job)
  const others = jobs.filter(other => other.nameOne !== nameOne)
  const otherWork = others.filter((_, index) => index % 9 === id % 9).map(workOf)
  const letters = jobEntries().get(name)?.letters
  const list = duties.slice(0, 3).join('、')
  return [
    ...duties.slice(0, 2).map((duty, index): Made => ({
      question: index ? `下面哪件事，${name}也常做？` : `哪件事是${name}的日常工作？`,
      right: duty,
      wrong: otherWork.map(work => work.duties[index]).filter(duty => !duties.includes(duty)),
      explanation: `${name}常做的有${list}。`,
    })),
    {
      question: `${name}常用到下面哪一样？`,
      right: tools[0],
      wrong: otherWork.map(work => work.tools[0]).filter(tool => !tools.includes(tool)),
      explanation: `常用的有${tools.slice(0, 4).join('、')}。`,
    },
    {
      question: `哪个职位和${name}同属“${nameTwo}”？`,
      right: jobs.find(other => other.nameTwo === nameTwo && other.id !== id)?.nameThree,
      wrong: others.filter((_, index) => index % 7 === id % 7).map(({ nameThree }) => nameThree),
      explanation: `它们都在“${nameOne}”下面的“${nameTwo}”里。`,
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

function jobQuestions(entry: JobEntry): Made[] {
  const { name, pay: [pay] } = entry
  const { nameOne } = jobs.find(({ nameThree }) => nameThree === name)!
  const isElsewhere = new Set(jobs.filter(job => job.nameOne !== nameOne).map(({ nameThree }) => nameThree))
  const others = [...jobEntries().values()].filter(other => isElsewhere.has(other.name))
  const part = (question: string, field: 'day' | 'needs' | 'entry' | 'after3' | 'after10' | 'drawback'): Made => ({
    question,
    right: first(entry[field]),
    wrong: others.map(other => first(other[field])),
    explanation: entry[field],
  })
  return [
    part(`哪一段最像${name}的一天？`, 'day'),
    part(`做${name}，要有什么本事？`, 'needs'),
    part(`想当${name}，实际要走哪条路？`, 'entry'),
    part(`${name}做满三年，多半在做什么？`, 'after3'),
    part(`做${name}的人，常为哪件事烦恼？`, 'drawback'),
    {
      question: `哪个专业的人常去做${name}？`,
      right: entry.majors[0],
      wrong: others.flatMap(({ majors }) => majors).filter(major => !fits(major, name)),
      explanation: `常见的有${entry.majors.join('、')}，别的专业也有人做。`,
    },
    {
      question: `在一线城市，${name}起薪大约多少？`,
      right: pay?.endsWith('K') ? pay : undefined,
      wrong: pay ? others.map(other => other.pay[0]).filter(other => isApart(pay, other)) : [],
      explanation: payRemark,
    },
    part(`做了十年的${name}，常见的去处是哪里？`, 'after10'),
  ]
}

function majorQuestions(entry: MajorEntry): Made[] {
  const { name, courses } = entry
  const others = [...majorEntries().values()].filter(
    other =>
      !other.courses.some(course => courses.includes(course)) && !other.jobs.some(job => entry.jobs.includes(job)),
  )
  const part = (question: string, field: 'learns' | 'hard' | 'further'): Made => ({
    question,
    right: first(entry[field]),
    wrong: others.map(other => first(other[field])),
    explanation: entry[field],
  })
  const course = (question: string, index: number): Made =>
    ({ question, right: courses[index], wrong: others.map(other => other.courses[index]), explanation: `主要课程有${courses.join('、')}。` })
  const job = (question: string, index: number): Made =>
    ({ question, right: entry.jobs[index], wrong: others.flatMap(({ jobs }) => jobs).filter(job => !fits(name, job)), explanation: `常见的去向有${entry.jobs.join('、')}。` })
  return [
    part(`${name}学的是什么？`, 'learns'),
    course(`哪一门是${name}的主要课程？`, 0),
    part(`学${name}，难在哪里？`, 'hard'),
    job(`${name}毕业，常去做哪个职位？`, 0),
    course(`下面哪门课，${name}也要学？`, 1),
    {
      question: `哪个行业常招${name}的毕业生？`,
      right: entry.industries[0],
      wrong: others.flatMap(({ industries }) => industries).filter(industry => !entry.industries.includes(industry)),
      explanation: `常见的有${entry.industries.join('、')}。`,
    },
    part(`学完${name}想接着读，哪种说法对？`, 'further'),
    job(`还有哪个职位适合${name}的毕业生？`, 1),
    {
      question: `哪种人学${name}更容易投入？`,
      right: `喜欢${nameOfInterest[entry.letters[0]]}的人`,
      wrong: Object.entries(nameOfInterest).filter(([letter]) => !entry.letters.includes(letter)).map(([, text]) => `喜欢${text}的人`),
      explanation: `它最合“${nameOfInterest[entry.letters[0]]}”这种兴趣，别的人也能学好，只是更费劲。`,
    },
    course(`${name}的课表上，会出现哪一门？`, 2),
    job(`找工作时，${name}的毕业生还会投哪个职位？`, 2),
    course(`${name}的学生，还会上哪门课？`, 3),
  ]
}

function industryQuestions(entry: IndustryEntry): Made[] {
  const { name } = entry
  const main = industries.find(industry => industry.name === name)?.main ?? name
  const mainOf = (other: string) => industries.find(industry => industry.name === other)?.main ?? other
  const others = [...industryEntries().values()].filter(other => mainOf(other.name) !== main)
  const part = (question: string, field: 'lives' | 'employers' | 'changes' | 'advice'): Made => ({
    question,
    right: first(entry[field]),
    wrong: others.map(other => first(other[field])),
    explanation: entry[field],
  })
  const job = (question: string, index: number): Made =>
    ({ question, right: entry.jobs[index], wrong: others.flatMap(({ jobs }) => jobs).filter(job => !entry.jobs.includes(job)), explanation: `常见的职位有${entry.jobs.join('、')}。` })
  return [
    part(`${name}靠什么赚钱或运转？`, 'lives'),
    part(`在${name}，招人的多半是哪些单位？`, 'employers'),
    job(`哪个职位在${name}最常见？`, 0),
    part(`${name}最近在怎样变？`, 'changes'),
    part(`刚进${name}的新人，最该知道什么？`, 'advice'),
    job(`${name}还常招哪个职位？`, 1),
    job(`下面谁更可能在${name}上班？`, 2),
    {
      question: `哪个专业的毕业生常进${name}？`,
      right: [...majorEntries().values()].find(({ industries }) => industries.includes(name))?.name,
      wrong: [...majorEntries().values()]
        .filter(({ industries, jobs }) => !industries.includes(name) && !jobs.some(job => entry.jobs.includes(job)))
        .map(({ name }) => name),
      explanation: '看的是哪些专业把这个行业当作常见去向。',
    },
    job(`在${name}的公司里，你会遇到哪种同事？`, 3),
    job(`想进${name}，还可以投哪个职位？`, 4),
  ]
}

/** Where a major stands among the others. */
function classQuestions({ name, parents }: Subject): Made[] {
  const [category, group] = parents
  const others = subjectsOf(1).filter(({ parents }) => parents[0] !== category && parents[1] !== group)
  const siblings = subjectsOf(1).filter(
    other => other.name !== name && other.parents[0] === category && other.parents[1] === group,
  )
  return [{
    question: `在专业目录里，哪个专业和${name}同属一类？`,
    right: siblings[0]?.name,
    wrong: others.filter((_, index) => index % 11 === 0).map(({ name }) => name),
    explanation: `它们都在“${category}”的“${group}”里。`,
  }]
}

/** The same for an industry. */
function placeQuestions({ name, parents: [main] }: Subject): Made[] {
  const siblings = industries
    .filter(industry => industry.main === main && industry.name !== name)
    .map(({ name }) => name)
  const others = industries.filter(industry => industry.main !== main)
  return [
    { question: `${name}属于哪个大类？`, right: main, wrong: mainIndustries.map(({ name }) => name), explanation: `“${main}”里还有${siblings.slice(0, 3).join('、')}。` },
    { question: `哪个行业和${name}同属一个大类？`, right: siblings[0], wrong: others.map(({ name }) => name), explanation: `它们都属于“${main}”。` },
  ]
}

/** Which subject the questions speak of where nobody has written about the one that is tested. */
export function stoodInFor(subject: Subject) {
  return written().has(`${subjects[subject.kind].name} | ${subject.name}`) || isWritten(subject) ? '' : nearestWritten(subject).name
}

/**
 * Ten questions for any subject, the same each time: written ones, or what follows from its entry or its neighbour's.
 */
export function questionsFor(subject: Subject): SubjectQuestion[] {
  const { kind, name } = subject
  const known = written().get(`${subjects[kind].name} | ${name}`)
  if (known)
    return known
  const near = nearestWritten(subject).name
  const made = kind === 1
    ? majorQuestions(majorEntries().get(near)!)
    : kind === 2 ? industryQuestions(industryEntries().get(near)!) : jobQuestions(jobEntries().get(near)!)
  const own = { 1: classQuestions, 2: placeQuestions, 3: tableQuestions }[kind](subject)
  // What is known of the subject itself comes before what is only near.
  const all = isWritten(subject) ? [...made, ...own] : [...own, ...made]
  return all.flatMap(question => asked(question) ?? []).slice(0, questionsOfATest)
}
