/*
 * Serves tips and example texts for resume editors, and keeps the likes of the examples. The texts
 * come from fixed functions in the domain code, while likes are records in the store, counted anew
 * for each listing.
 */
import type { Lang, Stored } from '@domain/records'
import type { Area } from '../api'
import { caseClasses, casesOf, fillTips } from '@domain/cases'

/** How many examples of a class are open to everyone. */
const casesForAll = 3

/**
 * One record stands for one like of one user.
 */
interface CaseLike extends Stored { userId: number, moduleId: number }

/** Example texts and tips that stand beside the editors of a resume. */
export const cases: Area = ({ get, post, guest }, { store }) => {
  const likes = store.records<CaseLike>('caseLike')
  // Only "1" selects language 1. A missing or unreadable value becomes `NaN` and so falls back to
  // 0.
  const langOf = ({ lang }: Record<string, string>): Lang => Number(lang) === 1 ? 1 : 0

  guest.get('app/common/getCvFillTipsByParentId', ({ query }) => ({ cvFillTipsEntityList: fillTips(Number(query.id), langOf(query)) }))

  guest.get('app/common/getCvModuleCasesClass', ({ query }) => ({ cvModuleCasesEntityList: caseClasses(Number(query.id)) }))

  /** `total` tells what a membership would open. */
  get('app/common/getCvModuleCasesByParentId', ({ user, query }) => {
    const all = casesOf(Number(query.id), langOf(query))
    // An end of undefined makes `slice` return everything. Of ten examples, others than members
    // get three, with a `total` of 10.
    const shown = all.slice(0, user.ifMember ? undefined : casesForAll)
    return {
      total: all.length,
      cvModuleCasesEntityList: shown.map(one => ({
        ...one,
        allAgree: likes.count({ moduleId: one.moduleId }),
        agree: likes.count({ moduleId: one.moduleId, userId: user.id }) ? 1 : 0,
      })),
    }
  })

  post('app/common/giveLike', ({ user, body }) => {
    const like = { userId: user.id, moduleId: Number(body.moduleId) || 0 }
    // Liking twice leaves a single record, so `allAgree` counts users.
    if (!likes.count(like))
      likes.insert(like)
  })

  post('app/common/cancelLike', ({ user, body }) => {
    likes.remove({ userId: user.id, moduleId: Number(body.moduleId) || 0 })
  })
}
