import type { AskedBefore, ProjectLesson, ProjectResource } from '@domain/projects/workspace'
import { marked } from '@domain/marked'
import texts from './workspaces.md?raw'

type PlannedLesson = Pick<ProjectLesson, 'taskId' | 'startTime' | 'endTime' | 'courseName' | 'courseOutline' | 'address'> & { day: number }

/** What is done in a project or a camp. Days are counted from its first, which is 1. */
export interface Programme {
  answerer: string
  lessons: PlannedLesson[]
  practices: { title: string, task: string, goal: string, day: number, materials: string[] }[]
  materials: ProjectResource[]
  books: ProjectResource[]
  software: ProjectResource[]
  benefits: { kind: string, name: string, num: number }[]
  asked: AskedBefore[]
  /** What somebody wrote about it afterwards. */
  reflection: string
}

const lessonKinds: Record<string, number> = { 线下课: 2, 直播课: 3, 小组会: 4 }

/** "-2", "1..6" for each day from one to six, and the middle and the last day of however many there are. */
function daysOf(text: string, length: number) {
  const [first, last = first] = text.split('..').map(day => day === '中' ? Math.ceil(length / 2) : day === '末' ? length : Number(day))
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}
const textOrNone = (text: string) => text === '-' ? '' : text

/** Read when the first workspace opens. */
let written: Map<string, ReturnType<typeof marked>[number]> | undefined
const known = new Map<string, Programme>()

/** The programme of a project or a camp by its name. Those without one of their own share one that fits any length. */
export function programmeOf(projectName: string, length: number): Programme {
  const key = `${projectName} ${length}`
  if (!known.has(key))
    known.set(key, read(projectName, length))
  return known.get(key)!
}

function read(projectName: string, length: number): Programme {
  written ??= new Map(marked(texts, '#', '* @ + % & $ ? > =').map(one => [one.fields[0], one]))
  const { fields: [, answerer], below } = written.get(projectName) ?? written.get('-')!
  const [goals, answers] = [below('+'), below('>')]
  const resources = (kind: string) =>
    below('&')
      .filter(({ fields }) => fields[0] === kind)
      .map(({ fields: [, name, author], text: jumpUrl }, index) => ({
        id: index + 1,
        name,
        author: textOrNone(author),
        jumpUrl,
        icon: '',
      }))
  return {
    answerer,
    lessons: below('*').flatMap(
      ({ fields: [kind, days, startTime, endTime, courseName, address], text: courseOutline }) =>
        daysOf(days, length).map(day => ({
          taskId: lessonKinds[kind],
          day,
          startTime,
          endTime,
          courseName,
          courseOutline,
          address,
        })),
    ),
    practices: below('@').map(({ fields: [title, day, materials], text: task }, index) => ({
      title,
      task,
      goal: goals[index].fields[0],
      day: daysOf(day, length)[0],
      materials: textOrNone(materials).split(',').filter(Boolean),
    })),
    materials: below('%').map(({ fields: [name], text: jumpUrl }, index) => ({ id: index + 1, name, author: '', jumpUrl, icon: '' })),
    books: resources('书'),
    software: resources('软件'),
    benefits: below('$').map(({ fields: [kind, name, num] }) => ({ kind, name: textOrNone(name), num: Number(num) })),
    asked: below('?').map(({ fields: [question, by, day], text }, index) => ({
      question,
      text,
      userName: by === '匿名' ? '匿名用户' : by,
      day: Number(day),
      answer: answers[index].fields[0],
    })),
    reflection: below('=')[0]?.fields[0] ?? '',
  }
}
