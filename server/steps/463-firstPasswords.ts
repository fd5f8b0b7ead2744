import type { Step } from '.'
import { readable } from '../chance'

/** The end of a number was known to the whole class. */
export const change: Step = ({ schoolStudents: { records } }) =>
  records.find().forEach(student => records.note(student, { firstPwd: student.pwd ? '' : readable(8) }))
