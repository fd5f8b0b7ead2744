import type { Draft, KolApply } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { firstFault } from '@domain/forms'
import { hasModel } from '@domain/promotion/commissions'
import { blankPlatforms, chosenPlatforms, platformFields, promoterFields } from '@domain/promotion/promoters'
import { check, malformed, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds { kolApply: KolApply }
}

declare module '..' {
  interface Services { promoters: Promoters }
}

export const provides: Provides = { promoters: ({ store }) => new Promoters(store) }

const blank: Omit<Draft<KolApply>, 'userId'> = {
  name: '',
  phone: '',
  wechat: '',
  title: '',
  ...blankPlatforms,
  applyState: 0,
  refuseReasonEntity: null,
  chareModel: 0,
}

/** Those who recommend the app for a commission: one application for each user. */
export class Promoters {
  readonly records: Records<KolApply>

  constructor(store: Store) {
    this.records = store.records('kolApply')
  }

  application({ id: userId }: { id: number }) {
    return this.records.first({ userId })
  }

  /** How a promoter is paid; 0 for everybody else, and for those who still have to choose. */
  model(user: { id: number }) {
    const { applyState, chareModel } = this.application(user) ?? blank
    return applyState === 3 && hasModel(chareModel) ? Number(chareModel) : 0
  }

  /** The centre is for promoters alone. */
  checkIn(user: { id: number }) {
    if (this.application(user)?.applyState !== 3)
      throw new Refusal('您现在不是推广大使，请先申请', 403)
  }

  /** An approved application says how its owner was taken on, and stays as it is. */
  private checkOpen(user: { id: number }) {
    if (this.application(user)?.applyState === 3)
      throw new Refusal('您已经是推广大使，无需再次申请')
  }

  tell(user: { id: number }, person: Pick<KolApply, 'name' | 'phone' | 'wechat' | 'title'>) {
    this.checkOpen(user)
    check(firstFault(promoterFields, person))
    this.records.put({ userId: user.id }, person, blank)
  }

  handIn(user: { id: number }, accounts: typeof blankPlatforms) {
    this.checkOpen(user)
    const told = this.application(user)
    check(firstFault(promoterFields, told ?? {}))
    check(firstFault(platformFields, { ...accounts, platforms: chosenPlatforms(accounts) }))
    this.records.update(told!.id, { ...accounts, applyState: 1, refuseReasonEntity: null })
  }

  /** For good: what was earned is reckoned by it. */
  chooseModel(user: { id: number }, chareModel: number) {
    this.checkIn(user)
    if (!hasModel(chareModel))
      malformed()
    const before = this.model(user)
    if (before && before !== chareModel)
      throw new Refusal('分佣模式选定后不能修改')
    this.records.update(this.application(user)!.id, { chareModel })
  }

  decide(id: number, isApproved: boolean, reason: string) {
    const refuseReasonEntity = !isApproved && reason ? { reason } : null
    return this.records.update(id, { applyState: isApproved ? 3 : 2, refuseReasonEntity })
  }

  /** They may apply again. What they have earned stays theirs. */
  end({ id }: KolApply) {
    this.records.update(id, { applyState: 0 })
  }
}
