import type { User } from '@domain/records'
import type { Area } from '../../api'

/** The check of a resume by rules, whole or in parts. */
export const checks: Area = ({ get }, { advice, resumes }) => {
  /** Anew each time it is asked for. Only members see all of it. */
  function check(id: unknown, user: User) {
    const { list, ...counts } = advice.check(resumes.owned(id, user))
    return { ...counts, list: user.ifMember ? list : list.slice(0, 4) }
  }

  get('app/resume/cvaicheckadvicemodule/queryCheckAdviceByModule/:id', ({ user, params }) => {
    const checked = check(params.id, user)
    return { ...checked, cvScorePersonNum: advice.rank(100 - checked.fraction, user) }
  })
  get('app/resume/cvaicheckadvice/getCheckAdviceByResumeId/:id', ({ user, params }) => ({ list: check(params.id, user).list.flatMap(row => row.checkAdviceList) }))
  get('app/resume/cvaicheckadvice/aiCheck/:id/:kind', ({ user, params }) => void check(params.id, user))
  get('app/resume/cvscorepersonnum/getCvScoreRank/:score', ({ user, params }) => ({ cvScorePersonNum: advice.rank(Number(params.score) || 0, user) }))
}
