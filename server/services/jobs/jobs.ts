import type { PositionFacts, PositionFilter } from '@domain/jobs/positionSearch'
import type { CompanyEntity, JobInfo, Position, StoredDelivery, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Mark } from '../community/marks'
import type { Wishes } from './match'
import { addDays, formatDate, formatLongDate, oneDay, parseLongDate } from '@domain/dates'
import { factsOf, fitting, takesBeginners } from '@domain/jobs/positionSearch'
import { isOwnWork } from '@domain/resumes/besideWork'
import { thumbnailOf } from '@domain/thumbnail'
import { cached } from '../../cache'
import { Refusal } from '../../refusals'
import { Marks } from '../community/marks'
import { inGrades, matching, stepsFrom, suiting, wishesOf } from './match'
import { found } from './search'

/**
 * A position's views until today: what is popular is settled once a day, so that the list stands still while one
 * scrolls.
 */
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

export const provides: Provides = { jobs: services => new Jobs(services) }

/** What stands for a position that an operator has removed. */
const gone: Omit<Position, 'id'> = {
  companyId: 0,
  jobName: '已下架的职位',
  jobThree: '',
  workCity: '',
  jobType: 1,
  jobExperience: 0,
  educationBackground: 0,
  compensationUnit: 4,
  salaryMoneyLowest: -1,
  salaryMoneyLimit: 0,
  monthSalary: '',
  keywords: '',
  jobDescription: '',
  resumeEmail: '',
  jobStatus: 0,
  ifSample: 0,
  views: 0,
  gmtCreate: '',
  gmtModify: '',
}

/** All open positions in the order in which somebody finds them who hasn't said what they look for. */
interface Open { forBeginners: PositionFacts[], forOthers: PositionFacts[], cities: string[], companyNum: number }

/** Positions and the companies that offer them. */
export class Jobs {
  readonly records: Records<Kept>
  readonly companies: Records<CompanyEntity>
  readonly collected: Marks
  /** Applications, which keep the position's id as `companyJobsId`. */
  private deliveries: Records<StoredDelivery>

  constructor(private services: Pick<Services, 'outbox' | 'resumes' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('position')
    this.companies = store.records('employer')
    this.collected = new Marks(store, 'jobCollect', 'companyJobsId')
    this.deliveries = store.records('jobsDelivery')
  }

  /**
   * The ids of open positions: those that fit what the user looks for come first, then what takes beginners, then
   * what many read.
   */
  find(filter: PositionFilter = {}, user?: User) {
    return this.ranked(user).filter(fitting(filter)).map(({ id }) => id)
  }

  /**
   * The same for what somebody has typed. Where nothing answers it, these are the closest ones, from elsewhere if there
   * are none in a chosen city.
   */
  search(keyWord: string, filter: PositionFilter = {}, user?: User) {
    const open = this.ranked(user)
    const there = found(keyWord, open.filter(fitting(filter)))
    const { city = '', ...anywhere } = filter
    const { positions, ifNear } = there.positions.length ? there : found(`${city} ${keyWord}`, open.filter(fitting(anywhere)))
    return { ids: positions.map(({ id }) => id), ifNear }
  }

  /** Whether any of them is what the user looks for, where they want to work, or at least that very work elsewhere. */
  hasWanted(user?: User) {
    const wishes = user && this.services.users.jobInfo(user)
    if (!wishes)
      return { hasWanted: false, hasElsewhere: false }
    const names = wishes.preferenceJob.split(',').filter(Boolean)
    const { forOthers } = this.open()
    const hasWanted = forOthers.some(suiting(names, wishes))
    const steps = stepsFrom(names)
    const isSuch = suiting(names, { jobType: wishes.jobType })
    return { hasWanted, hasElsewhere: !hasWanted && forOthers.some(one => steps(one.jobThree) === 0 && isSuch(one)) }
  }

  /**
   * Open positions for the same work or close to it, the nearest in everything first; where there is none of this id,
   * those that fit the user.
   */
  similar(id: unknown, user?: User, limit = 10) {
    if (!this.records.get(id))
      return this.find({}, user).slice(0, limit).map(other => this.get(other, user))
    const position = this.get(id)
    const steps = stepsFrom([position.jobThree])
    return this.ranked(undefined, wishesOf(position))
      .filter(other => other.id !== position.id && steps(other.jobThree) < 3)
      .slice(0, limit)
      .map(other => this.get(other.id, user))
  }

  /**
   * The ids of open positions for these kinds of work, where and how the user wants to work, that they haven't
   * applied for.
   */
  fitting(names: string[], user?: User, untried = this.untried(user)) {
    const suits = suiting(names, user && this.services.users.jobInfo(user))
    const isPastGraduation = !!user && this.isPastGraduation(user)
    return untried
      .filter(position => suits(position) && !(isPastGraduation && position.jobType === 4))
      .map(({ id }) => id)
  }

  /** Whether somebody left school or began to work years ago, and doesn't ask to be taken as a graduate. */
  private isPastGraduation(user: User) {
    const { resumes, store, users } = this.services
    const { identityType, jobType } = users.jobInfo(user) ?? {}
    const yearsAgo = (years: number) => String(store.now().getFullYear() - years)
    const isLongAgo = !!user.graduationYear && user.graduationYear < yearsAgo(1)
    // Many of them name no school, or study beside their work. Graduates had jobs beside theirs.
    const hasWorked = identityType !== 1
      && resumes.ownEntries(user.onlineCvId, 'practice').some(job => isOwnWork(job) && !!job.startTime && job.startTime < yearsAgo(5))
    return jobType !== 4 && (isLongAgo || hasWorked)
  }

  /**
   * Such positions to choose from, then the same work elsewhere; what many read for somebody who doesn't look for
   * anything yet.
   */
  expected(names: string[], user?: User, limit = 20) {
    const untried = this.untried(user)
    const fitting = names.length ? this.fitting(names, user, untried) : []
    const others = untried.filter(suiting(names)).map(({ id }) => id)
    return [...new Set([...fitting, ...others])].slice(0, limit).map(id => this.get(id, user))
  }

  private untried(user?: User) {
    const tried = new Set(user && this.deliveries.find({ userId: user.id }).map(({ companyJobsId }) => companyJobsId))
    const employers = this.employersOf(user)
    return this.ranked(user).filter(({ id, companyId }) => !tried.has(id) && !employers.includes(companyId))
  }

  /** Where somebody works who looks for another job: applications to several in one tap don't go there. */
  employersOf(user?: User) {
    if (!user)
      return []
    const employs = this.services.resumes.employersOf(user)
    return this.companies.find()
      .filter(({ companyName, companyNickName }) => employs(companyName, companyNickName))
      .map(({ id }) => id)
  }

  /** Where positions are open, the city with the most of them first. */
  cities() {
    return this.open().cities
  }

  /** How many companies are hiring, and for how many positions. */
  hiring() {
    const { companyNum, forOthers } = this.open()
    return { companyNum, positionNum: forOthers.length }
  }

  private ranked(user?: User, wishes: Wishes | undefined = user && this.services.users.jobInfo(user)) {
    const open = this.open()
    const positions = user && this.services.users.jobInfo(user)?.identityType === 2 ? open.forOthers : open.forBeginners
    return wishes ? inGrades(positions, matching(wishes)).map(({ position }) => position) : positions
  }

  private today = () => formatDate(this.services.store.now())

  /** A cache for a day, or until a position or a company changes. */
  private open = cached(() => [this.records.edition, this.companies.edition, this.today()], (): Open => {
    const companies = new Map(this.companies.find().map(company => [company.id, company]))
    const positions = this.records.find({ jobStatus: 1 })
    const popular = positions
      .map(position => ({
        facts: factsOf(position, companies.get(position.companyId)),
        popular: this.popular(position),
        published: this.published(position),
      }))
      .sort(
        (a, b) =>
          b.popular - a.popular
          || (a.published < b.published ? 1 : a.published > b.published ? -1 : a.facts.id - b.facts.id),
      )
      .map(({ facts }) => facts)
    const inCity = new Map<string, number>()
    positions.forEach(({ workCity }) => inCity.set(workCity, (inCity.get(workCity) ?? 0) + 1))
    const first = (suits: (position: PositionFacts) => boolean) =>
      [...popular.filter(suits), ...popular.filter(position => !suits(position))]
    return {
      forOthers: first(({ jobType }) => jobType !== 4),
      forBeginners: first(takesBeginners),
      cities: [...inCity.keys()].sort((a, b) => inCity.get(b)! - inCity.get(a)!),
      companyNum: new Set(positions.map(({ companyId }) => companyId)).size,
    }
  })

  /** A position by its id, a closed one included. */
  get(id: unknown, user?: User): JobInfo {
    const position = this.records.get(id)
    if (!position)
      throw new Refusal('职位不存在或已下架', 404)
    return this.shown(position, user)
  }

  /** The same for what somebody has applied for or collected, which stays theirs when the position is gone. */
  known(id: number, user?: User): JobInfo {
    return this.shown(this.records.get(id) ?? { ...gone, id }, user)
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
    this.records.note(position, {
      views: position.views + 1,
      viewsBefore: this.popular(position),
      viewsDay: formatDate(this.services.store.now()),
    })
  }

  private popular({ views, viewsBefore = 0, viewsDay }: Kept) {
    return viewsDay === formatDate(this.services.store.now()) ? viewsBefore : views
  }

  /** An example is put up anew every three weeks, each on a day of its own. */
  private published({ id, ifSample, gmtCreate }: Position) {
    if (!ifSample)
      return gmtCreate
    const planted = parseLongDate(gmtCreate)
    const days = Math.floor((this.services.store.now().getTime() - planted) / oneDay)
    return formatLongDate(addDays(new Date(planted), days - (days + id * 8) % 21))
  }

  /** Whoever's mail never came can apply once more. An employer who has answered has got it. */
  private hasReached(companyJobsId: number, { id: userId }: User) {
    return this.deliveries.find({ companyJobsId, userId }).some(({ deliveryStatus, messageId }) =>
      deliveryStatus || !this.services.outbox.undelivered(messageId))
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
      shareCoverImg: thumbnailOf(`company/${companyId}`),
      companyEntity,
      gmtPublish: this.published(position),
      collectNum: this.collected.count(id),
      deliveryNum: this.deliveries.count({ companyJobsId: id }),
      ifDelivery: !!user && this.hasReached(id, user),
      ifCollect: this.collected.has(user, id),
    }
  }
}
