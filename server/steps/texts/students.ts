import type { Services } from '../../services'
import { longText } from '@domain/calls'

/** A partner school, by what signs its students in. Its logo lies below `public/images`. */
interface School { schoolName: string, schoolAbbr: string, memberNum: number, logo?: string }

const bought = ['careerReport', 'personalityReport', 'mockInterview', 'interviewQuestions'] as const

/**
 * Puts a school in with its students, or the new ones of a school that is known, names and classes of the others as
 * they are by now, and what it pays from now on. Each year that is `perYear` reports and practices of each kind, two
 * for each student.
 */
export function addStudents(services: Services, school: School, perYear: number, text: string) {
  const { resumeLinks, schoolStudents, store } = services
  const { schoolName, schoolAbbr, ...changes } = school
  const { id: schoolId } = store.records('partnerSchool').put({ schoolName, schoolAbbr }, changes)
  for (const work of bought)
    store.records('schoolRight').put({ schoolId, work }, { perYear }, { perYear, perStudent: 2 })
  for (const linkId of [1, 2, 3] as const)
    store.records('personalityHomework').put({ schoolId, linkId }, { classNames: [] })
  // A teacher who was accepted before gets each student's class, too.
  resumeLinks.records.find({ school: schoolName, schoolId: 0 })
    .forEach(({ id }) => resumeLinks.records.update(id, { schoolId }))
  // U2023001 may be u2023001 in the next list. Where both are there already, the first one is whom they sign in as.
  const enrolled = schoolStudents.records.find({ schoolId }, { latestFirst: true })
  const ids = new Map(enrolled.map(({ id, studentId }) => [studentId.toUpperCase(), id]))
  const names = new Map<string, string>()
  for (const line of text.trim().split('\n')) {
    // "AL-HASSAN, OMAR" is one field.
    const [studentId, userName, className] = line.split(/[,，](?=(?:[^"]*"[^"]*")*[^"]*$)/)
      .map(field => longText(field.replace(/^\s*"(.*)"\s*$/, '$1')))
    // Another encoding than UTF-8 leaves \uFFFD, and a spreadsheet makes 2.02312E+11 of 202312345678.
    if (!/^[^+\d]*\d[^+]*$/.test(studentId) || !/\p{L}/u.test(userName) || !className || line.includes('\uFFFD'))
      throw new Error(`This line must be a number, a name and a class, in UTF-8: ${line}`)
    const key = studentId.toUpperCase()
    // Each class may be counted from 1, and of still longer numbers a spreadsheet rounds the end.
    const other = names.get(key) ?? userName
    if (other !== userName)
      throw new Error(`The number ${studentId} stands beside ${other}, too, in this line: ${line}`)
    names.set(key, userName)
    const id = ids.get(key)
    if (id)
      schoolStudents.records.update(id, { studentId: key, userName, className })
    else
      ids.set(key, schoolStudents.enrol({ schoolId, studentId, userName, className }).id)
  }
}
