import type { Step } from '.'
import { randomCode } from '../randomCode'

/** The end of a number was known to the whole class. */
export const change: Step = ({ schoolStudents: { records } }) =>
  records.find().forEach(student => records.note(student, { firstPwd: student.pwd ? '' : randomCode(8) }))
