import type { Services } from '../services'

/** Scores are stored for lists and ranks: what a missing part costs has changed. */
export function change({ advice, resumes }: Services) {
  resumes.records.find({ delFlag: 1 }).forEach(resume => advice.check(resume))
}
