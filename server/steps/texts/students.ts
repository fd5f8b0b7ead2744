import type { Services } from '../../services'
import { longText } from '@domain/calls'

/** A partner school. `schoolAbbr` is in the address of its sign-in page. The logo is in `public/images`. */
interface School { schoolName: string, schoolAbbr: string, memberNum: number, logo?: string }

const prepaidServices = ['careerReport', 'personalityReport', 'mockInterview', 'interviewQuestions'] as const

/**
 * Adds a partner school with its students. For an existing school, it adds the new students and updates the names and
 * classes of the others. The school pays for `perYear` uses of each AI service per year, and two per student.
 */
export function addStudents(services: Services, school: School, perYear: number, text: string) {
  const { resumeLinks, schoolStudents, store } = services
  const { schoolName, schoolAbbr, ...changes } = school
  const { id: schoolId } = store.records('partnerSchool').put({ schoolName, schoolAbbr }, changes)
  for (const work of prepaidServices)
    store.records('schoolRight').put({ schoolId, work }, { perYear }, { perYear, perStudent: 2 })
  for (const linkId of [1, 2, 3] as const)
    store.records('personalityHomework').put({ schoolId, linkId }, { classNames: [] })
  // Links of teachers who were accepted before the school was added. With its id, they also show the students' classes.
  resumeLinks.records.find({ school: schoolName, schoolId: 0 })
    .forEach(({ id }) => resumeLinks.records.update(id, { schoolId }))
  // Student numbers may differ in upper and lower case between lists. If a number exists in both spellings, the
  // older record is used, as for signing in.
  const enrolled = schoolStudents.records.find({ schoolId }, { latestFirst: true })
  const ids = new Map(enrolled.map(({ id, studentId }) => [studentId.toUpperCase(), id]))
  const names = new Map<string, string>()
  for (const line of text.trim().split('\n')) {
    // Commas in quotes don't separate fields: "AL-HASSAN, OMAR".
    const [studentId, userName, className] = line.split(/[,，](?=(?:[^"]*"[^"]*")*[^"]*$)/)
      .map(field => longText(field.replace(/^\s*"(.*)"\s*$/, '$1')))
    // Other encodings than UTF-8 result in \uFFFD, and spreadsheets convert 202312345678 to 2.02312E+11.
    if (!/^[^+\d]*\d[^+]*$/.test(studentId) || !/\p{L}/u.test(userName) || !className || line.includes('\uFFFD'))
      throw new Error(`This line must be a number, a name and a class, in UTF-8: ${line}`)
    const key = studentId.toUpperCase()
    // Numbers aren't unique if they start at 1 in each class, or if a spreadsheet has rounded long ones.
    const nameBefore = names.get(key) ?? userName
    if (nameBefore !== userName)
      throw new Error(`The number ${studentId} stands beside ${nameBefore}, too, in this line: ${line}`)
    names.set(key, userName)
    const id = ids.get(key)
    if (id)
      schoolStudents.records.update(id, { studentId: key, userName, className })
    else
      ids.set(key, schoolStudents.enrol({ schoolId, studentId, userName, className }).id)
  }
}
