import type { ListedTutor, ServiceOffer, StoredTutor, TutorFigures, TutorInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { searchWords } from '@domain/searchWords'
import { basePrice, newcomersPrice, subsidisedOrders } from '@domain/tutors/fees'
import { itemStates, unfinished } from '@domain/tutors/itemStates'
import { serviceCategories, tutorIndustries } from '@domain/tutors/services'
import { CacheById } from '../../cache'
import { plain, subjectOf } from '../answers'
import { stepsFrom } from '../jobs/match'
import { isVague, jobMeant } from '../professions/professions'

declare module '../../store' {
  interface Kinds { serviceOffer: ServiceOffer }
}

declare module '..' {
  interface Services { tutorMarket: TutorMarket }
}

export const provides: Provides = {
  tutorMarket: services => new TutorMarket(services),
}

/** What somebody looks for in a tutor. What isn't said doesn't matter. */
export interface TutorWish {
  /** Keys of `serviceCategories`, or of `serviceKinds`: any of them will do. */
  categories?: number[]
  serviceFixedIds?: number[]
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

/** An offer with its lowest price, and what that is for somebody new. */
interface Priced extends Pick<ServiceOffer, 'categoryId' | 'serviceFixedId' | 'serviceType'> { base: number, price: number }
interface Entry { tutor: Omit<ListedTutor, 'minServicePrice' | 'ifDiscount'>, offers: Priced[], words: string }

/** The states of services that are over and were not called off. */
export const deliveredStates = [itemStates.done, itemStates.confirmed, itemStates.evaluated]

/** Nobody types a blank in 银行面试, and means both. */
const apart = (text: string) => plain(text).replace(/简历修改|简历|面试|辅导/g, ' $& ')

/** All that a search looks through. */
function searched({ experiences, ...tutor }: StoredTutor, own: ServiceOffer[]) {
  const text = [
    tutor.tutorNameEn,
    tutor.job,
    tutor.company,
    tutor.position,
    tutor.industry,
    ...tutor.fileName,
    ...own.flatMap(({ serviceName, categoryId }) => [serviceName, serviceCategories[categoryId]]),
    ...experiences.map(({ position }) => position),
  ].join(' ').toLowerCase()
  return `${text} ${plain(text)}`
}

/** What is sold, as lists name it. */
export function rangeOf(own: ServiceOffer[]) {
  const offers = own.map(({ serviceFrom, serviceType, serviceName }) => ({ serviceFrom, serviceType, serviceName }))
  return {
    tutorServiceProvidedEntityList: offers,
    tutorServiceProvidedList: offers.filter(({ serviceFrom }) => !serviceFrom),
    ifProvidedCustom: offers.some(({ serviceFrom }) => serviceFrom),
  }
}

/** Few stars of many buyers say more than one buyer's five. */
const worth = ({ evaluateAvg, evaluationNum, serviceNum }: TutorFigures) =>
  (evaluateAvg * evaluationNum + 4 * 3) / (evaluationNum + 3) + Math.log10(serviceNum + 1) / 2

/** What tutors sell, what has become of it, and who fits a wish. */
export class TutorMarket {
  readonly offers: Records<ServiceOffer>
  private entries: CacheById<Entry>
  private ranked: Entry[] = []
  /** What each tutor has worked as. */
  private works: CacheById<string[]>

  constructor(private services: Pick<Services, 'evaluations' | 'store' | 'tutorWork' | 'tutors'>) {
    const { store, tutors, evaluations, tutorWork: work } = services
    this.offers = store.records('serviceOffer')
    const eachTutor = <Value>(make: (id: number) => Value | undefined) =>
      new CacheById(() => tutors.records.find({ status: 1 }).map(({ id }) => [id, make(id)]), make)
    this.works = eachTutor((id) => {
      const tutor = tutors.get(id)
      return tutor && [tutor.job, tutor.position, ...tutor.experiences.map(({ position }) => position)]
        .flatMap(text => jobMeant(text)?.nameThree ?? [])
    })
    this.entries = eachTutor(id => this.entry(id))
    tutors.records.watch(({ id }) => {
      this.works.renew(id)
      this.entries.renew(id)
    })
    this.offers.watch(({ tutorId }) => this.entries.renew(tutorId))
    work.records.watch(({ tutorId }) => this.entries.renew(tutorId))
    evaluations.records.watch(({ about }) => about.startsWith('tutor-') && this.entries.renew(Number(about.slice(6))))
  }

  /** All who sell something, the best first. */
  private all() {
    const { isNew, values } = this.entries.look()
    if (isNew)
      this.ranked = [...values.values()].sort((a, b) => worth(b.tutor) - worth(a.tutor) || a.tutor.id - b.tutor.id)
    return this.ranked
  }

  offersOf({ id: tutorId }: { id: number }) {
    return this.offers.find({ tutorId })
  }

  /**
   * What has become of a tutor's services. Samples are evaluations whose orders were before our time: what one buyer
   * said on one day belongs to one of them.
   */
  figuresOf({ id: tutorId }: { id: number }): TutorFigures {
    const about = `tutor-${tutorId}` as const
    // An index tells that most have none.
    const samples = this.services.evaluations.records.ids({ about, orderId: 0 }, 'gmtEvaluation').length
      ? this.services.evaluations.records.find({ about, orderId: 0 })
      : []
    const orderNum
      = this.services.tutorWork.records.different(
        { tutorId, serviceStatus: [...unfinished, ...deliveredStates] },
        'orderId',
      ) + new Set(samples.map(({ userName, gmtEvaluation }) => userName + gmtEvaluation)).size
    const evaluationNum = this.services.evaluations.records.count({ about })
    const good = this.services.evaluations.records.count({ about, userScore: [4, 5] })
    return {
      orderNum,
      serviceNum: this.services.tutorWork.records.count({ tutorId, serviceStatus: deliveredStates }) + samples.length,
      evaluationNum,
      evaluateAvg: evaluationNum && this.services.evaluations.records.sum({ about }, 'userScore') / evaluationNum,
      praise: Math.round(good / (evaluationNum || 1) * 100),
      remainNumber: Math.max(subsidisedOrders - orderNum, 0),
    }
  }

  /** The same as buyers see it: the house pays a part of the first orders, or else the tutor takes less for them. */
  shownFigures(tutor: Pick<TutorInfo, 'id' | 'ifFirstOrderDiscount'>): TutorFigures {
    const figures = this.figuresOf(tutor)
    return tutor.ifFirstOrderDiscount ? { ...figures, remainNumber: 0 } : figures
  }

  isSubsidised(tutor: Pick<TutorInfo, 'id' | 'ifFirstOrderDiscount'>) {
    return this.shownFigures(tutor).remainNumber > 0
  }

  private entry(tutorId: number): Entry | undefined {
    const stored = this.services.tutors.records.get(tutorId)
    const own = this.offers.find({ tutorId })
    if (stored?.status !== 1 || !own.length)
      return undefined
    const { id, tutorNameEn, photo, job, fileName, industry, ifCertification, ifFirstOrderDiscount } = stored
    const figures = this.shownFigures(stored)
    const offers = own.map(offer => ({
      categoryId: offer.categoryId,
      serviceFixedId: offer.serviceFixedId,
      serviceType: offer.serviceType,
      base: basePrice(offer),
      price: newcomersPrice(offer, { ifFirstOrderDiscount, ifDiscount: figures.remainNumber > 0 }),
    }))
    const tutor = {
      ...figures,
      ...rangeOf(own),
      ...{ id, tutorNameEn, photo, job, fileName, industry, ifCertification, ifFirstOrderDiscount },
    }
    return { tutor, offers, words: searched(stored, own) }
  }

  /**
   * All who fit, in the wanted order. Where nobody uses the words, whoever knows the work that they mean does, or
   * else those come close who know the nearest to it.
   */
  search(wish: TutorWish): { tutors: ListedTutor[], ifNear: boolean } {
    const { keyword = '' } = wish
    const exact = this.find(wish)
    const found = exact.length ? exact : this.find({ ...wish, keyword: apart(subjectOf(keyword)) })
    if (found.length || !keyword)
      return { tutors: found, ifNear: false }
    const near = this.nearest(this.find({ ...wish, keyword: '' }), [keyword])
    const known = near.filter(({ steps }) => !steps)
    if (known.length)
      return { tutors: known.map(({ tutor }) => tutor), ifNear: isVague(keyword) }
    if (near.length)
      return { tutors: near.map(({ tutor }) => tutor), ifNear: true }
    // Whatever it is about a resume or an interview, they help with it.
    const [service] = plain(keyword).match(/简历|面试/) ?? []
    const helping = service ? this.find({ ...wish, keyword: service }) : []
    return { tutors: helping, ifNear: helping.length > 0 }
  }

  /** Of some, those who know one of these jobs from their own work, or the closest to it: the nearest first. */
  private nearest(tutors: ListedTutor[], jobs: string[]) {
    const steps = stepsFrom(jobs)
    const works = this.works.look().values
    return tutors
      .map(tutor => ({ tutor, steps: Math.min(...works.get(tutor.id)!.map(steps)) }))
      .filter(({ steps }) => steps <= nearestSteps)
      .sort((a, b) => a.steps - b.steps)
  }

  /** All who fit a wish: first whoever knows the work that somebody aims at, then those of its industry. */
  advising({ jobs, industry }: Aim, wish: TutorWish = {}) {
    const all = this.find(wish)
    const near = this.nearest(all, jobs).map(({ tutor }) => tutor)
    return [...new Set([...near, ...all.filter(tutor => industry && tutor.industry === industry), ...all])]
  }

  /** What a tutor has worked as, for whoever looks for the like of them. */
  aimLike({ id, industry }: Pick<TutorInfo, 'id' | 'industry'>): Aim {
    return { jobs: this.works.look().values.get(id) ?? [], industry }
  }

  /** Prices are those of what is looked for. */
  private find({
    categories = [],
    serviceFixedIds = [],
    industries = [],
    keyword = '',
    minPrice = 0,
    maxPrice = Infinity,
    sort = 1,
    ...checks
  }: TutorWish): ListedTutor[] {
    const from = tutorIndustries.filter(({ industryid }) => industries.includes(industryid)).map(({ name }) => name)
    const words = searchWords(plain(keyword))
    const found = this.all().flatMap(({ tutor, offers, words: known }) => {
      const fits
        = (!from.length || from.includes(tutor.industry))
          && (!checks.ifJinXuanCheck || tutor.ifCertification)
          && (!checks.ifBuTieCheck || tutor.remainNumber)
          && (!checks.ifFirstOrderCheck || tutor.ifFirstOrderDiscount)
          && (!checks.ifCreateCheck || tutor.ifProvidedCustom)
          && words.every(word => known.includes(word))
      if (!fits)
        return []
      const [cheapest] = offers
        .filter(
          offer =>
            (!categories.length || [offer.categoryId, offer.serviceFixedId].some(id => categories.includes(id)))
            && (!serviceFixedIds.length || serviceFixedIds.includes(offer.serviceFixedId))
            // Questions are answered at their full price.
            && !((checks.ifBuTieCheck || checks.ifFirstOrderCheck) && offer.serviceType === 2)
            && offer.price >= minPrice && offer.price <= maxPrice,
        )
        .sort((a, b) => a.price - b.price)
      if (!cheapest)
        return []
      const { base: minServicePrice, price, serviceType } = cheapest
      const isQuestion = serviceType === 2
      // Whoever looks for answers isn't told of prices for other things.
      const ifFirstOrderDiscount = isQuestion && categories.length ? 0 : tutor.ifFirstOrderDiscount
      const ifDiscount = tutor.remainNumber > 0 && !isQuestion
      return [{ price, tutor: { ...tutor, minServicePrice, ifFirstOrderDiscount, ifDiscount } }]
    })
    const value: Record<number, (found: { tutor: ListedTutor, price: number }) => number> = {
      2: ({ tutor }) => -tutor.evaluateAvg,
      3: ({ tutor }) => -tutor.serviceNum,
      4: ({ price }) => price,
      5: ({ price }) => -price,
    }
    const by = value[sort]
    // Among equals the best stay first.
    return (by ? found.sort((a, b) => by(a) - by(b)) : found).map(({ tutor }) => tutor)
  }
}
