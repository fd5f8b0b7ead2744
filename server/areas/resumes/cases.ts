import type { Area } from '../../api'
import type { Mark } from '../../services/community/marks'
import { caseClasses, casesOf, fillTips } from '@domain/resumes/cases'
import { Marks } from '../../services/community/marks'

/** How many examples of a class are open to everyone. */
const casesForAll = 3

declare module '../../store' {
  interface Kinds {
    caseLike: Mark
  }
}

/** Example texts and tips that stand beside the editors of a resume. */
export const cases: Area = ({ get, post, guest }, { store }) => {
  const likes = new Marks(store, 'caseLike', 'moduleId')

  guest.get('app/common/getCvFillTipsByParentId', ({ query }) => ({ cvFillTipsEntityList: fillTips(query.id, query.lang) }))

  guest.get('app/common/getCvModuleCasesClass', ({ query }) => ({ cvModuleCasesEntityList: caseClasses(query.id) }))

  /** `total` tells what a membership would open. */
  get('app/common/getCvModuleCasesByParentId', ({ user, query }) => {
    const all = casesOf(query.id, query.lang)
    const shown = all.slice(0, user.ifMember ? undefined : casesForAll)
    return {
      total: all.length,
      cvModuleCasesEntityList: shown.map(one => ({
        ...one,
        allAgree: likes.count(one.moduleId),
        agree: likes.has(user, one.moduleId) ? 1 : 0,
      })),
    }
  })

  post('app/common/giveLike', ({ user, body }) => likes.add(user, body.moduleId))
  post('app/common/cancelLike', ({ user, body }) => likes.remove(user, body.moduleId))
}
