import type { CampPackage, CampTerm, Draft, JobTrainingCamp, ListedCamp, Order, User, WholeCamp } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatDate, parseLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { campObstacle, termHasBegun } from '@domain/projects/camps'
import { isClosed, kindCodes, kindNames } from '@domain/projects/kinds'
import { Refusal } from '../../refusals'
import { answering } from '../answers'
import { Marks } from '../community/marks'
import { lecturing } from '../tutors/tutors'
import { courseNamesIn, openTerms, sorted } from './offers'

declare module '../../store' {
  interface Kinds {
    jobTrainingCamp: JobTrainingCamp
    campTerm: CampTerm
    campPackage: CampPackage
  }
}

declare module '..' {
  interface Services { camps: Camps }
}

export const provides: Provides = { camps: services => new Camps(services) }

interface CampWish { sortType?: number, jobOrientation?: string, keywords?: string }

/** Camps, which are sold as packages: of a term, or of the camp itself where one joins at any time. */
export class Camps {
  readonly records: Records<JobTrainingCamp>
  readonly terms: Records<CampTerm>
  readonly packages: Records<CampPackage>
  readonly collected: Marks

  constructor(private services: Pick<Services, 'orders' | 'store' | 'tutors'>) {
    const { store } = services
    this.records = store.records('jobTrainingCamp')
    this.terms = store.records('campTerm')
    this.packages = store.records('campPackage')
    this.collected = new Marks(store, 'collected_camp')
  }

  get(id: unknown) {
    const camp = this.records.get(id)
    if (!camp)
      throw new Refusal('训练营不存在或已结束', 404)
    return camp
  }

  add(camp: Draft<JobTrainingCamp>, starts: string[], packages: Omit<Draft<CampPackage>, 'campId' | 'termId'>[]) {
    const { id } = this.records.insert(camp)
    if (starts.length)
      starts.forEach(gmtStart => this.addTerm(id, gmtStart, packages))
    else
      this.addPackages(id, 0, packages)
    return id
  }

  private addTerm(campId: number, gmtStart: string, packages: Omit<Draft<CampPackage>, 'campId' | 'termId'>[]) {
    const term = this.terms.insert({ campId, gmtStart })
    this.addPackages(campId, term.id, packages)
    return term
  }

  private addPackages(campId: number, termId: number, packages: Omit<Draft<CampPackage>, 'campId' | 'termId'>[]) {
    this.packages.insertAll(
      packages.map(({ packageName, price, originalPrice, contents }) => ({
        campId,
        termId,
        packageName,
        price,
        originalPrice,
        contents,
      })),
    )
  }

  /** Those that haven't begun, the next one first. */
  openTerms({ id: campId, ifSample }: Pick<JobTrainingCamp, 'id' | 'ifSample'>) {
    return openTerms(
      this.terms.find({ campId }, { by: 'gmtStart' }),
      ifSample,
      this.services.store.now(),
      (gmtStart, last) => this.addTerm(campId, gmtStart, this.packages.find({ termId: last.id })),
    )
  }

  /**
   * The day on which a package begins for somebody who pays it now; '' where one joins at any time. Whoever takes a
   * larger one on the way goes on with what they have begun.
   */
  startFor({ id: userId }: { id: number }, { campId, termId }: CampPackage, paid = this.services.store.now()) {
    if (termId)
      return this.terms.get(termId)?.gmtStart ?? ''
    const next = formatDate(addDays(paid, 1))
    const classId = this.services.store.records('participation').find({ userId, projectType: 2 }).map(one => one.classId)
    return this.services.store.records('projectClass')
      .find({ id: classId, offer: `camp-${campId}` }, { latestFirst: true })
      .find(({ gmtStart, gmtEnd }) => gmtStart <= next && next <= gmtEnd)
      ?.gmtStart ?? ''
  }

  /** The day on which the buyer of an order begins: without terms, the one after they have paid. */
  firstDayOf({ userId, goodsId, gmtPay }: Pick<Order, 'userId' | 'goodsId' | 'gmtPay'>) {
    const paid = gmtPay ? new Date(parseLongDate(gmtPay)) : undefined
    return this.startFor({ id: userId }, this.packages.get(goodsId)!, paid) || (paid ? formatDate(addDays(paid, 1)) : '')
  }

  /** What those have bought who take part: in a term, or in the whole camp. */
  private bought(of: { campId: number, termId?: number }) {
    return { orderType: orderTypes.camp, goodsId: this.packages.find(of).map(({ id }) => id), status: 1 } as const
  }

  private participants(of: { campId: number, termId?: number }) {
    return this.services.orders.records.different(this.bought(of), 'userId')
  }

  /** A package, and the others of the same term. */
  besides(packageId: number) {
    const { campId, termId } = this.packages.get(packageId)!
    return this.packages.find({ campId, termId }).map(({ id }) => id)
  }

  /** What a package holds, with that of the smaller one in it. */
  contentsOf({ campId, termId, contents }: CampPackage): string[] {
    return contents.flatMap((content) => {
      const packageName = /^(.+)全部内容$/.exec(content)?.[1]
      return packageName
        ? this.packages.find({ campId, termId, packageName }).flatMap(smaller => this.contentsOf(smaller))
        : content
    })
  }

  courseNames(one: CampPackage) {
    return courseNamesIn(this.contentsOf(one))
  }

  placesLeft({ places }: Pick<JobTrainingCamp, 'places'>, term: { campId: number, termId?: number }) {
    return places ? Math.max(places - this.participants(term), 0) : undefined
  }

  /** How often a user has bought a package, and whether its term is full for them. */
  placeFor({ id: goodsId, campId, termId }: CampPackage, user: User) {
    // Whoever has a place already takes no other one.
    const hasPlace = this.services.orders.records.count({ ...this.bought({ campId, termId }), userId: user.id }) > 0
    return {
      count: this.services.orders.records.count({ userId: user.id, orderType: orderTypes.camp, goodsId, status: 1 }),
      ifOverLimit: !hasPlace && this.placesLeft(this.get(campId), { campId, termId }) === 0,
    }
  }

  hasBegun({ campId, termId }: CampPackage) {
    return !!termId && !this.openTerms(this.get(campId)).some(({ id }) => id === termId)
  }

  /** Why this user can't buy a package (any more), if so. */
  obstacle(wanted: CampPackage, user: User) {
    return campObstacle(this.placeFor(wanted, user)) ?? (this.hasBegun(wanted) ? termHasBegun : undefined)
  }

  /** Those who still teach: the first of them leads. */
  tutorsOf({ tutorNames }: Pick<JobTrainingCamp, 'tutorNames'>) {
    const teaching = this.services.tutors.records.find({ tutorNameEn: tutorNames, status: lecturing })
    return tutorNames.flatMap(name => teaching.find(({ tutorNameEn }) => tutorNameEn === name) ?? [])
  }

  private namesOf = (camp: Pick<JobTrainingCamp, 'tutorNames'>) => this.tutorsOf(camp).map(({ tutorNameEn }) => tutorNameEn)

  whole(camp: JobTrainingCamp, user?: User): WholeCamp {
    const { id: campId, timeType } = camp
    return {
      ...camp,
      tutorNames: this.namesOf(camp),
      stuNum: this.participants({ campId }),
      collectNumActual: this.collected.count(campId),
      collectionNum: 0,
      ifCollect: this.collected.has(user, campId),
      jobTrainingCampTermList: this.openTerms(camp).map(term => ({
        ...term,
        placesLeft: this.placesLeft(camp, { campId, termId: term.id }),
        jobTrainingCampPackageList: this.packages.find({ termId: term.id }),
      })),
      jobTrainingCampPackageList: timeType ? [] : this.packages.find({ campId }),
    }
  }

  listed = ({ details: _, ...camp }: JobTrainingCamp): ListedCamp => {
    const { id: campId } = camp
    const [next] = this.openTerms(camp)
    const prices = this.packages.find({ campId, termId: next?.id ?? 0 }).map(({ price }) => price)
    return {
      ...camp,
      tutorNames: this.namesOf(camp),
      stuNum: this.participants({ campId }),
      gmtStart: next?.gmtStart ?? '',
      price: prices.length ? Math.min(...prices) : 0,
    }
  }

  /** Those that answer a search, in the wanted order. */
  search({ sortType, jobOrientation, keywords = '' }: CampWish) {
    const camps = sorted(this.records.find(jobOrientation ? { jobOrientation } : {}), sortType, (camp) => {
      const listed = this.listed(camp)
      return { ...listed, taken: listed.stuNum, isClosed: isClosed(listed) }
    })
    return answering(keywords, camps, ({ projectName, subtitle, projectTags, jobOrientation, tutorNames, details }) => [
      projectName,
      [kindNames[kindCodes.camp], subtitle, projectTags, jobOrientation, ...tutorNames, details.introduction].join(' '),
    ], !!sortType)
  }
}
