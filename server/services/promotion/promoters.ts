import type { Draft, KolApply } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import { firstError } from '@domain/forms'
import { hasModel } from '@domain/promotion/commissions'
import { blankPlatforms, chosenPlatforms, platformFields, promoterFields, promoterStates } from '@domain/promotion/promoters'
import { malformed, Refusal, refuseIf } from '../../refusals'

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
  applyState: promoterStates.draft,
  refuseReasonEntity: null,
  chareModel: 0,
}

/** Users who recommend the app for a commission. Each has one application. */
export class Promoters {
  readonly records: Records<KolApply>

  constructor(store: Store) {
    this.records = store.records('kolApply')
  }

  application({ id: userId }: { id: number }) {
    return this.records.first({ userId })
  }

  /** The commission model of a promoter; 0 for other users, and before the choice. */
  model(user: { id: number }) {
    const { applyState, chareModel } = this.application(user) ?? blank
    return applyState === promoterStates.approved && hasModel(chareModel) ? Number(chareModel) : 0
  }

  /** Throws if the user isn't a promoter. */
  checkPromoter(user: { id: number }) {
    if (this.application(user)?.applyState !== promoterStates.approved)
      throw new Refusal('您现在不是推广大使，请先申请', 403)
  }

  /** Throws if the application was approved, as it can't be changed then. */
  private checkEditable(user: { id: number }) {
    if (this.application(user)?.applyState === promoterStates.approved)
      throw new Refusal('您已经是推广大使，无需再次申请')
  }

  /** The first step of an application: saves the personal details. */
  saveDetails(user: { id: number }, person: Pick<KolApply, 'name' | 'phone' | 'wechat' | 'title'>) {
    this.checkEditable(user)
    refuseIf(firstError(promoterFields, person))
    this.records.put({ userId: user.id }, person, blank)
  }

  /** The second step: adds the accounts on other platforms, and submits the application. */
  submit(user: { id: number }, accounts: typeof blankPlatforms) {
    this.checkEditable(user)
    const application = this.application(user)
    refuseIf(firstError(promoterFields, application ?? {}))
    refuseIf(firstError(platformFields, { ...accounts, platforms: chosenPlatforms(accounts) }))
    const applyState = promoterStates.submitted
    this.records.update(application!.id, { ...accounts, applyState, refuseReasonEntity: null })
  }

  /** Sets the commission model of a promoter. The choice is final, as earlier commissions were calculated by it. */
  chooseModel(user: { id: number }, chareModel: number) {
    this.checkPromoter(user)
    if (!hasModel(chareModel))
      malformed()
    const before = this.model(user)
    if (before && before !== chareModel)
      throw new Refusal('分佣模式选定后不能修改')
    this.records.update(this.application(user)!.id, { chareModel })
  }

  decide(id: number, isApproved: boolean, reason: string) {
    const refuseReasonEntity = !isApproved && reason ? { reason } : null
    const applyState = isApproved ? promoterStates.approved : promoterStates.refused
    return this.records.update(id, { applyState, refuseReasonEntity })
  }

  /** Ends a promoter's role. The user keeps all earnings, and can apply again. */
  end({ id }: KolApply) {
    this.records.update(id, { applyState: promoterStates.draft })
  }
}
