import type { Services } from '../services'

/** Experiences left in Chinese cost an English resume more: stored scores follow. */
export function change({ advice, resumes }: Services) {
  resumes.records.find({ delFlag: 1, lang: 1 }).forEach(resume => advice.check(resume))
}
