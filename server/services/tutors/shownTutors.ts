/*
 * Puts together what a tutor's page shows, reading it from the other services on each call and
 * storing nothing itself. The profile and the figures for older pages share one private counter,
 * which loads the tutor's offers and sample evaluations once and hands back a function to call for
 * one kind of service at a time. Evaluations are fetched a page at a time and get the page's field
 * names last.
 */
import type { CallInput } from '@domain/calls'
import type { OlderFigures, ServiceOffer, ShownEvaluation, TutorDetails, TutorEvaluation } from '@domain/records'
import type { ItemState } from '@domain/tutors/itemStates'
import type { Provides, Services } from '..'
import { thumbnailOf } from '@domain/thumbnail'
import { isQuestion } from '@domain/tutors/items'
import { itemStates } from '@domain/tutors/itemStates'
import { serviceTypes, standardIds } from '@domain/tutors/serviceIds'
import { textParts } from '@domain/tutors/texts'
import { deliveredStates, offerSummary } from './tutorMarket'

declare module '..' {
  interface Services { shownTutors: ShownTutors }
}

export const provides: Provides = {
  shownTutors: services => new ShownTutors(services),
}

/** Default descriptions of services, by their name. */
const defaultDescriptions = new Map(textParts('services').map(({ name, text }) => [name, text]))

/** An evaluation with the field names of tutors' pages. */
export function evaluationOfTutor({ goodsName, reply, ...evaluation }: ShownEvaluation): TutorEvaluation {
  return { ...evaluation, serviceName: goodsName, tutorReply: reply }
}

/**
 * Drops the fraction before limiting: between 1 and 100, 2.9 becomes 2, and 0.5 becomes 0 and then
 * 1.
 */
const clamp = (value: number, min: number, max: number) => Math.min(Math.max(Math.trunc(value), min), max)

/** The standard services that older pages count. */
const countedKinds = {
  eidtChCvNum: standardIds.chineseResume,
  eidtEnCvNum: standardIds.englishResume,
  careerPlanNum: standardIds.careerPlanning,
  interviewNum: standardIds.interview,
}

/** Tutors as their own pages show them. */
export class ShownTutors {
  constructor(private services: Pick<Services, 'evaluations' | 'ratings' | 'tutorMarket' | 'tutorWork' | 'tutors'>) {}

  /** An active tutor with everything that their page shows. */
  profile(id: unknown): TutorDetails | undefined {
    const tutor = this.services.tutors.get(id)
    if (!tutor)
      return undefined
    const offers = this.services.tutorMarket.offersOf(tutor)
    const question = offers.find(isQuestion)
    // For a tutor with a first-order discount `remainNumber` is 0 here, which also makes
    // `ifDiscount` below false.
    const figures = this.services.tutorMarket.shownFigures(tutor)
    const delivered = this.delivered(tutor)
    const countState = (serviceStatus: ItemState) =>
      this.services.tutorWork.records.count({ tutorId: tutor.id, serviceStatus })
    // Later keys win. `offerSummary` also returns a `tutorServiceProvidedEntityList`, with three
    // fields per offer, so the full list must come after it. `ifDiscount` is false without offers
    // too, because `every` is true for an empty list.
    return {
      ...tutor,
      ...figures,
      ...offerSummary(offers),
      ifDiscount: figures.remainNumber > 0 && !offers.every(isQuestion),
      tutorServiceProvidedEntityList: offers.map(offer =>
        ({ ...offer, serviceDescribeDefault: defaultDescriptions.get(offer.serviceName) ?? '' })),
      ifProvidedConsult: !!question,
      tutorConsultService: question
        ? { serviceId: question.id, consultNum: question.consultNum, tutorServicePrice: question.tutorServicePrice }
        : null,
      grade: this.services.ratings.gradeOf(tutor),
      serviceType0Num: delivered({ serviceType: serviceTypes.revision }),
      serviceType1Num: delivered({ serviceType: serviceTypes.meeting }),
      serviceType2Num: delivered({ serviceType: serviceTypes.question }),
      reassignmentNum: countState(itemStates.unanswered),
      refuseNum: countState(itemStates.refused),
      shareCoverImg: thumbnailOf(`tutor/${tutor.id}`),
    }
  }

  /** Some of a tutor's evaluations, the latest first. */
  evaluationsOf({ tutorId, startRow: skip = 0, pageSize: limit = 5 }: CallInput<'tutor/tutorevaluation/v2/list'>) {
    const about = `tutor-${tutorId}` as const
    const { records } = this.services.evaluations
    // The defaults only replace missing values, so the limits handle the rest: a `pageSize` of 500
    // gives 100 rows, and 0 gives one.
    const rows = { by: 'gmtEvaluation', latestFirst: true, skip: clamp(skip, 0, 1e9), limit: clamp(limit, 1, 100) } as const
    // `evaluationNum` counts all evaluations of the tutor, not just those on this page.
    return {
      evaluationNum: records.count({ about }),
      page: records.find({ about }, rows).map(this.services.evaluations.shown).map(evaluationOfTutor),
    }
  }

  /** Additional figures for older pages. */
  olderFigures(tutor: { id: number, evaluateAvg: number }): OlderFigures {
    const delivered = this.delivered(tutor)
    const counted = Object.entries(countedKinds).map(([name, serviceFixedId]) => [name, delivered({ serviceFixedId })])
    return {
      avgScore: tutor.evaluateAvg,
      ...Object.fromEntries(counted) as Record<keyof typeof countedKinds, number>,
    }
  }

  /** Returns a function that counts delivered services of a kind. Sample evaluations count as deliveries. */
  private delivered({ id: tutorId }: { id: number }) {
    // Sample evaluations know their service only by name, so this map leads from the name to the
    // offer and its kind. Samples of a service that the tutor no longer offers are dropped here,
    // although `figuresOf` still includes them in `serviceNum`. The counts per kind can therefore
    // add up to less than that total.
    const offers = new Map(this.services.tutorMarket.offersOf({ id: tutorId }).map(offer => [offer.serviceName, offer]))
    const samples = this.services.evaluations.records
      .find({ about: `tutor-${tutorId}`, orderId: 0 })
      .flatMap(({ goodsName }) => offers.get(goodsName) ?? [])
    // `kind` must have exactly one field: the query would use several, but samples are compared by
    // the first one only.
    return (kind: Partial<Pick<ServiceOffer, 'serviceType' | 'serviceFixedId'>>) => {
      const [[field, value]] = Object.entries(kind)
      return this.services.tutorWork.records.count({ tutorId, serviceStatus: deliveredStates, ...kind })
        + samples.filter(offer => offer[field as keyof ServiceOffer] === value).length
    }
  }
}
