import type { OrderType } from '@domain/money/orders'
import type { Draft, Evaluated, Evaluation, Order, ShownEvaluation, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatLongDate } from '@domain/dates'
import { maskedPhone } from '@domain/people/maskedPhone'
import { own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds { evaluation: Evaluation }
}

declare module '..' {
  interface Services { evaluations: Evaluations }
}

export const provides: Provides = {
  evaluations: services => new Evaluations(services),
}

/** What an evaluation is about where an order holds several things, each with its own. */
type Part = Pick<Evaluation, 'about' | 'goodsName' | 'serviceItemId'>

type Said = Pick<Evaluation, 'userScore' | 'userEvaluation' | 'ifAnonymous'>

const fresh = { goodsName: '', orderId: 0, userId: 0, userName: '', ifAnonymous: 0, reply: '' } as const

/** What buyers say: of anything, once for each paid order. */
export class Evaluations {
  readonly records: Records<Evaluation>
  private subjects = new Map<number, (order: Order) => Evaluated>()

  constructor(private services: Pick<Services, 'profiles' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('evaluation')
  }

  /**
   * Whoever sells something says what its orders are about: `evaluations.subject(orderTypes.course, ({ goodsId }) =>
   * `course-${goodsId}`)`.
   */
  subject(orderType: OrderType, about: (order: Order) => Evaluated) {
    this.subjects.set(orderType, about)
  }

  /** What the buyer has said about an order. */
  about(order: Pick<Order, 'id'>) {
    return this.records.first({ orderId: order.id })
  }

  add(order: Order, user: User, said: Said, part?: Part) {
    own(order, user)
    const about = part?.about ?? this.subjects.get(order.orderType)?.(order)
    if (order.status !== 1 || !about)
      throw new Refusal('付款后才能评价')
    if (part ? this.records.count({ serviceItemId: part.serviceItemId }) : this.about(order))
      throw new Refusal('您已评价过这笔订单')
    return this.say(about, user, said, { goodsName: order.goodsName, ...part, orderId: order.id })
  }

  /**
   * The same of something that nobody buys alone, such as a lesson. Whoever asks for it has looked that the user was
   * there.
   */
  say(about: Evaluated, user: Pick<User, 'id'>, { userScore, userEvaluation, ifAnonymous }: Said, more: Partial<Draft<Evaluation>> = {}) {
    if (!(userScore >= 1 && userScore <= 5))
      throw new Refusal('请先点亮星星')
    if (!userEvaluation)
      throw new Refusal('请写下您的评价')
    return this.records.insert({
      ...fresh,
      ...more,
      about,
      userId: user.id,
      userScore: Math.round(userScore),
      userEvaluation,
      ifAnonymous,
      gmtEvaluation: formatLongDate(this.services.store.now()),
    })
  }

  /** Samples of the house's own, by buyers who don't exist. */
  addSamples(samples: (Pick<Draft<Evaluation>, 'about' | 'userName' | 'userScore' | 'userEvaluation' | 'gmtEvaluation'> & Partial<Draft<Evaluation>>)[]) {
    this.records.insertAll(samples.map(sample => ({ ...fresh, ...sample })))
  }

  /** The latest first. */
  page(about: Evaluated, asked: Record<string, any>) {
    return this.records.page({ about }, asked, { by: 'gmtEvaluation', show: this.shown })
  }

  /** Nobody's number is told, and whoever wants to stay unknown does. */
  shown = ({ userId, orderId: _, ...said }: Evaluation): ShownEvaluation => {
    const user = said.ifAnonymous ? { userName: '匿名用户', headImg: '' } : this.buyer(userId, said.userName)
    // Members of the samples have accounts. Only what the house wrote for them brings its name along.
    return { ...said, ...user, user, ifSample: said.userName ? 1 : 0 }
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
