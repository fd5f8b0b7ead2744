/*
 * Builds sample projects and camps from two Markdown texts. Both loops store an item, use its new
 * id as the key of its evaluations, and return these, so that all can be added together at the
 * end. Start dates are written in the texts as a number of days from now, which `startDate` moves
 * to a suitable weekday.
 */
import type { OutlineEntry } from '@domain/outline'
import type { Step } from '.'
import { addDays, formatDate } from '@domain/dates'
import { parseOutline } from '@domain/outline'
import { projectKinds } from '@domain/projects/kinds'
import campTexts from './texts/camps.md?raw'
import { evaluationsOf } from './texts/evaluations'
import projectTexts from './texts/projects.md?raw'

const commas = (text: string) => text.split(',')
const lines = (entries: OutlineEntry[]) => entries.map(({ fields }) => fields[0])
const questions = (entries: OutlineEntry[]) => entries.map(({ fields: [question, answer] }) => ({ question, answer }))

/** The first Monday, or other weekday, that is at least this many days away. */
function startDate(now: Date, days: string, weekday = 1) {
  const earliest = addDays(now, Number(days))
  // Moves forward by 0 to 6 days. If the earliest day is a Wednesday (3), a Monday start gives (1
  // - 3 + 7) % 7 = 5 days; if it is a Monday already, 0. Adding 7 is needed because `%` keeps the
  // sign of a negative number, which would lead to a date that is too early.
  return formatDate(addDays(earliest, (weekday - earliest.getDay() + 7) % 7))
}

/** Adds sample projects and camps with their dates and evaluations. */
export const fill: Step = (services) => {
  const { now, projects, camps, evaluations } = services

  const projectEvaluations = parseOutline(projectTexts, '#', '@ $ = * + ! ?').flatMap(({ fields, text, below }, index) => {
    // The fields are read by position. `kind` must be a name in `projectKinds`, or reading its
    // code throws.
    const [kind, projectName, organiser, location, direction, days, degree, places, crowd, tags] = fields
    const { id } = projects.add({
      projectName,
      projectTags: commas(tags).join('，'),
      projectCoverImg: `project/${index + 1}.svg`,
      clicks: 0,
      ifSample: 1,
      projectCategory: projectKinds.find(({ name }) => name === kind)!.code,
      projectCrowd: crowd === '中小学生' ? 1 : 0,
      projectType: 0,
      jumpUrlApp: '',
      organiser,
      direction,
      location,
      addressType: location === '远程' ? 1 : 0,
      degree: Number(degree) || 0,
      projectDays: Number(days),
      places: Number(places),
      details: {
        introduction: text,
        suits: lines(below('=')),
        gains: lines(below('+')),
        questions: questions(below('?')),
        feeNote: lines(below('$')).join(''),
        schedule: below('*').map(({ fields: [time, text] }) => ({ time, text })),
      },
    })
    // This project takes place at weekends, so it starts on a Saturday.
    const weekday = projectName === '替夜班的人设计一条公交线' ? 6 : 1
    // A project has a term for each "@" line. Here `days` is the time until the start and hides
    // the outer `days`, the length of the project.
    below('@').forEach(({ fields: [days, price] }) => projects.addTerm(id, startDate(now(), days, weekday), Number(price)))
    return evaluationsOf(services, `project-${id}`, below('!'))
  })

  const campEvaluations = parseOutline(campTexts, '#', '> = + @ $ * ! ?').flatMap(({ fields, below }) => {
    const [key, projectName, leader, otherTutors, jobOrientation, tags, places] = fields
    const [{ fields: [subtitle], text: introduction }] = below('>')
    // Without "@" lines this is empty, and `timeType` becomes 0.
    const starts = below('@').map(({ fields: [days] }) => startDate(now(), days))
    // Unlike `projects.add`, this takes the start dates and packages together with the camp, and
    // returns the id itself instead of a record.
    const id = camps.add({
      projectName,
      projectTags: commas(tags).join('，'),
      projectCoverImg: `project/${key}.svg`,
      clicks: 0,
      ifSample: 1,
      subtitle,
      jobOrientation,
      tutorNames: [leader, ...commas(otherTutors)],
      places: Number(places),
      timeType: starts.length ? 1 : 0,
      details: {
        introduction,
        suits: lines(below('=')),
        gains: lines(below('+')),
        questions: questions(below('?')),
        weeks: below('*').map(({ fields: [name, time, homework], text }) => ({ name, time, homework, text })),
      },
    }, starts, below('$').map(({ fields: [packageName, price, originalPrice, contents] }) => ({
      packageName,
      price: Number(price),
      originalPrice: Number(originalPrice),
      contents: contents.split('、'),
    })))
    return evaluationsOf(services, `camp-${id}`, below('!'))
  })

  evaluations.addSamples([...projectEvaluations, ...campEvaluations])
}
