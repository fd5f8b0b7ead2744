import type { Resume, ResumeRecord } from '@domain/records'
import type { Provides, Services } from '..'
import { formatLongDate } from '@domain/dates'
import { checkResume, completeness, deductedPoints, partialScores } from '@domain/resumes/advice'
import { CacheById } from '../../utils/cache'

declare module '..' {
  interface Services { advice: Advice }
}

export const provides: Provides = { advice: services => new Advice(services) }

const ownerId = 'cast(data ->> \'userId\' as text)'
const ranking = 'cast(data ->> \'ranking\' as integer)'
const notDeleted = 'data ->> \'delFlag\' = 1'

/** Checks resumes by the rules of `domain/resumes/advice`, and stores their score and completeness for lists. */
export class Advice {
  /** The best score of each user. */
  private bestScores: CacheById<number>
  /** When each resume was checked last. */
  private lastChecks = new Map<number, string>()

  constructor(private services: Pick<Services, 'resumes' | 'store'>) {
    const { store, resumes } = services
    store.run(`create index if not exists "resume_best" on "resume" (${ownerId}, ${ranking}) where ${notDeleted}`)
    const best = `select ${ownerId} as id, max(${ranking}) as best from "resume" where ${notDeleted}`
    const rows = (sql: string, ...ids: string[]) => store.prepared(sql).all(...ids) as { id: string, best: number }[]
    this.bestScores = new CacheById(
      () => rows(`${best} group by ${ownerId}`).map(({ id, best }) => [Number(id), best]),
      id => rows(`${best} and ${ownerId} = ?`, String(id))[0].best || undefined,
    )
    resumes.records.watch(({ userId }) => this.bestScores.renew(userId))
  }

  /**
   * Returns the advice for a resume, and how many of 100 points the resume loses (`fraction`). Stores the resume's new
   * score.
   */
  check(resume: ResumeRecord) {
    const { resumes } = this.services
    const { resume: whole, basic } = resumes.withBasic(resume, resumes.whole(resume))
    const list = checkResume(whole, basic)
    const fraction = deductedPoints(whole, basic, list)
    this.services.resumes.records.updateQuietly(resume, { ranking: 100 - fraction, score: completeness(whole, basic) })
    this.lastChecks.set(resume.id, formatLongDate(this.services.store.now()))
    return { list, fraction, adviceNum: list.reduce((sum, row) => sum + row.checkAdviceList.length, 0) }
  }

  /** The scores of a resume's aspects, for the chart that its owner sees. */
  partialScores(resume: ResumeRecord, whole: Resume) {
    const complete = this.services.resumes.withBasic(resume, whole)
    return partialScores(complete.resume, complete.basic)
  }

  /** Returns a resume with its current score: if it has changed since the last check, it is checked again. */
  withCurrentScore = (resume: ResumeRecord) => {
    const checked = this.lastChecks.get(resume.id) ?? ''
    if (checked > resume.gmtModify)
      return resume
    this.check(resume)
    return this.services.resumes.records.get(resume.id)!
  }

  /** Returns how many other users have a resume score, and how many of these scores are lower than `score`. */
  rank(score: number, { id }: { id: number }) {
    let [allPersonNum, nowPersonNum] = [0, 0]
    for (const [userId, best] of this.bestScores.readAll().values) {
      if (best > 0 && userId !== id) {
        allPersonNum++
        nowPersonNum += Number(best < score)
      }
    }
    return { allPersonNum, nowPersonNum }
  }
}
