import type { ProjectLesson, ProjectResource } from '@domain/projects/workspace'
import type { VeltoProjectInfo } from '@domain/records'
import { parseOutline } from '@domain/outline'
import { workspaceTaskIds } from '@domain/projects/workspace'
import { bookSearch } from '../career/library'
import texts from './workspaces.md?raw'

type PlannedLesson = Pick<ProjectLesson, 'taskId' | 'startTime' | 'endTime' | 'courseName' | 'courseOutline' | 'address'> & { day: number }

/** What happens in a project or a camp. `day` counts from the first day, which is 1. */
export interface Programme {
  /** The name of the teacher, for classes without a tutor. */
  teacher: string
  lessons: PlannedLesson[]
  practices: { title: string, task: string, goal: string, day: number, materials: string[] }[]
  materials: ProjectResource[]
  books: ProjectResource[]
  software: ProjectResource[]
  benefits: { kind: string, name: string, num: number }[]
}

const lessonKinds: Record<string, number>
  = { 线下课: workspaceTaskIds.classroomLessons, 直播课: workspaceTaskIds.onlineLessons, 小组会: workspaceTaskIds.groupMeetings }

/**
 * Parses the days of a lesson: "-2", "1..6" for a range, 每周 for a day in each week, 中 for the middle and 末 for the last
 * day.
 */
function daysOf(text: string, length: number) {
  if (text === '每周')
    return Array.from({ length: Math.ceil((length - 2) / 7) }, (_, week) => week * 7 + 3)
  const [first, last = first] = text.split('..').map(day => day === '中' ? Math.ceil(length / 2) : day === '末' ? length : Number(day))
  return Array.from({ length: last - first + 1 }, (_, index) => first + index)
}
const textOrNone = (text: string) => text === '-' ? '' : text

/**
 * The texts of all programmes, parsed when the first workspace opens. The first character of a line says what the line
 * is about: `*` a lesson, `@` homework, `+` the criteria for it, `%` a study material, `&` a book or a program, `$` a
 * benefit.
 */
let sections: Map<string, ReturnType<typeof parseOutline>[number]> | undefined
const cache = new Map<string, Programme>()

type ProjectOrCamp = Pick<VeltoProjectInfo, 'projectName'> & Partial<Pick<VeltoProjectInfo, 'projectDays' | 'addressType'>> & {
  details?: Partial<NonNullable<VeltoProjectInfo['details']>>
}

/**
 * The programme of a project or camp, by its name. Projects and camps without a programme of their own use a general
 * one, which fits any length.
 */
export function programmeOf(projectOrCamp: ProjectOrCamp): Programme {
  const key = `${projectOrCamp.projectName} ${projectOrCamp.projectDays} ${projectOrCamp.addressType}`
  if (!cache.has(key))
    cache.set(key, parseProgramme(projectOrCamp))
  return cache.get(key)!
}

function parseProgramme({ projectName, projectDays: length = 0, addressType, details }: ProjectOrCamp): Programme {
  sections ??= new Map(parseOutline(texts, '#', '* @ + % & $').map(section => [section.fields[0], section]))
  const ownSection = sections.get(projectName)
  const { fields: [, teacher], below } = ownSection ?? sections.get('-')!
  // Remote projects get weekly meetings online.
  const guidance = !ownSection && addressType ? sections.get('远程')!.below('*') : []
  const goals = below('+')
  const materials = below('%').map(({ fields: [name], text: jumpUrl }) => ({ name, jumpUrl }))
  // The general programme has few meetings, so a study material says what to do on each day.
  if (!ownSection && details?.schedule) {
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
    teacher,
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
