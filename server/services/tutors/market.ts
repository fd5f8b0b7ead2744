import type { ListedTutor, ServiceOffer, StoredTutor, TutorFigures, TutorInfo, WholeTutor } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Evaluations } from '../money/evaluations'
import type { Tutors } from './tutors'
import type { Work } from './work'
import { searchWords } from '@domain/searchWords'
import { grouped } from '@domain/tables/rows'
import { newcomersPrice, subsidisedOrders } from '@domain/tutors/fees'
import { tutorIndustries } from '@domain/tutors/services'
import { stepsFrom } from '../jobs/match'
import { jobMeant } from '../professions/professions'

declare module '../../store' {
  interface Kinds { serviceOffer: ServiceOffer }
}

declare module '..' {
  interface Services { market: Market }
}

export const provides: Provides = {
  market: ({ store, tutors, evaluations, work }) => new Market(store, tutors, evaluations, work),
}

/** What somebody looks for in a tutor. What isn't said doesn't matter. */
export interface TutorWish {
  categories?: number[]
  serviceFixedId?: number
  industries?: number[]
  ifJinXuanCheck?: boolean
  ifBuTieCheck?: boolean
  ifFirstOrderCheck?: boolean
  ifCreateCheck?: boolean
  minPrice?: number
  maxPrice?: number
  sort?: number
  keyword?: string
}

/** What somebody wants to become, in the order of their wishes. */
export interface Aim {
  jobs: string[]
  industry?: string
}

/** Further away it is another trade. */
const nearestSteps = 2

interface Entry { tutor: ListedTutor, offers: (Pick<ServiceOffer, 'categoryId' | 'serviceFixedId'> & { price: number })[], words: string }

/** The states of services that are over and were not called off. */
const done = [1, 2, 3]

/** All that a search looks through, in small letters. */
const searched = ({ experiences, ...tutor }: StoredTutor, own: ServiceOffer[]) => [
  tutor.tutorNameEn,
  tutor.job,
  tutor.company,
  tutor.position,
  tutor.industry,
  ...tutor.fileName,
  ...own.map(({ serviceName }) => serviceName),
  ...experiences.map(({ position }) => position),
].join(' ').toLowerCase()

/** Worked out anew when one of these records has changed: a cache. */
function kept<Value>(records: { edition: number }[], make: () => Value) {
  let of = ''
  let value: Value
  return () => {
    const now = records.map(({ edition }) => edition).join()
    if (now !== of) {
      value = make()
      of = now
    }
    return value
  }
}

/** What tutors sell, what has become of it, and who fits a wish. */
export class Market {
  readonly offers: Records<ServiceOffer>
  private entries: () => Entry[]
  /** What each tutor has worked as. */
  private works: () => Map<number, string[]>

  constructor(
    store: Store,
    private tutors: Tutors,
    private evaluations: Evaluations,
    private work: Work,
  ) {
    this.offers = store.records('serviceOffer')
    this.works = kept([tutors.records], () => new Map(tutors.all().map(({ id, job, position, experiences }) => [
      id,
      [job, position, ...experiences.map(({ position }) => position)].flatMap(text => jobMeant(text)?.nameThree ?? []),
    ])))
    this.entries = kept([tutors.records, this.offers, work.records, evaluations.records], () => this.list())
  }

  offersOf({ id: tutorId }: { id: number }) {
    return this.offers.find({ tutorId })
  }

  /**
   * What has become of a tutor's services. Samples are evaluations whose orders were before our time: what one buyer
   * said on one day belongs to one of them.
   */
  figuresOf({ id: tutorId }: { id: number }): TutorFigures {
    const about = `tutor-${tutorId}`
    const samples = this.evaluations.records.find({ about, orderId: 0 })
    const orderNum
      = this.work.records.different({ tutorId, serviceStatus: [-11, -1, 0, ...done] }, 'orderId')
        + new Set(samples.map(({ userName, gmtEvaluation }) => userName + gmtEvaluation)).size
    const evaluationNum = this.evaluations.records.count({ about })
    return {
      orderNum,
      serviceNum: this.work.records.count({ tutorId, serviceStatus: done }) + samples.length,
      evaluationNum,
      evaluateAvg: evaluationNum && this.evaluations.records.sum({ about }, 'userScore') / evaluationNum,
      remainNumber: Math.max(subsidisedOrders - orderNum, 0),
    }
  }

  /** The same as buyers see it: the house pays a part of the first orders, or else the tutor takes less for them. */
  private shownFigures(tutor: Pick<TutorInfo, 'id' | 'ifFirstOrderDiscount'>): TutorFigures {
    const figures = this.figuresOf(tutor)
    return tutor.ifFirstOrderDiscount ? { ...figures, remainNumber: 0 } : figures
  }

  isSubsidised(tutor: Pick<TutorInfo, 'id' | 'ifFirstOrderDiscount'>) {
    return this.shownFigures(tutor).remainNumber > 0
  }

  private list(): Entry[] {
    const offers = new Map(grouped(this.offers.find(), 'tutorId'))
    return this.tutors.records.find({ status: 1 }).flatMap((tutor) => {
      const own = offers.get(tutor.id)
      return own ? [this.entry(tutor, own)] : []
    })
  }

  private entry(stored: StoredTutor, own: ServiceOffer[]): Entry {
    const { id, tutorNameEn, photo, job, fileName, industry, ifCertification, ifFirstOrderDiscount } = stored
    const figures = this.shownFigures(stored)
    const offers = own.map(offer => ({
      categoryId: offer.categoryId,
      serviceFixedId: offer.serviceFixedId,
      price: newcomersPrice(offer, { ifFirstOrderDiscount, remainNumber: figures.remainNumber }),
    }))
    const names = (from: 0 | 1) =>
      own.filter(({ serviceFrom }) => serviceFrom === from).map(({ serviceName }) => serviceName)
    const tutor = {
      ...figures,
      ...{ id, tutorNameEn, photo, job, fileName, industry, ifCertification, ifFirstOrderDiscount },
      ownServices: names(1),
      standardServices: names(0),
      minServicePrice: Math.min(...offers.map(({ price }) => price)),
    }
    return { tutor, offers, words: searched(stored, own) }
  }

  /** All who fit, in the wanted order. Where nobody uses the words, whoever knows the work that they mean does. */
  search(wish: TutorWish): ListedTutor[] {
    const found = this.find(wish)
    return found.length || !wish.keyword ? found : this.nearest(this.find({ ...wish, keyword: '' }), [wish.keyword])
  }

  /** Of some, those who know one of these jobs from their own work, or the closest to it: the nearest first. */
  private nearest(tutors: ListedTutor[], jobs: string[]) {
    const steps = stepsFrom(jobs)
    const works = this.works()
    return tutors
      .map(tutor => ({ tutor, steps: Math.min(...works.get(tutor.id)!.map(steps)) }))
      .filter(({ steps }) => steps <= nearestSteps)
      .sort((a, b) => a.steps - b.steps)
      .map(({ tutor }) => tutor)
  }

  /** All who fit a wish: first whoever knows the work that somebody aims at, then those of its industry. */
  advising({ jobs, industry }: Aim, wish: TutorWish = {}) {
    const all = this.find(wish)
    const near = this.nearest(all, jobs)
    return [...new Set([...near, ...all.filter(tutor => industry && tutor.industry === industry), ...all])]
  }

  /** What a tutor has worked as, for whoever looks for the like of them. */
  aimLike({ id, industry }: Pick<TutorInfo, 'id' | 'industry'>): Aim {
    return { jobs: this.works().get(id) ?? [], industry }
  }

  /** Prices are those of what is looked for. */
  private find({
    categories = [],
    serviceFixedId,
    industries = [],
    keyword = '',
    minPrice = 0,
    maxPrice = Infinity,
    sort = 1,
    ...checks
  }: TutorWish): ListedTutor[] {
    const from = tutorIndustries.filter(({ industryid }) => industries.includes(industryid)).map(({ name }) => name)
    const words = searchWords(keyword)
    const found = this.entries().flatMap(({ tutor, offers, words: known }) => {
      const fits
        = (!from.length || from.includes(tutor.industry))
          && (!checks.ifJinXuanCheck || tutor.ifCertification)
          && (!checks.ifBuTieCheck || tutor.remainNumber)
          && (!checks.ifFirstOrderCheck || tutor.ifFirstOrderDiscount)
          && (!checks.ifCreateCheck || tutor.ownServices.length)
          && words.every(word => known.includes(word))
      if (!fits)
        return []
      const prices = offers
        .filter(
          offer =>
            (!categories.length || categories.includes(offer.categoryId))
            && (!serviceFixedId || offer.serviceFixedId === serviceFixedId),
        )
        .map(({ price }) => price)
        .filter(price => price >= minPrice && price <= maxPrice)
      return prices.length ? [{ ...tutor, minServicePrice: Math.min(...prices) }] : []
    })
    // Few stars of many buyers say more than one buyer's five.
    const worth = ({ evaluateAvg, evaluationNum, serviceNum }: ListedTutor) =>
      (evaluateAvg * evaluationNum + 4 * 3) / (evaluationNum + 3) + Math.log10(serviceNum + 1) / 2
    const value: Record<number, (tutor: ListedTutor) => number> = {
      1: tutor => -worth(tutor),
      2: tutor => -tutor.evaluateAvg,
      3: tutor => -tutor.serviceNum,
      4: tutor => tutor.minServicePrice,
      5: tutor => -tutor.minServicePrice,
    }
    const by = value[sort] ?? value[1]
    return found
      .map(tutor => ({ tutor, value: by(tutor) }))
      .sort((a, b) => a.value - b.value || a.tutor.id - b.tutor.id)
      .map(({ tutor }) => tutor)
  }

  /** A tutor with all that their page shows. */
  whole(id: unknown): WholeTutor | undefined {
    const tutor = this.tutors.get(id)
    if (!tutor)
      return undefined
    const missed = this.work.records.count({ tutorId: tutor.id, serviceStatus: [-2, -3] })
    const figures = this.shownFigures(tutor)
    const share = missed / (figures.serviceNum || 1)
    return {
      ...tutor,
      ...figures,
      tutorServiceProvidedEntityList: this.offersOf(tutor),
      responseRate: !figures.serviceNum || share <= 0.2 ? '高' : share <= 0.4 ? '中' : '低',
    }
  }
}
