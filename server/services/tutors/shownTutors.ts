import type { Taken } from '@domain/calls'
import type { OlderFigures, ServiceOffer, ShownEvaluation, TutorEvaluation, WholeTutor } from '@domain/records'
import type { ItemState } from '@domain/tutors/itemStates'
import type { Provides, Services } from '..'
import { thumbnailOf } from '@domain/thumbnail'
import { itemStates } from '@domain/tutors/itemStates'
import { entriesOf } from '@domain/tutors/texts'
import { deliveredStates, rangeOf } from './market'

declare module '..' {
  interface Services { shownTutors: ShownTutors }
}

export const provides: Provides = {
  shownTutors: services => new ShownTutors(services),
}

/** What the house says of a service, by its name. */
const describedByHouse = new Map(entriesOf('services').map(({ name, text }) => [name, text]))

/** What a buyer says, with the names that it has on a tutor's page. */
export function evaluationOfTutor({ goodsName, reply, ...said }: ShownEvaluation): TutorEvaluation {
  return { ...said, serviceName: goodsName, tutorReply: reply }
}

const within = (value: number, least: number, most: number) => Math.min(Math.max(Math.trunc(value), least), most)

/** The standard services that older pages count one by one, by their `serviceFixedId`. */
const countedKinds = { eidtChCvNum: 1, eidtEnCvNum: 2, careerPlanNum: 3, interviewNum: 4 }

/** Tutors as their own pages show them. */
export class ShownTutors {
  constructor(private services: Pick<Services, 'evaluations' | 'ratings' | 'tutorMarket' | 'tutorWork' | 'tutors'>) {}

  /** Whoever teaches, with all that their page shows. */
  whole(id: unknown): WholeTutor | undefined {
    const tutor = this.services.tutors.get(id)
    if (!tutor)
      return undefined
    const offers = this.services.tutorMarket.offersOf(tutor)
    const question = offers.find(({ serviceType }) => serviceType === 2)
    const figures = this.services.tutorMarket.shownFigures(tutor)
    const delivered = this.delivered(tutor)
    const lost = (serviceStatus: ItemState) =>
      this.services.tutorWork.records.count({ tutorId: tutor.id, serviceStatus })
    return {
      ...tutor,
      ...figures,
      ...rangeOf(offers),
      ifDiscount: figures.remainNumber > 0 && offers.some(({ serviceType }) => serviceType !== 2),
      tutorServiceProvidedEntityList: offers.map(offer =>
        ({ ...offer, serviceDescribeDefault: describedByHouse.get(offer.serviceName) ?? '' })),
      ifProvidedConsult: !!question,
      tutorConsultService: question
        ? { serviceId: question.id, consultNum: question.consultNum, tutorServicePrice: question.tutorServicePrice }
        : null,
      grade: this.services.ratings.gradeOf(tutor),
      serviceType0Num: delivered({ serviceType: 0 }),
      serviceType1Num: delivered({ serviceType: 1 }),
      serviceType2Num: delivered({ serviceType: 2 }),
      reassignmentNum: lost(itemStates.unanswered),
      refuseNum: lost(itemStates.refused),
      shareCoverImg: thumbnailOf(`tutor/${tutor.id}`),
    }
  }

  /** So much of what buyers say, from a row on: the latest first. */
  said({ tutorId, startRow: skip = 0, pageSize: limit = 5 }: Taken<'tutor/tutorevaluation/v2/list'>) {
    const about = `tutor-${tutorId}` as const
    const { records } = this.services.evaluations
    const rows = { by: 'gmtEvaluation', latestFirst: true, skip: within(skip, 0, 1e9), limit: within(limit, 1, 100) } as const
    return {
      evaluationNum: records.count({ about }),
      page: records.find({ about }, rows).map(one => evaluationOfTutor(this.services.evaluations.shown(one))),
    }
  }

  /** What older pages show beside it, in lists as well. */
  older(tutor: { id: number, evaluateAvg: number }): OlderFigures {
    const delivered = this.delivered(tutor)
    const counted = Object.entries(countedKinds).map(([name, serviceFixedId]) => [name, delivered({ serviceFixedId })])
    return {
      avgScore: tutor.evaluateAvg,
      ...Object.fromEntries(counted) as Record<keyof typeof countedKinds, number>,
    }
  }

  /** Counts the services that were delivered, samples of the time before us among them. */
  private delivered({ id: tutorId }: { id: number }) {
    const offers = new Map(this.services.tutorMarket.offersOf({ id: tutorId }).map(offer => [offer.serviceName, offer]))
    const samples = this.services.evaluations.records
      .find({ about: `tutor-${tutorId}`, orderId: 0 })
      .flatMap(({ goodsName }) => offers.get(goodsName) ?? [])
    return (kind: Partial<Pick<ServiceOffer, 'serviceType' | 'serviceFixedId'>>) => {
      const [[field, value]] = Object.entries(kind)
      return this.services.tutorWork.records.count({ tutorId, serviceStatus: deliveredStates, ...kind })
        + samples.filter(offer => offer[field as keyof ServiceOffer] === value).length
    }
  }
}
