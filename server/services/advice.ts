import type { ResumeRecord } from '@domain/records'
import type { Store } from '../store'
import type { Resumes } from './resumes'
import { checkResume, completeness, deducted } from '@domain/advice'
import { findBeginning } from '@domain/mall'

const ranking = 'cast(data ->> \'ranking\' as integer)'

/** Checks resumes by the rules of `domain/advice`, and notes score and completeness for the lists. */
export class Advice {
  constructor(private store: Store, private resumes: Resumes) {
    store.run(`create index if not exists "resume_score" on "resume" (${ranking})`)
  }

  check(resume: ResumeRecord) {
    const whole = this.resumes.whole(resume)
    const basic = this.resumes.basic(resume.id)
    const sample = findBeginning(resume.tmplId)?.sample
    const list = checkResume(whole, basic, sample)
    const fraction = deducted(list)
    this.resumes.note(resume, { ranking: 100 - fraction, score: completeness(whole, basic, sample) })
    return { list, fraction, adviceNum: list.reduce((sum, row) => sum + row.checkAdviceList.length, 0) }
  }

  /** How many resumes there are beside this one, and how many of them have a lower score. */
  rank(score: number) {
    const count = (where: string, ...values: number[]) => (this.store.prepared(`select count(*) as n from "resume" ${where}`).get(...values) as { n: number }).n
    return { allPersonNum: count('') - 1, nowPersonNum: count(`where ${ranking} < ?`, score) }
  }
}
