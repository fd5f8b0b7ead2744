import type { Step } from '.'
import { randomCode } from '../utils/randomCode'

/** The end of a number was known to the whole class. */
export const change: Step = ({ schoolStudents: { records } }) =>
  records.find().forEach(student => records.updateQuietly(student, { firstPwd: student.pwd ? '' : randomCode(8) }))
