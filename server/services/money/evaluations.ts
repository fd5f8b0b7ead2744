import type { OrderType } from '@domain/money/orders'
import type { Draft, EvaluatedItem, Evaluation, Order, ShownEvaluation, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatLongDate } from '@domain/dates'
import { orderStates } from '@domain/money/orderStates'
import { maskedPhone } from '@domain/people/maskedPhone'
import { Refusal, refuseIf, requireOwn } from '../../refusals'

declare module '../../store' {
  interface Kinds { evaluation: Evaluation }
}

declare module '..' {
  interface Services { evaluations: Evaluations }
}

export const provides: Provides = {
  evaluations: services => new Evaluations(services),
}

/** A part of an order that has its own evaluation, such as one of several services. */
type EvaluatedPart = Pick<Evaluation, 'about' | 'goodsName' | 'serviceItemId'>

interface EvaluationRules {
  /** What the evaluations are about, such as "course-3" for an order of that course. */
  about: (order: Order) => EvaluatedItem
  /** Why a paid order can't be evaluated yet. */
  obstacle?: (order: Order) => string | undefined
}

type EvaluationInput = Pick<Evaluation, 'userScore' | 'userEvaluation' | 'ifAnonymous'>

const blankEvaluation = { goodsName: '', orderId: 0, userId: 0, userName: '', ifAnonymous: 0, reply: '' } as const

/** Evaluations by buyers: one for each paid order, or for each part of it. */
export class Evaluations {
  readonly records: Records<Evaluation>
  private rules = new Map<number, EvaluationRules>()

  constructor(private services: Pick<Services, 'profiles' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('evaluation')
  }

  /** Allows evaluations for an order type. */
  allow(orderType: OrderType, rules: EvaluationRules) {
    this.rules.set(orderType, rules)
  }

  /** Why a paid order can't be evaluated yet; undefined if it can. */
  obstacle(order: Order) {
    return this.rules.get(order.orderType)?.obstacle?.(order)
  }

  /** The buyer's evaluation of an order. */
  ofOrder(order: Pick<Order, 'id'>) {
    return this.records.first({ orderId: order.id })
  }

  add(order: Order, user: User, evaluation: EvaluationInput, part?: EvaluatedPart) {
    requireOwn(order, user)
    const about = part?.about ?? this.rules.get(order.orderType)?.about(order)
    if (order.status !== orderStates.paid || !about)
      throw new Refusal('付款后才能评价')
    if (!part)
      refuseIf(this.obstacle(order))
    if (part ? this.records.count({ serviceItemId: part.serviceItemId }) : this.ofOrder(order))
      throw new Refusal('您已评价过这笔订单')
    return this.addEvaluation(about, user, evaluation, { goodsName: order.goodsName, ...part, orderId: order.id })
  }

  /** Adds an evaluation without an order, for example of a lesson. The caller checks that the user may write it. */
  addEvaluation(
    about: EvaluatedItem,
    user: Pick<User, 'id'>,
    { userScore, userEvaluation, ifAnonymous }: EvaluationInput,
    more: Partial<Draft<Evaluation>> = {},
  ) {
    if (!(userScore >= 1 && userScore <= 5))
      throw new Refusal('请先点亮星星')
    if (!userEvaluation)
      throw new Refusal('请写下您的评价')
    return this.records.insert({
      ...blankEvaluation,
      ...more,
      about,
      userId: user.id,
      userScore: Math.round(userScore),
      userEvaluation,
      ifAnonymous,
      gmtEvaluation: formatLongDate(this.services.store.now()),
    })
  }

  /** Adds sample evaluations by invented buyers. */
  addSamples(samples: (Pick<Draft<Evaluation>, 'about' | 'userName' | 'userScore' | 'userEvaluation' | 'gmtEvaluation'> & Partial<Draft<Evaluation>>)[]) {
    this.records.insertAll(samples.map(sample => ({ ...blankEvaluation, ...sample })))
  }

  /** Evaluations of a product, the latest first. */
  page(about: EvaluatedItem, query: Record<string, any>) {
    return this.records.page({ about }, query, { by: 'gmtEvaluation', show: this.shown })
  }

  /** An evaluation as others see it. Anonymous buyers have no name, and phone numbers are masked. */
  shown = ({ userId, orderId: _, ...evaluation }: Evaluation): ShownEvaluation => {
    const user = evaluation.ifAnonymous ? { userName: '匿名用户', headImg: '' } : this.buyer(userId, evaluation.userName)
    // Only invented evaluations contain a name. All others take it from the buyer's account.
    return { ...evaluation, ...user, user, ifSample: evaluation.userName ? 1 : 0 }
  }

  private buyer(userId: number, sampleName: string) {
    const buyer = this.services.users.get(userId)
    const profile = this.services.profiles.records.first({ userId })
    return {
      userName: profile?.name || buyer?.nickName || maskedPhone(buyer?.tel ?? '') || sampleName || 'Velto用户',
      headImg: profile?.headImg || buyer?.headImg || '',
    }
  }
}
