import type { ListedTutor, ServiceOffer, StoredTutor, TutorFigures, TutorInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { searchWords } from '@domain/searchWords'
import { basePrice, newCustomerPrice, subsidisedOrders } from '@domain/tutors/fees'
import { isQuestion } from '@domain/tutors/items'
import { itemStates, unfinished } from '@domain/tutors/itemStates'
import { serviceCategories, tutorIndustries } from '@domain/tutors/services'
import { tutorStates } from '@domain/tutors/tutorStates'
import { CacheById } from '../../utils/cache'
import { stepsFrom } from '../jobs/match'
import { isAmbiguousJob, jobMeant } from '../professions/jobsMeant'
import { questionSubject, withoutSynonyms } from '../searchRanking'

declare module '../../store' {
  interface Kinds { serviceOffer: ServiceOffer }
}

declare module '..' {
  interface Services { tutorMarket: TutorMarket }
}

export const provides: Provides = {
  tutorMarket: services => new TutorMarket(services),
}

/** Filters and sort order of the tutor search. */
export interface TutorSearch {
  /** Keys of `serviceCategories`, or of `serviceKinds`. A tutor who offers one of them matches. */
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

/** The jobs that a user wants, the favourite first, and their industry. */
export interface JobGoal {
  jobs: string[]
  industry?: string
}

/** Jobs that are further apart than this are unrelated. */
const maxJobDistance = 2

/** An offer with its base price, and its price for new customers. */
interface PricedOffer extends Pick<ServiceOffer, 'categoryId' | 'serviceFixedId' | 'serviceType'> { base: number, price: number }
/** A tutor in the search index. `words` is the text that keywords are looked up in. */
interface Entry { tutor: Omit<ListedTutor, 'minServicePrice' | 'ifDiscount'>, offers: PricedOffer[], words: string }

/** The states of delivered services. */
export const deliveredStates = [itemStates.done, itemStates.confirmed, itemStates.evaluated]

/** Puts blanks around the names of services, because users type 银行面试 for two keywords. */
const separated = (text: string) => withoutSynonyms(text).replace(/简历修改|简历|面试|辅导/g, ' $& ')

/** The text that keywords are looked up in. */
function searchText({ experiences, ...tutor }: StoredTutor, offers: ServiceOffer[]) {
  const text = [
    tutor.tutorNameEn,
    tutor.job,
    tutor.company,
    tutor.position,
    tutor.industry,
    ...tutor.fileName,
    ...offers.flatMap(({ serviceName, categoryId }) => [serviceName, serviceCategories[categoryId]]),
    ...experiences.map(({ position }) => position),
  ].join(' ').toLowerCase()
  return `${text} ${withoutSynonyms(text)}`
}

/** A summary of a tutor's offers. */
export function offerSummary(services: ServiceOffer[]) {
  const offers = services.map(({ serviceFrom, serviceType, serviceName }) =>
    ({ serviceFrom, serviceType, serviceName }))
  return {
    tutorServiceProvidedEntityList: offers,
    tutorServiceProvidedList: offers.filter(({ serviceFrom }) => !serviceFrom),
    ifProvidedCustom: offers.some(({ serviceFrom }) => serviceFrom),
  }
}

/**
 * The rank of a tutor. The average includes three imaginary evaluations with four stars, so that a single good one
 * doesn't beat many.
 */
const rankOf = ({ evaluateAvg, evaluationNum, serviceNum }: TutorFigures) =>
  (evaluateAvg * evaluationNum + 4 * 3) / (evaluationNum + 3) + Math.log10(serviceNum + 1) / 2

/** Tutors' offers and statistics, and the tutor search. */
export class TutorMarket {
  readonly offers: Records<ServiceOffer>
  private entries: CacheById<Entry>
  private ranked: Entry[] = []
  /** The jobs that each tutor has had. */
  private pastJobs: CacheById<string[]>

  constructor(private services: Pick<Services, 'evaluations' | 'store' | 'tutorWork' | 'tutors'>) {
    const { store, tutors, evaluations, tutorWork: work } = services
    this.offers = store.records('serviceOffer')
    const eachTutor = <Value>(make: (id: number) => Value | undefined) =>
      new CacheById(() => tutors.records.find({ status: tutorStates.selling }).map(({ id }) => [id, make(id)]), make)
    this.pastJobs = eachTutor((id) => {
      const tutor = tutors.get(id)
      return tutor && [tutor.job, tutor.position, ...tutor.experiences.map(({ position }) => position)]
        .flatMap(text => jobMeant(text)?.nameThree ?? [])
    })
    this.entries = eachTutor(id => this.entry(id))
    tutors.records.watch(({ id }) => {
      this.pastJobs.renew(id)
      this.entries.renew(id)
    })
    this.offers.watch(({ tutorId }) => this.entries.renew(tutorId))
    work.records.watch(({ tutorId }) => this.entries.renew(tutorId))
    evaluations.records.watch(({ about }) => about.startsWith('tutor-') && this.entries.renew(Number(about.slice(6))))
  }

  /** All tutors with offers, the best first. */
  private all() {
    const { isNew, values } = this.entries.readAll()
    if (isNew)
      this.ranked = [...values.values()].sort((a, b) => rankOf(b.tutor) - rankOf(a.tutor) || a.tutor.id - b.tutor.id)
    return this.ranked
  }

  offersOf({ id: tutorId }: { id: number }) {
    return this.offers.find({ tutorId })
  }

  /**
   * A tutor's statistics. Sample evaluations stand for orders before this system existed: those by the same buyer on
   * the same day count as one order.
   */
  figuresOf({ id: tutorId }: { id: number }): TutorFigures {
    const about = `tutor-${tutorId}` as const
    // Reads only the index first, which is faster: most tutors have no sample evaluations.
    const samples = this.services.evaluations.records.ids({ about, orderId: 0 }, 'gmtEvaluation').length
      ? this.services.evaluations.records.find({ about, orderId: 0 })
      : []
    const orderNum
      = this.services.tutorWork.records.countDistinct(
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

  /** The statistics for buyers. There is no subsidy if the tutor has a discount for first orders. */
  shownFigures(tutor: Pick<TutorInfo, 'id' | 'ifFirstOrderDiscount'>): TutorFigures {
    const figures = this.figuresOf(tutor)
    return tutor.ifFirstOrderDiscount ? { ...figures, remainNumber: 0 } : figures
  }

  isSubsidised(tutor: Pick<TutorInfo, 'id' | 'ifFirstOrderDiscount'>) {
    return this.shownFigures(tutor).remainNumber > 0
  }

  private entry(tutorId: number): Entry | undefined {
    const stored = this.services.tutors.records.get(tutorId)
    const storedOffers = this.offers.find({ tutorId })
    if (stored?.status !== tutorStates.selling || !storedOffers.length)
      return undefined
    const { id, tutorNameEn, photo, job, fileName, industry, ifCertification, ifFirstOrderDiscount } = stored
    const figures = this.shownFigures(stored)
    const offers = storedOffers.map(offer => ({
      categoryId: offer.categoryId,
      serviceFixedId: offer.serviceFixedId,
      serviceType: offer.serviceType,
      base: basePrice(offer),
      price: newCustomerPrice(offer, { ifFirstOrderDiscount, ifDiscount: figures.remainNumber > 0 }),
    }))
    const tutor = {
      ...figures,
      ...offerSummary(storedOffers),
      ...{ id, tutorNameEn, photo, job, fileName, industry, ifCertification, ifFirstOrderDiscount },
    }
    return { tutor, offers, words: searchText(stored, storedOffers) }
  }

  /**
   * All tutors who match the search, in its sort order. If the keyword isn't found, it is understood as a job: the
   * result are tutors with experience in it, or in similar jobs (`ifNear`).
   */
  search(search: TutorSearch): { tutors: ListedTutor[], ifNear: boolean } {
    const { keyword = '' } = search
    const exact = this.find(search)
    const found = exact.length ? exact : this.find({ ...search, keyword: separated(questionSubject(keyword)) })
    if (found.length || !keyword)
      return { tutors: found, ifNear: false }
    const near = this.nearest(this.find({ ...search, keyword: '' }), [keyword])
    const experienced = near.filter(({ steps }) => !steps)
    if (experienced.length)
      return { tutors: experienced.map(({ tutor }) => tutor), ifNear: isAmbiguousJob(keyword) }
    if (near.length)
      return { tutors: near.map(({ tutor }) => tutor), ifNear: true }
    // No tutor has worked in a job with this name. The keyword may still be about resumes or interviews in general.
    const [service] = withoutSynonyms(keyword).match(/简历|面试/) ?? []
    const helping = service ? this.find({ ...search, keyword: service }) : []
    return { tutors: helping, ifNear: helping.length > 0 }
  }

  /** Selects the tutors who have had one of these jobs or a similar job, the closest match first. */
  private nearest(tutors: ListedTutor[], jobs: string[]) {
    const steps = stepsFrom(jobs)
    const pastJobs = this.pastJobs.readAll().values
    return tutors
      .map(tutor => ({ tutor, steps: Math.min(...pastJobs.get(tutor.id)!.map(steps)) }))
      .filter(({ steps }) => steps <= maxJobDistance)
      .sort((a, b) => a.steps - b.steps)
  }

  /**
   * All tutors who match the search: first those with experience in the wanted jobs, then those from the wanted
   * industry.
   */
  experiencedFirst({ jobs, industry }: JobGoal, search: TutorSearch = {}) {
    const found = this.find(search)
    const near = this.nearest(found, jobs).map(({ tutor }) => tutor)
    return [...new Set([...near, ...found.filter(tutor => industry && tutor.industry === industry), ...found])]
  }

  /** The jobs and the industry of a tutor, to find similar tutors. */
  goalLike({ id, industry }: Pick<TutorInfo, 'id' | 'industry'>): JobGoal {
    return { jobs: this.pastJobs.readAll().values.get(id) ?? [], industry }
  }

  /** The tutors who pass all filters, each with the price of their cheapest matching service. */
  private find({
    categories = [],
    serviceFixedIds = [],
    industries = [],
    keyword = '',
    minPrice = 0,
    maxPrice = Infinity,
    sort = 1,
    ...checks
  }: TutorSearch): ListedTutor[] {
    const industryNames = tutorIndustries
      .filter(({ industryid }) => industries.includes(industryid))
      .map(({ name }) => name)
    const words = searchWords(withoutSynonyms(keyword))
    const found = this.all().flatMap(({ tutor, offers, words: text }) => {
      const fits
        = (!industryNames.length || industryNames.includes(tutor.industry))
          && (!checks.ifJinXuanCheck || tutor.ifCertification)
          && (!checks.ifBuTieCheck || tutor.remainNumber)
          && (!checks.ifFirstOrderCheck || tutor.ifFirstOrderDiscount)
          && (!checks.ifCreateCheck || tutor.ifProvidedCustom)
          && words.every(word => text.includes(word))
      if (!fits)
        return []
      const [cheapest] = offers
        .filter(
          offer =>
            (!categories.length || [offer.categoryId, offer.serviceFixedId].some(id => categories.includes(id)))
            && (!serviceFixedIds.length || serviceFixedIds.includes(offer.serviceFixedId))
            // Text questions have no discounts.
            && !((checks.ifBuTieCheck || checks.ifFirstOrderCheck) && isQuestion(offer))
            && offer.price >= minPrice && offer.price <= maxPrice,
        )
        .sort((a, b) => a.price - b.price)
      if (!cheapest)
        return []
      const { base: minServicePrice, price } = cheapest
      // In a search for text questions, discounts for the tutor's other services would be misleading.
      const ifFirstOrderDiscount = isQuestion(cheapest) && categories.length ? 0 : tutor.ifFirstOrderDiscount
      const ifDiscount = tutor.remainNumber > 0 && !isQuestion(cheapest)
      return [{ price, tutor: { ...tutor, minServicePrice, ifFirstOrderDiscount, ifDiscount } }]
    })
    const sortValues: Record<number, (found: { tutor: ListedTutor, price: number }) => number> = {
      2: ({ tutor }) => -tutor.evaluateAvg,
      3: ({ tutor }) => -tutor.serviceNum,
      4: ({ price }) => price,
      5: ({ price }) => -price,
    }
    const sortValue = sortValues[sort]
    // Tutors with equal values stay ranked by quality.
    return (sortValue ? found.sort((a, b) => sortValue(a) - sortValue(b)) : found).map(({ tutor }) => tutor)
  }
}
