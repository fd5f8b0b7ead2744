import type { ResumeRecord } from '@domain/records'
import type { Provides } from '..'
import type { Store } from '../../store'
import type { Resumes } from './resumes'
import { checkResume, completeness, deducted } from '@domain/resumes/advice'

declare module '..' {
  interface Services { advice: Advice }
}

export const provides: Provides = { advice: ({ store, resumes }) => new Advice(store, resumes) }

const owner = 'cast(data ->> \'userId\' as text)'
const ranking = 'cast(data ->> \'ranking\' as integer)'
const present = 'data ->> \'delFlag\' = 1'

/** Checks resumes by the rules of `domain/advice`, and notes score and completeness for the lists. */
export class Advice {
  constructor(private store: Store, private resumes: Resumes) {
    store.run(`create index if not exists "resume_best" on "resume" (${owner}, ${ranking}) where ${present}`)
  }

  check(resume: ResumeRecord) {
    const whole = this.resumes.whole(resume)
    const basic = this.resumes.basic(resume.id)
    const list = checkResume(whole, basic)
    const fraction = deducted(whole, basic)
    this.resumes.records.note(resume, { ranking: 100 - fraction, score: completeness(whole, basic) })
    return { list, fraction, adviceNum: list.reduce((sum, row) => sum + row.checkAdviceList.length, 0) }
  }

  /** How many others have a resume with a score, and how many of them none with this score or more. */
  rank(score: number, { id }: { id: number }) {
    const best = `select max(${ranking}) as best from "resume" where ${present} and ${owner} <> ? group by ${owner} having best > 0`
    const { others, behind } = this.store.prepared(`select count(*) as others, total(best < ?) as behind from (${best})`).get(score, String(id)) as { others: number, behind: number }
    return { allPersonNum: others, nowPersonNum: behind }
  }
}
