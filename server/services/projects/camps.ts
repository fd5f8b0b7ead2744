import type { CampDetails, CampPackage, CampTerm, Draft, JobTrainingCamp, ListedCamp, Order, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatDate, parseDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { campObstacle, termHasBegun } from '@domain/projects/camps'
import { isClosed, kindCodes, kindNames } from '@domain/projects/kinds'
import { projectTypes } from '@domain/projects/workspace'
import { teachingStates } from '@domain/tutors/tutorStates'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { searchEntries } from '../searchRanking'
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

interface CampSearch { sortType?: number, jobOrientation?: string, keywords?: string }

/** Camps. Users buy a package, which belongs to a term, or to the camp itself if it has no terms. */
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

  /** Terms that haven't begun, the next one first. */
  openTerms({ id: campId, ifSample }: Pick<JobTrainingCamp, 'id' | 'ifSample'>) {
    return openTerms(
      this.terms.find({ campId }, { by: 'gmtStart' }),
      ifSample,
      this.services.store.now(),
      (gmtStart, last) => this.addTerm(campId, gmtStart, this.packages.find({ termId: last.id })),
    )
  }

  /**
   * The first day for a user who buys a package now; '' if it has no terms. A user who changes to a larger package
   * stays in the class that they have begun.
   */
  startFor({ id: userId }: { id: number }, { campId, termId }: CampPackage, paid = this.services.store.now()) {
    if (termId)
      return this.terms.get(termId)?.gmtStart ?? ''
    const next = formatDate(addDays(paid, 1))
    const classId = this.services.store.records('participation')
      .find({ userId, projectType: projectTypes.camp })
      .map(participation => participation.classId)
    return this.services.store.records('projectClass')
      .find({ id: classId, offer: `camp-${campId}` }, { latestFirst: true })
      .find(({ gmtStart, gmtEnd }) => gmtStart <= next && next <= gmtEnd)
      ?.gmtStart ?? ''
  }

  /** The first day for the buyer of an order. Without terms it is the day after the payment. */
  firstDayOf({ userId, goodsId, gmtPay }: Pick<Order, 'userId' | 'goodsId' | 'gmtPay'>) {
    const paid = gmtPay ? parseDate(gmtPay) : undefined
    return this.startFor({ id: userId }, this.packages.get(goodsId)!, paid) || (paid ? formatDate(addDays(paid, 1)) : '')
  }

  /** A query for the paid orders of a term, or of the whole camp. */
  private paidFor(scope: { campId: number, termId?: number }) {
    const goodsId = this.packages.find(scope).map(({ id }) => id)
    return { orderType: orderTypes.camp, goodsId, status: orderStates.paid } as const
  }

  private participants(scope: { campId: number, termId?: number }) {
    return this.services.orders.records.countDistinct(this.paidFor(scope), 'userId')
  }

  /** The ids of all packages of the same term. */
  sameTerm(packageId: number) {
    const { campId, termId } = this.packages.get(packageId)!
    return this.packages.find({ campId, termId }).map(({ id }) => id)
  }

  /** The contents of a package. "…全部内容" is replaced by the contents of the smaller package that it names. */
  contentsOf({ campId, termId, contents }: CampPackage): string[] {
    return contents.flatMap((content) => {
      const packageName = /^(.+)全部内容$/.exec(content)?.[1]
      return packageName
        ? this.packages.find({ campId, termId, packageName }).flatMap(smaller => this.contentsOf(smaller))
        : content
    })
  }

  courseNames(bought: CampPackage) {
    return courseNamesIn(this.contentsOf(bought))
  }

  /** The ids of a package and of the larger packages that contain it. */
  private containing({ id, campId, termId, packageName }: CampPackage): number[] {
    const larger = this.packages.find({ campId, termId }).filter(({ contents }) => contents.includes(`${packageName}全部内容`))
    return [id, ...larger.flatMap(campPackage => this.containing(campPackage))]
  }

  placesLeft({ places }: Pick<JobTrainingCamp, 'places'>, term: { campId: number, termId?: number }) {
    return places ? Math.max(places - this.participants(term), 0) : undefined
  }

  /** How often the user has bought a package or a larger one, and whether its term has no more places. */
  placeFor(wanted: CampPackage, user: User) {
    const { campId, termId } = wanted
    // After a camp has ended, its participants can take part again with a smaller package.
    const goodsId = this.startFor(user, wanted) ? this.containing(wanted) : wanted.id
    // Users who already have a place don't need another one.
    const hasPlace = this.services.orders.records.count({ ...this.paidFor({ campId, termId }), userId: user.id }) > 0
    return {
      count: this.services.orders.records.count(
        { userId: user.id, orderType: orderTypes.camp, goodsId, status: orderStates.paid },
      ),
      ifOverLimit: !hasPlace && this.placesLeft(this.get(campId), { campId, termId }) === 0,
    }
  }

  hasBegun({ campId, termId }: CampPackage) {
    return !!termId && !this.openTerms(this.get(campId)).some(({ id }) => id === termId)
  }

  /** Why the user can't buy a package; undefined if they can. */
  obstacle(wanted: CampPackage, user: User) {
    return campObstacle(this.placeFor(wanted, user)) ?? (this.hasBegun(wanted) ? termHasBegun : undefined)
  }

  /** The camp's tutors who still teach. The first tutor leads the camp. */
  tutorsOf({ tutorNames }: Pick<JobTrainingCamp, 'tutorNames'>) {
    const teaching = this.services.tutors.records.find({ tutorNameEn: tutorNames, status: teachingStates })
    return tutorNames.flatMap(name => teaching.find(({ tutorNameEn }) => tutorNameEn === name) ?? [])
  }

  private namesOf = (camp: Pick<JobTrainingCamp, 'tutorNames'>) => this.tutorsOf(camp).map(({ tutorNameEn }) => tutorNameEn)

  withDetails(camp: JobTrainingCamp, user?: User): CampDetails {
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

  /** The camps that match a search, in its sort order. */
  search({ sortType, jobOrientation, keywords = '' }: CampSearch) {
    const camps = sorted(this.records.find(jobOrientation ? { jobOrientation } : {}), sortType, (camp) => {
      const listed = this.listed(camp)
      return { ...listed, taken: listed.stuNum, isClosed: isClosed(listed) }
    })
    return searchEntries(keywords, camps, (
      { projectName, subtitle, projectTags, jobOrientation, tutorNames, details },
    ) => [
      projectName,
      [kindNames[kindCodes.camp], subtitle, projectTags, jobOrientation, ...tutorNames, details.introduction].join(' '),
    ], !!sortType)
  }
}
