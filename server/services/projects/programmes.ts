import type { ProjectLesson, ProjectResource } from '@domain/projects/workspace'
import type { VeltoProjectInfo } from '@domain/records'
import { marked } from '@domain/marked'
import { bookSearch } from '../career/library'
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
}

const lessonKinds: Record<string, number> = { 线下课: 2, 直播课: 3, 小组会: 4 }

/** "-2", "1..6" for each day from one to six, 每周 for one of each week, and the middle and the last of them all. */
function daysOf(text: string, length: number) {
  if (text === '每周')
    return Array.from({ length: Math.ceil((length - 2) / 7) }, (_, week) => week * 7 + 3)
  const [first, last = first] = text.split('..').map(day => day === '中' ? Math.ceil(length / 2) : day === '末' ? length : Number(day))
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}
const textOrNone = (text: string) => text === '-' ? '' : text

/** Read when the first workspace opens. */
let written: Map<string, ReturnType<typeof marked>[number]> | undefined
const known = new Map<string, Programme>()

type Offered = Pick<VeltoProjectInfo, 'projectName'> & Partial<Pick<VeltoProjectInfo, 'projectDays' | 'addressType'>> & {
  details?: Partial<NonNullable<VeltoProjectInfo['details']>>
}

/** The programme of a project or a camp by its name. Those without one of their own share one that fits any length. */
export function programmeOf(offered: Offered): Programme {
  const key = `${offered.projectName} ${offered.projectDays} ${offered.addressType}`
  if (!known.has(key))
    known.set(key, read(offered))
  return known.get(key)!
}

function read({ projectName, projectDays: length = 0, addressType, details }: Offered): Programme {
  written ??= new Map(marked(texts, '#', '* @ + % & $').map(one => [one.fields[0], one]))
  const own = written.get(projectName)
  const { fields: [, answerer], below } = own ?? written.get('-')!
  /** Whoever takes part from anywhere is guided every week, and goes nowhere. */
  const guidance = !own && addressType ? written.get('远程')!.below('*') : []
  const goals = below('+')
  const materials = below('%').map(({ fields: [name], text: jumpUrl }) => ({ name, jumpUrl }))
  // Its few meetings don't tell what is done between them.
  if (!own && details?.schedule) {
    const days = details.schedule.map(({ time, text }) => `- ${time}：${text}`)
    materials.unshift({ name: '每天做什么', jumpUrl: ['具体几点、在哪里，开始以前线上见面时会讲。没赶上，到课程问答里问。', ...days].join('\n') })
  }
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
    lessons: [...below('*'), ...guidance].flatMap(
      ({ fields: [kind, days, startTime, endTime, courseName, address], text: courseOutline }) =>
        daysOf(days, length).map(day => ({
          taskId: lessonKinds[kind],
          day,
          startTime,
          endTime,
          courseName,
          courseOutline,
          address: guidance[0]?.fields[5] ?? address,
        })),
    ),
    practices: below('@').map(({ fields: [title, day, materials], text: task }, index) => ({
      title,
      task,
      goal: goals[index].fields[0],
      day: daysOf(day, length)[0],
      materials: textOrNone(materials).split(',').filter(Boolean),
    })),
    materials: materials.map((material, index) => ({ id: index + 1, author: '', icon: '', ...material })),
    books: resources('书').map(({ jumpUrl: text, ...book }) => ({ ...book, text, jumpUrl: bookSearch(book.name, book.author) })),
    software: resources('软件'),
    benefits: below('$').map(({ fields: [kind, name, num] }) => ({ kind, name: textOrNone(name), num: Number(num) })),
  }
}
