import type { Services } from '../services'

/** The scoring of resumes has changed. Recalculates the stored scores, which lists and rankings use. */
export function change({ advice, resumes }: Services) {
  resumes.records.find({ delFlag: 1 }).forEach(resume => advice.check(resume))
}
