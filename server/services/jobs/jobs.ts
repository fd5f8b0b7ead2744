import type { PositionFilter } from '@domain/jobs/positionSearch'
import type { CompanyEntity, JobInfo, Position, StoredDelivery, User } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { Mark } from '../community/marks'
import type { Users } from '../people/users'
import type { Wishes } from './match'
import { addDays, formatDate, formatLongDate, parseLongDate } from '@domain/dates'
import { fits, takesBeginners } from '@domain/jobs/positionSearch'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { matching, stepsFrom, suiting, wishesOf } from './match'

/** A position's views until today: what is popular is settled once a day, so that the list stands still while one scrolls. */
type Kept = Position & { viewsBefore?: number, viewsDay?: string }

declare module '../../store' {
  interface Kinds {
    position: Kept
    employer: CompanyEntity
    jobsDelivery: StoredDelivery
    jobCollect: Mark
  }
}

declare module '..' {
  interface Services { jobs: Jobs }
}

export const provides: Provides = { jobs: ({ store, users }) => new Jobs(store, users) }

/** Positions and the companies that offer them. */
export class Jobs {
  readonly records: Records<Kept>
  readonly companies: Records<CompanyEntity>
  readonly collected: Marks
  /** Applications, which keep the position's id as `companyJobsId`. */
  private deliveries: Records<StoredDelivery>

  constructor(private store: Store, private users: Users) {
    this.records = store.records('position')
    this.companies = store.records('employer')
    this.collected = new Marks(store, 'jobCollect', 'companyJobsId')
    this.deliveries = store.records('jobsDelivery')
  }

  /** Open positions: those that fit what the user looks for come first, then what takes beginners, then what many read. */
  find(filter: PositionFilter = {}, user?: User, wishes: Wishes | undefined = user && this.users.jobInfo(user)): Position[] {
    const companies = new Map(this.companies.find().map(company => [company.id, company]))
    const match = matching(wishes)
    const isBeginner = !user || this.users.jobInfo(user)?.identityType !== 2
    return this.records.find({ jobStatus: 1 })
      .map(position => ({ position, company: companies.get(position.companyId), published: this.published(position) }))
      .filter(({ position, company }) => fits(position, company, filter))
      .map(found => ({ ...found, match: match(found.position, found.company), popular: this.popular(found.position), first: isBeginner && takesBeginners(found.position) }))
      .sort((a, b) => b.match - a.match || Number(b.first) - Number(a.first) || b.popular - a.popular || b.published.localeCompare(a.published) || a.position.id - b.position.id)
      .map(({ position }) => position)
  }

  /** Open positions for the like work, the nearest in everything first. */
  similar(id: unknown, user?: User, limit = 10) {
    const position = this.get(id)
    const steps = stepsFrom([position.jobThree])
    return this.find({}, undefined, wishesOf(position))
      .filter(other => other.id !== position.id && steps(other.jobThree) < Infinity)
      .slice(0, limit)
      .map(other => this.shown(other, user))
  }

  /** Open positions for these kinds of work, where and how the user wants to work, that they haven't applied for. */
  fitting(names: string[], user?: User) {
    return this.open(user, suiting(names, user && this.users.jobInfo(user)))
  }

  /** The same to choose from; what many read for somebody who doesn't look for anything yet. */
  expected(names: string[], user?: User, limit = 20) {
    return (names.length ? this.fitting(names, user) : this.open(user)).slice(0, limit)
  }

  private open(user?: User, suits = (_: Position) => true) {
    return this.find({}, user).filter(suits).map(position => this.shown(position, user)).filter(({ ifDelivery }) => !ifDelivery)
  }

  /** Where positions are open, the city with the most of them first. */
  cities() {
    const open = this.records.find({ jobStatus: 1 }).map(({ workCity }) => workCity)
    const count = (city: string) => open.filter(one => one === city).length
    return [...new Set(open)].sort((a, b) => count(b) - count(a))
  }

  /** A position by its id, a closed one included. */
  get(id: unknown, user?: User): JobInfo {
    const position = this.records.get(id)
    if (!position)
      throw new Refusal('职位不存在或已下架', 404)
    return this.shown(position, user)
  }

  company(id: unknown): CompanyEntity {
    const company = this.companies.get(id)
    if (!company)
      throw new Refusal('公司不存在或已下架', 404)
    return company
  }

  /** Opening a position is a reading of it. */
  read(id: number) {
    const position = this.records.get(id)!
    this.records.note(position, { views: position.views + 1, viewsBefore: this.popular(position), viewsDay: formatDate(this.store.now()) })
  }

  private popular({ views, viewsBefore = 0, viewsDay }: Kept) {
    return viewsDay === formatDate(this.store.now()) ? viewsBefore : views
  }

  /** An example is put up anew every three weeks, each on a day of its own. */
  private published({ id, ifSample, gmtCreate }: Position) {
    if (!ifSample)
      return gmtCreate
    const planted = parseLongDate(gmtCreate)
    const days = Math.floor((this.store.now().getTime() - planted) / 86_400_000)
    return formatLongDate(addDays(new Date(planted), days - (days + id * 8) % 21))
  }

  /** A position with its company, and with what users made of it. */
  shown(position: Position, user?: User): JobInfo {
    const { id, companyId } = position
    const companyEntity = this.companies.get(companyId)
    return {
      ...position,
      companyJobId: id,
      companyName: companyEntity?.companyName ?? '',
      companyLogo: companyEntity?.companyLogo ?? '',
      companyEntity,
      gmtPublish: this.published(position),
      collectNum: this.collected.count(id),
      deliveryNum: this.deliveries.count({ companyJobsId: id }),
      ifDelivery: !!user && this.deliveries.count({ companyJobsId: id, userId: user.id }) > 0,
      ifCollect: this.collected.has(user, id),
    }
  }
}
