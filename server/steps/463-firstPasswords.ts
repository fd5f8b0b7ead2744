import type { Step } from '.'
import { randomCode } from '../utils/randomCode'

/**
 * The first password of students was the end of their student number, which their classmates know. Now each student has
 * a random one until they choose their own.
 */
export const change: Step = ({ schoolStudents: { records } }) =>
  records.find().forEach(student => records.updateQuietly(student, { firstPwd: student.pwd ? '' : randomCode(8) }))
