import type { Resume } from '@domain/records'
import type { Written } from './content'
import type { Scene, Target } from './resumeFacts'
import { escapeHtml } from '@domain/richText'
import { jobs } from '@domain/tables/jobs'
import { admissionQuestions, englishQuestions, generalQuestions, jobQuestions, patterns, tipsOf } from './content'
import { scenesOf } from './resumeFacts'

/** All that the questions are made of. */
export interface InterviewFacts extends Target {
  /** What its owner has written of it. */
  resume?: Pick<Resume, 'info'>
  /** The same as one text, as a model takes it. */
  resumeInfo: string
  /** How long somebody has worked, or the level of the school. */
  workYear: string
  /** What earlier sets have asked. */
  asked: string[]
  today: string
}

export interface Predicted {
  question: string
  /** How to answer it, as rich text. */
  suggest: string
}

declare module '../making' {
  interface Works { interviewQuestions: { facts: InterviewFacts, text: Predicted[] } }
}

/** So many questions make a set; about as many as an interview of half an hour has. */
const size = 12

const inChinese: Record<string, string[]> = {
  'education': ['有教育经历'],
  'a project': ['有项目经历'],
  'an internship or a job': ['有实习或工作经历'],
  'less than three months in one place': ['一段实习或工作不满三个月'],
  'more than three months between two entries': ['两段经历之间空出三个月以上'],
  'a skill, an award or a certificate': ['写了专业技能', '有奖项或证书'],
  'a major that is far from the target job': ['专业和目标岗位不相近'],
  'a club or volunteer work': ['有社团学生会或志愿活动'],
  'a degree above or below the requirement': ['学历低于招聘要求', '学历高于招聘要求'],
  'a target company': ['填了目标公司'],
  'a requirement in the job description': ['招聘要求里有具体条件'],
  'a target school': ['填了目标院校'],
}
/** As many as may come from one condition: an interview doesn't ask about a single project for half an hour. */
const most: Record<string, number> = { 有项目经历: 4, 有实习或工作经历: 4, 招聘要求里有具体条件: 2, 写了专业技能: 2, 有奖项或证书: 1, 有社团学生会或志愿活动: 2, 填了目标院校: 2 }

/** Groups of general questions that follow on something that was said before, and those that only employers ask. */
const presupposing = ['小组讨论', '压力问题', '特殊情况']
const ofJobs = ['求职动机', '薪资与入职', '职业规划']
/** A pattern that speaks of the applicant, and not of the target alone. */
const ofOneself = /\{(?!target|employer|school|required|degree)\w+\}/

interface Candidate extends Predicted { pattern: Written, scene: Scene }

/** Some of a list, in its order, that repeat neither a form of asking nor what is asked about, as far as possible. */
function varied(list: Candidate[], count: number) {
  const chosen: Candidate[] = []
  const repeats = ({ pattern, scene }: Candidate) => chosen.filter(one => one.pattern === pattern).length * 3 + chosen.filter(one => one.scene === scene).length
  while (chosen.length < Math.min(count, list.length)) {
    const left = list.filter(one => !chosen.includes(one))
    const least = Math.min(...left.map(repeats))
    chosen.push(left.find(one => repeats(one) === least)!)
  }
  return chosen
}

/** A pattern with its facts, unless one is missing. */
function filled(pattern: string, facts: Record<string, string>) {
  const missing = [...pattern.matchAll(/\{(\w+)\}/g)].some(([, name]) => !facts[name])
  return missing ? undefined : pattern.replace(/\{(\w+)\}/g, (_, name: string) => facts[name])
}

/** The lines of an entry that say most: those with a number. */
const material = ({ lines }: Scene) => [...lines.filter(line => /\d/.test(line)), ...lines].slice(0, 1).map(line => line.length > 90 ? `${line.slice(0, 90)}…` : line)

function suggestion({ lines }: Written, scene: Scene, inEnglish: boolean) {
  const points = (lines['-'] ?? []).flatMap(line => filled(line, scene.facts) ?? [])
  const used = material(scene)
  return `<ul>${points.map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>${
    used.map(line => `<p>${inEnglish ? 'From your resume: ' : '简历里可以展开的一句：'}“${escapeHtml(line)}”</p>`).join('')}`
}

/** A number that follows from a text: the same facts begin at the same place of a list, others elsewhere. */
const placeIn = (text: string, length: number) => [...text].reduce((sum, char) => (sum * 31 + char.charCodeAt(0)) % 1_000_003, 7) % Math.max(length, 1)
const from = <T>(list: T[], place: number) => [...list.slice(place), ...list.slice(0, place)]

/** What interviewers will probably ask: first about this resume and this target, then what the job asks of everybody. */
export function predictQuestions(facts: InterviewFacts): Predicted[] {
  const { resume, jobName, schoolName, workYear, inEnglish, asked, today } = facts
  const scenes = scenesOf(resume, facts, today)
  const seed = facts.resumeInfo + asked.length
  const isNew = ({ question }: Predicted) => !asked.includes(question)
  // What was asked before comes last.
  const fresh = <One extends Predicted>(list: One[]) => [...list.filter(isNew), ...list.filter(one => !isNew(one))]

  const byCondition = new Map<string, Candidate[]>()
  for (const pattern of patterns()) {
    const [, lang, condition] = pattern.one
    if ((lang === 'en') !== inEnglish)
      continue
    for (const key of inEnglish ? inChinese[condition] : [condition.replace(/[，、]/g, '')]) {
      const made = (scenes[key] ?? []).flatMap((scene) => {
        const question = filled(pattern.fields[0], scene.facts)
        return question ? { question, suggest: suggestion(pattern, scene, inEnglish), pattern, scene } : []
      })
      byCondition.set(key, [...byCondition.get(key) ?? [], ...made])
    }
  }

  /** Each condition gives one question after the other, from a place that this resume decides. */
  const rows = [...byCondition].map(([key, list]) => varied(fresh(from(list, placeIn(seed + key, list.length))), most[key] ?? 1))
  const left = [...byCondition.values()].flatMap((list, row) => varied(list.filter(one => !rows[row].includes(one) && ofOneself.test(one.pattern.fields[0])), 4))
  const inTurn = Array.from({ length: 4 }, (_, turn) => rows.flatMap(row => row[turn] ?? [])).flat()
  const personal = inTurn.filter(({ pattern }) => ofOneself.test(pattern.fields[0]))
  const ofTarget = inTurn.filter(one => !personal.includes(one))

  const target = jobs.find(({ nameThree }) => nameThree === jobName)
  const nearest = target
    ? (['nameTwo', 'nameOne'] as const)
        .map(level => jobQuestions().filter(({ one: [nameOne], two: [nameTwo] }) => ({ nameOne, nameTwo })[level] === target[level]))
        .find(list => list.length > 3) ?? []
    : []
  const common = (list: Written[]) => fresh(list
    .map(written => ({ question: written.fields[0], suggest: tipsOf(written), place: placeIn(seed + written.fields[0], 1_000_003) }))
    .sort((a, b) => a.place - b.place))
  const ofJob = inEnglish ? [] : common(schoolName ? admissionQuestions().filter(({ one: [level] }) => level === workYear) : nearest)
  const ofAll = common(inEnglish ? englishQuestions() : generalQuestions().filter(({ one: [group] }) => !presupposing.includes(group) && !(schoolName && ofJobs.includes(group))))

  const chosen = new Map<string, Predicted>()
  for (const { question, suggest } of [...personal.slice(0, size - 3), ...ofJob.slice(0, 2), ...ofTarget.slice(0, 1), ...personal.slice(size - 3), ...left.slice(0, 5), ...ofAll])
    chosen.set(question, { question, suggest })
  return [...chosen.values()].slice(0, size)
}
