import type { IncludedService, Participation } from '@domain/projects/workspace'
import type { ServiceItem, ServiceOffer, Stored, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { OrderRequest } from '../tutors/tutorSales'
import type { Place } from './workspaces'
import { orderStates } from '@domain/money/orderStates'
import { canConfirm, isResume } from '@domain/tutors/items'
import { unfinished } from '@domain/tutors/itemStates'
import { standardOffers } from '@domain/tutors/services'
import { Refusal, refuseIf } from '../../refusals'
import { feeReturned } from './workspaceBenefits'

/** A tutor's service that was ordered as part of a project. */
interface IncludedOrder extends Stored { participationId: number, name: string, tutorOrderId: number }

declare module '../../store' {
  interface Kinds { includedOrder: IncludedOrder }
}

declare module '..' {
  interface Services { workspaceServices: WorkspaceServices }
}

export const provides: Provides = {
  workspaceServices: services => new WorkspaceServices(services),
}

type Dependencies = Pick<
  Services,
  | 'orders' | 'orderRefunds' | 'revisions' | 'store' | 'tutorMarket' | 'tutorSales' | 'tutorWork'
  | 'tutors'
>

/** Tutors' services that a project or a camp includes. */
export class WorkspaceServices {
  private ordered: Records<IncludedOrder>

  constructor(private services: Dependencies) {
    const { store } = services
    this.ordered = store.records('includedOrder')
  }

  /** The included services, and how often each can still be ordered. */
  of(place: Place): IncludedService[] {
    return [...this.includedNumbers(place)].map(([name, num]): IncludedService => {
      // Users still see what they have paid for if no tutor offers it any more.
      const offer = this.offerOf(name) ?? { id: 0, serviceName: name, serviceType: 1 as const }
      const used = this.ordered
        .find({ participationId: place.participation.id, name })
        .filter(({ tutorOrderId: id }) => this.services.tutorSales.billOf({ id })?.status === orderStates.paid)
        .length
      return { ...offer, ifChoose: true, left: Math.max(num - used, 0), used }
    })
  }

  private includedNumbers({ programme, entry }: Place) {
    const included = new Map<string, number>()
    const add = (name: string, num: number) => included.set(name, (included.get(name) ?? 0) + num)
    programme.benefits.filter(({ kind }) => kind === '导师服务').forEach(({ name, num }) => add(name, num))
    // "面试辅导再加3次" belongs to "面试辅导1次".
    entry.contents.forEach((content) => {
      const num = /(?<!\d)(\d+)次$/.exec(content)
      if (num)
        add(content.slice(0, num.index).replace(/再加$/, ''), Number(num[1]))
    })
    return included
  }

  /** The standard service with this name, or else the offer of a tutor. */
  private offerOf(name: string): ServiceOffer | undefined {
    return standardOffers.find(({ serviceName }) => serviceName === name)
      ?? this.services.tutorMarket.offers
        .find({ serviceName: name })
        .find(({ tutorId }) => this.services.tutors.get(tutorId))
  }

  /** What tutors do for the included services that were ordered, filtered by their names. */
  orderedItems(
    { participation: { id: participationId } }: Pick<Place, 'participation'>,
    matches: (name: string) => boolean,
  ) {
    const ordered = this.ordered.find({ participationId }).filter(({ name }) => matches(name))
    const orderId = ordered.map(({ tutorOrderId }) => tutorOrderId)
    return this.services.tutorWork.records.find({ orderId }, { latestFirst: true })
  }

  /**
   * Orders an included service for free. If the buyer has chosen no tutor, the order goes to the tutor who offers the
   * service.
   */
  order(place: Place, buyer: User, order: OrderRequest) {
    const [wanted] = order.services
    const fitting = this.of(place).filter(({ id }) => id && id === wanted?.serviceId)
    const service = fitting.find(({ tutorId }) => tutorId === order.tutorId) ?? (order.tutorId ? undefined : fitting[0])
    if (!service || order.services.length !== 1)
      throw new Refusal('项目不包含这项服务')
    this.checkLeft(place, service.serviceName)
    const services = [{ ...wanted, ifExpedited: 0 as const }]
    const { id: tutorOrderId } = this.services.tutorSales.save(
      buyer,
      { ...order, tutorId: service.tutorId!, services },
      { ifIncluded: 1 },
    )
    this.ordered.put({ tutorOrderId }, { participationId: place.participation.id, name: service.serviceName })
    return tutorOrderId
  }

  /** The included service that an order is for, if any. */
  partOf(tutorOrderId: number) {
    return this.ordered.first({ tutorOrderId })
  }

  /** Throws if the service was already ordered as often as it is included. */
  checkLeft(place: Place, name: string) {
    refuseIf(this.of(place).some(({ serviceName, left }) => serviceName === name && left) ? undefined : '项目包含的次数已用完')
  }

  /** Whether the tutor has begun the service: has written something, or talked with the buyer. */
  private hasBegun(item: ServiceItem) {
    const hasResult = canConfirm({ ...item, serviceTimeConfirm: item.ifTimeConfirmed }, this.services.store.now())
    return hasResult || (isResume(item) && !this.services.revisions.isUntouched(item))
  }

  /** Cancels services that no tutor has begun. The others are finished and paid for. */
  takeBack({ id: participationId }: Participation) {
    for (const { tutorOrderId: id } of this.ordered.find({ participationId })) {
      const paid = this.services.tutorSales.billOf({ id })
      const open = this.services.tutorWork.records.find({ orderId: id, serviceStatus: unfinished })
      if (paid?.status === orderStates.unpaid)
        this.services.orders.remove(paid)
      if (!paid || paid.status === orderStates.unpaid)
        this.services.tutorSales.records.remove({ id })
      else if (paid.status === orderStates.paid && open.some(item => !this.hasBegun(item)))
        this.services.orderRefunds.refund(paid, feeReturned)
    }
  }
}
