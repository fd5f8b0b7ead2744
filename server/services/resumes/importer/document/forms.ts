import type { PartTopic } from '../words/headings'
import type { Line } from './line'
import { sections } from '@domain/resumes/sections'
import { periodIn } from '../words/dates'
import { isSection, topicOf } from '../words/headings'
import { entryFieldFor, labelAndValue, personFieldFor, splitAtLabels, splitLabel } from '../words/labels'
import { tickedOptions } from './clean'
import { beginsWithTitle } from './tableRows'

/** A question in a form, with its answer. */
interface Answer { label: string, value: string }

/** Whether a question can be answered by yes or no: 是否服从调剂, 能否加班, 有无病史. */
const asksYesOrNo = (label: string) => /^(?:[是能可]否|有无|您)/.test(label)
const isLabel = (cell = '') => !!personFieldFor(cell) || !!entryFieldFor(cell) || asksYesOrNo(cell)

/** Whether a row has the titles of columns. Unknown titles count if there is a date below the first one. */
export const isHeader = (cells: string[], below: string[] = []) => cells.length > 1 && !/\d/.test(cells.join(''))
  && (cells.filter(cell => !isLabel(cell)).length < cells.length / 4
    || (entryFieldFor(cells[0]) === 'when' && below.length > 1 && /^(?:19|20)\d{2}/.test(below[0])))

/** Whether a form's question and its answer don't belong in a resume. */
export const isIrrelevant = (label: string) => personFieldFor(label) === 'none' || asksYesOrNo(label)

/** Whether a cell could be an unknown label of the next cell: 驾照类型 | A1. */
const couldBeLabel = (cell: string) => /^[\u4E00-\u9FFF、/（）]{2,12}[:：]?$/.test(cell)

/** The answers in a row. Labels without an answer are left out. */
function answersIn(cells: string[]): Answer[] {
  const answers: Answer[] = []
  for (const [index, cell] of cells.entries()) {
    const next = cells[index + 1]
    const last = answers.at(-1)
    if (isLabel(cell) || (next && !isLabel(next) && couldBeLabel(cell) && last?.value !== ''))
      answers.push({ label: cell.replace(/[:：]$/, ''), value: '' })
    // "荆门市工业学校   机电设备维修" is a single answer.
    else if (last)
      last.value = `${last.value.replace(/^(?:全日制|在职)教育$/, '')} ${tickedOptions(cell)}`.trim()
  }
  // The phone number of another person: "紧急联系人 | 罗志明 | 联系电话 | 13900000000".
  const other = answers.findIndex(({ label }) => /人$|.姓名$/.test(label) && personFieldFor(label) === 'none')
  return answers.filter(({ label, value }, index) => !/^[无/-]?$/.test(value) && !isIrrelevant(label)
    && (other < 0 || index < other || personFieldFor(label) !== 'phone'))
}

/** Puts the label before its answer: "姓名：李华". "毕业学校及专业 | 荆门市工业学校 机电设备维修" becomes two labelled answers. */
function labelledAnswers({ label, value }: Answer) {
  const [labels, values] = [splitLabel(label), value.split(/[\s/，、]+/)]
  return labels.length === values.length ? labels.map((label, index) => `${label}：${values[index]}`) : [`${label}：${value}`]
}

/** Parts of a form that only the employer fills in, and declarations to sign: 用人单位意见, 面试评价, 本人承诺…, 签名. */
const isFormality = (text: string) => /^[\u4E00-\u9FFF]{2,10}意见(?=$|[:：\s])|^面试(?:评价|记录|结果)/.test(text)
  || /^(?:本人|我)(?:承诺|保证|声明|确认)|^[\u4E00-\u9FFF]{0,5}签[名字](?=$|[:：\s])|^备注[:：]?$|^声明[:：]/.test(text)
/** Whether the employer fills in the rest of the form: "以下由公司填写". */
const endsForm = (text: string) => /^.{0,4}以下.{0,8}填写/.test(text)

const inLines = (rows: string[][]): Line[] => rows
  .filter(({ length }) => length)
  .map(cells => ({ cells, text: cells.join(' '), isPoint: false }))

/** Whether a row has a known question with an answer: "姓名 | 李华". */
const isAnswered = ({ cells, isPoint }: Line, next?: Line) =>
  !isPoint && isLabel(cells[0]) && cells.length > 1 && !isHeader(cells, next?.cells)

/** Whether every second cell could be a question: "保安员证 | 有 | 期望工资 | 4500". */
const mayAsk = ({ cells }: Line, next?: Line) => cells.length % 2 === 0 && !isHeader(cells, next?.cells)
  && cells.every((cell, index) => index % 2 || couldBeLabel(cell))

/** Whether a row has a question that is surely about the person, such as 期望工资. Then all questions in the row are. */
const hasPersonalQuestion = ({ cells }: Line) => cells.some((cell, index) =>
  index % 2 === 0 && !entryFieldFor(cell) && !['phone', undefined].includes(personFieldFor(cell)))

/** Whether a row only has questions whose answers don't belong in a resume. */
const isIrrelevantRow = ({ cells, text }: Line, next?: Line) => cells.length !== next?.cells.length
  && (isIrrelevant(cells[0]) || splitAtLabels(text).every(part => isIrrelevant(labelAndValue(part)?.[0] ?? '')))

/** Whether a row is about the person, even within a section. "工作单位 | 麦田公司 | 职务 | 店长" belongs to a job. */
const isAboutPerson = ({ cells, text }: Line) => /^(?:备注|其他)/.test(text)
  || cells.some(cell => personFieldFor(cell) && (!entryFieldFor(cell) || personFieldFor(cell) === 'phone'))

/** The answers in a row about the person, as lines. */
function personalLines({ cells }: Line, answers: string[]): Line[] {
  // Beside a school, 时间 is the date of graduation. Elsewhere, 时间 is the date on which the form was filled in.
  const isOfSchool = cells.some(cell => personFieldFor(cell) === 'schoolName')
  const personal = answers
    .map(text => isOfSchool ? text.replace(/^时间(?=：)/, '毕业时间') : text)
    .filter(text => !/^时间：.*\d{4}/.test(text))
  // "可实习时间：2025年1月-6月" gets its own line, so that the answer beside it isn't taken for a job.
  const dates = personal.filter(text => periodIn(text)?.period.startTime)
  return inLines([personal.filter(text => !dates.includes(text)), ...dates.map(text => [text])])
}

/** Keeps the fields of the last school, which has the highest degree. Earlier schools become plain text. */
function keepLastSchool(details: Line[]) {
  const schools = details.filter(({ cells }) => cells.some(cell => personFieldFor(labelAndValue(cell)![0]) === 'schoolName'))
  for (const school of schools.slice(0, -1)) {
    school.text = `其他学历：${school.cells.map(cell => labelAndValue(cell)![1]).join('，')}`
    school.cells = [school.text]
  }
}

/**
 * In a form (求职登记表, 职工履历表), each answer is in the cell after its question: "姓名 | 李华 | 性别 | 男". This joins them to
 * "姓名：李华" and "性别：男", and moves the personal details from all rows above the sections. Other documents stay as they
 * are.
 */
export function arrangeForm(lines: Line[]): Line[] {
  if (lines.filter((line, index) => isAnswered(line, lines[index + 1])).length < 2)
    return lines.filter(({ text }) => !/^.{0,4}签[名字][:：]/.test(text))
  const end = lines.findIndex(({ text }) => endsForm(text))
  const details: Line[] = []
  const others: Line[] = []
  /** The index at which the personal details are inserted among the other lines. */
  let place: number | undefined
  let topic: PartTopic = 'basic'
  for (const [index, line] of lines.slice(0, end < 0 ? undefined : end).entries()) {
    const next = lines[index + 1]
    const { cells, text } = line
    const isBesideTitle = cells.length > 1 && beginsWithTitle(cells)
    const asks = mayAsk(line, next)
    const isPersonal = asks && hasPersonalQuestion(line)
    const isJob: boolean = topic === 'basic' && !isPersonal && !!periodIn(cells.join('\t'))?.period.startTime
    topic = topicOf(isBesideTitle ? cells[0] : text) ?? (isJob ? 'practice' : topic)
    const hasAnswers = !isBesideTitle && (isAnswered(line, next) || isPersonal || (topic === 'basic' && asks))
    if (!hasAnswers) {
      if (isBesideTitle || !(isFormality(text) || isIrrelevantRow(line, next)))
        others.push(line)
      continue
    }
    const answers = isFormality(text) ? [] : answersIn(cells).flatMap(labelledAnswers)
    if (topic === 'wish' || (isSection(topic) && sections[topic].form === 'dated' && !isAboutPerson(line))) {
      others.push(...inLines([answers]))
      continue
    }
    place ??= others.length
    details.push(...personalLines(line, answers))
  }
  keepLastSchool(details)
  return others.toSpliced(place ?? 0, 0, ...details)
}
