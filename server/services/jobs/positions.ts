import type { PositionFacts, PositionFilter } from '@domain/jobs/positionSearch'
import type { CompanyEntity, JobInfo, Position, StoredJobApplication, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Mark } from '../community/marks'
import type { Preferences } from './match'
import { addDays, formatDate, formatLongDate, oneDay, parseLongDate } from '@domain/dates'
import { matchesFilter, searchFactsOf, takesBeginners } from '@domain/jobs/positionSearch'
import { jobTypeCodes, positionStates } from '@domain/jobs/states'
import { identityTypes } from '@domain/people/identityTypes'
import { isRegularJob } from '@domain/resumes/studentStatus'
import { thumbnailOf } from '@domain/thumbnail'
import { Refusal } from '../../refusals'
import { cached } from '../../utils/cache'
import { Marks } from '../community/marks'
import { gradeByPreferences, preferencesLike, sortedByGrade, stepsFrom, suitableFor } from './match'
import { searchPositions } from './search'

/** `viewsBefore`: the views until yesterday. Lists are sorted by them, so that they don't change while being read. */
type PositionWithViews = Position & { viewsBefore?: number, viewsDay?: string }

declare module '../../store' {
  interface Kinds {
    position: PositionWithViews
    employer: CompanyEntity
    jobsDelivery: StoredJobApplication
    jobCollect: Mark
  }
}

declare module '..' {
  interface Services { positions: Positions }
}

export const provides: Provides = { positions: services => new Positions(services) }

/** Replaces a position that the operator has removed. */
const removedPosition: Omit<Position, 'id'> = {
  companyId: 0,
  jobName: '已下架的职位',
  jobThree: '',
  workCity: '',
  jobType: jobTypeCodes.fullTime,
  jobExperience: 0,
  educationBackground: 0,
  compensationUnit: 4,
  salaryMoneyLowest: -1,
  salaryMoneyLimit: 0,
  monthSalary: '',
  keywords: '',
  jobDescription: '',
  resumeEmail: '',
  jobStatus: positionStates.closed,
  ifSample: 0,
  views: 0,
  gmtCreate: '',
  gmtModify: '',
}

/**
 * All open positions by popularity: in `forBeginners` those that require no experience come first, in `forOthers` those
 * for graduates come last.
 */
interface OpenPositions {
  forBeginners: PositionFacts[]
  forOthers: PositionFacts[]
  cities: string[]
  companyNum: number
}

/** Positions and their companies. */
export class Positions {
  readonly records: Records<PositionWithViews>
  readonly companies: Records<CompanyEntity>
  readonly collected: Marks
  /** Applications. `companyJobsId` is the id of the position. */
  private applications: Records<StoredJobApplication>

  constructor(private services: Pick<Services, 'outbox' | 'resumes' | 'store' | 'users'>) {
    const { store } = services
    this.records = store.records('position')
    this.companies = store.records('employer')
    this.collected = new Marks(store, 'jobCollect', 'companyJobsId')
    this.applications = store.records('jobsDelivery')
  }

  /** Ids of open positions: matches for the user's preferences first, then the others by popularity. */
  find(filter: PositionFilter = {}, user?: User) {
    return this.ranked(user).filter(matchesFilter(filter)).map(({ id }) => id)
  }

  /**
   * Ids of open positions that match a search text. If none does, `ifNear` is true and the result has the closest
   * positions, if necessary from other cities.
   */
  search(keyWord: string, filter: PositionFilter = {}, user?: User) {
    const open = this.ranked(user)
    const results = searchPositions(keyWord, open.filter(matchesFilter(filter)))
    const { city = '', ...anywhere } = filter
    const { positions, ifNear } = results.positions.length ? results : searchPositions(`${city} ${keyWord}`, open.filter(matchesFilter(anywhere)))
    return { ids: positions.map(({ id }) => id), ifNear }
  }

  /** Whether there are positions that match the user's preferences, or the same work in other cities. */
  hasWanted(user?: User) {
    const preferences = user && this.services.users.jobInfo(user)
    if (!preferences)
      return { hasWanted: false, hasElsewhere: false }
    const names = preferences.preferenceJob.split(',').filter(Boolean)
    const { forOthers } = this.open()
    const hasWanted = forOthers.some(suitableFor(names, preferences))
    const steps = stepsFrom(names)
    const isOfThatType = suitableFor(names, { jobType: preferences.jobType })
    const isSameWork = (position: PositionFacts) => steps(position.jobThree) === 0 && isOfThatType(position)
    return { hasWanted, hasElsewhere: !hasWanted && forOthers.some(isSameWork) }
  }

  /** Open positions for similar work, or matches for the user if there is no position with this id. */
  similar(id: unknown, user?: User, limit = 10) {
    if (!this.records.get(id))
      return this.find({}, user).slice(0, limit).map(other => this.get(other, user))
    const position = this.get(id)
    const steps = stepsFrom([position.jobThree])
    return this.ranked(undefined, preferencesLike(position))
      .filter(other => other.id !== position.id && steps(other.jobThree) < 3)
      .slice(0, limit)
      .map(other => this.get(other.id, user))
  }

  /** The ids of open positions for these jobs that match the user's preferences and that they haven't applied for. */
  matchingIds(names: string[], user?: User, untried = this.untried(user)) {
    const suits = suitableFor(names, user && this.services.users.jobInfo(user))
    const isPastGraduation = !!user && this.isPastGraduation(user)
    return untried
      .filter(position => suits(position) && !(isPastGraduation && position.jobType === jobTypeCodes.campus))
      .map(({ id }) => id)
  }

  /** Whether the user left school or began to work years ago, and doesn't look for a graduate job. */
  private isPastGraduation(user: User) {
    const { resumes, store, users } = this.services
    const { identityType, jobType } = users.jobInfo(user) ?? {}
    const yearsAgo = (years: number) => String(store.now().getFullYear() - years)
    const isLongAgo = !!user.graduationYear && user.graduationYear < yearsAgo(1)
    // Older users often name no school, or study part-time. Graduates may have had jobs during their studies.
    const hasWorked = identityType !== identityTypes.student
      && resumes.ownEntries(user.onlineCvId, 'practice').some(job => isRegularJob(job) && !!job.startTime && job.startTime < yearsAgo(5))
    return jobType !== jobTypeCodes.campus && (isLongAgo || hasWorked)
  }

  /**
   * Open positions for these jobs: first those that match the user's preferences, then those in other cities. Without
   * `names`, the popular positions.
   */
  recommended(names: string[], user?: User, limit = 20) {
    const untried = this.untried(user)
    const fitting = names.length ? this.matchingIds(names, user, untried) : []
    const others = untried.filter(suitableFor(names)).map(({ id }) => id)
    return [...new Set([...fitting, ...others])].slice(0, limit).map(id => this.get(id, user))
  }

  private untried(user?: User) {
    const tried = new Set(user && this.applications.find({ userId: user.id }).map(({ companyJobsId }) => companyJobsId))
    const employers = this.employersOf(user)
    return this.ranked(user).filter(({ id, companyId }) => !tried.has(id) && !employers.includes(companyId))
  }

  /** The user's current employers: applications to several positions at once must not go there. */
  employersOf(user?: User) {
    if (!user)
      return []
    const employs = this.services.resumes.employerMatcher(user)
    return this.companies.find()
      .filter(({ companyName, companyNickName }) => employs(companyName, companyNickName))
      .map(({ id }) => id)
  }

  /** Cities with open positions, those with the most positions first. */
  cities() {
    return this.open().cities
  }

  /** The number of companies that are hiring, and of their positions. */
  hiringCounts() {
    const { companyNum, forOthers } = this.open()
    return { companyNum, positionNum: forOthers.length }
  }

  private ranked(user?: User, preferences: Preferences | undefined = user && this.services.users.jobInfo(user)) {
    const open = this.open()
    const isEmployed = !!user && this.services.users.jobInfo(user)?.identityType === identityTypes.employed
    const positions = isEmployed ? open.forOthers : open.forBeginners
    return preferences
      ? sortedByGrade(positions, gradeByPreferences(preferences)).map(({ position }) => position)
      : positions
  }

  private today = () => formatDate(this.services.store.now())

  /** Cached until the day is over, or a position or company changes. */
  private open = cached(() => [this.records.revision, this.companies.revision, this.today()], (): OpenPositions => {
    const companies = new Map(this.companies.find().map(company => [company.id, company]))
    const positions = this.records.find({ jobStatus: positionStates.open })
    const popular = positions
      .map(position => ({
        facts: searchFactsOf(position, companies.get(position.companyId)),
        views: this.viewsUntilYesterday(position),
        published: this.publicationTime(position),
      }))
      .sort(
        (a, b) =>
          b.views - a.views
          || (a.published < b.published ? 1 : a.published > b.published ? -1 : a.facts.id - b.facts.id),
      )
      .map(({ facts }) => facts)
    const inCity = new Map<string, number>()
    positions.forEach(({ workCity }) => inCity.set(workCity, (inCity.get(workCity) ?? 0) + 1))
    const first = (suits: (position: PositionFacts) => boolean) =>
      [...popular.filter(suits), ...popular.filter(position => !suits(position))]
    return {
      forOthers: first(({ jobType }) => jobType !== jobTypeCodes.campus),
      forBeginners: first(takesBeginners),
      cities: [...inCity.keys()].sort((a, b) => inCity.get(b)! - inCity.get(a)!),
      companyNum: new Set(positions.map(({ companyId }) => companyId)).size,
    }
  })

  /** A position by its id, also if it is closed. Throws if there is none. */
  get(id: unknown, user?: User): JobInfo {
    const position = this.records.get(id)
    if (!position)
      throw new Refusal('职位不存在或已下架', 404)
    return this.shown(position, user)
  }

  /** A position that the user has applied for or collected. If it was removed, returns a placeholder. */
  getOrPlaceholder(id: number, user?: User): JobInfo {
    return this.shown(this.records.get(id) ?? { ...removedPosition, id }, user)
  }

  company(id: unknown): CompanyEntity {
    const company = this.companies.get(id)
    if (!company)
      throw new Refusal('公司不存在或已下架', 404)
    return company
  }

  countView(id: number) {
    const position = this.records.get(id)!
    this.records.updateQuietly(position, {
      views: position.views + 1,
      viewsBefore: this.viewsUntilYesterday(position),
      viewsDay: this.today(),
    })
  }

  private viewsUntilYesterday({ views, viewsBefore = 0, viewsDay }: PositionWithViews) {
    return viewsDay === this.today() ? viewsBefore : views
  }

  /** Sample positions seem to be published again every three weeks, each on another day. */
  private publicationTime({ id, ifSample, gmtCreate }: Position) {
    if (!ifSample)
      return gmtCreate
    const created = parseLongDate(gmtCreate)
    const days = Math.floor((this.services.store.now().getTime() - created) / oneDay)
    return formatLongDate(addDays(new Date(created), days - (days + id * 8) % 21))
  }

  /** Whether the application reached the employer. If the mail didn't arrive, the user can apply again. */
  private hasReached(companyJobsId: number, { id: userId }: User) {
    return this.applications.find({ companyJobsId, userId }).some(({ deliveryStatus, messageId }) =>
      deliveryStatus || !this.services.outbox.deliveryErrorOf(messageId))
  }

  /** A position with its company, and with the numbers of applications and collections. */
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
      gmtPublish: this.publicationTime(position),
      collectNum: this.collected.count(id),
      deliveryNum: this.applications.count({ companyJobsId: id }),
      ifDelivery: !!user && this.hasReached(id, user),
      ifCollect: this.collected.has(user, id),
    }
  }
}
