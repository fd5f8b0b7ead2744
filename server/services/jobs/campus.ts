import type { CampusFilter } from '@domain/jobs/campus'
import type { CampusRecruitment, CompanyEntity, ListedCampus, Stored, StoredCampus, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatDate } from '@domain/dates'
import { deadlineType, freeCampusApplications, periodOf, takesApplications } from '@domain/jobs/campus'
import { campusIndustryOf } from '@domain/jobs/campusIndustry'
import { campusStates } from '@domain/jobs/states'
import { Refusal } from '../../refusals'
import { cached } from '../../utils/cache'
import { stepsFrom } from './match'

/** `ifTold` is 1 after users who follow the company's industry were notified of the recruitment. */
type CampusRecord = StoredCampus & { ifTold?: 1 }
interface CampusApplication extends Stored { userId: number, campusId: number, day: string }

declare module '../../store' {
  interface Kinds {
    campusRecruitment: CampusRecord
    campusDelivery: CampusApplication
  }
}

declare module '..' {
  interface Services { campus: Campus }
}

export const provides: Provides = { campus: services => new Campus(services) }

/** The fields by which campus recruitments are filtered. Small enough to keep in memory. */
type Facts = Pick<StoredCampus, 'id' | 'companyId' | 'gmtStart' | 'gmtEnd' | 'ifSample'> & {
  cities: string[]
  jobs: string[]
  industryId: number
  companyType: number
}
/** The state of a recruitment today, and its next date: the first or the last day for applications. */
interface DatedCampus { facts: Facts, type: ListedCampus['deadlineType'], date: string }

const byDate = (a: DatedCampus, b: DatedCampus) => a.date < b.date ? -1 : a.date > b.date ? 1 : a.facts.id - b.facts.id

/** Campus recruitments: the periods in which companies take applications from graduates. */
export class Campus {
  readonly records: Records<CampusRecord>
  private applications: Records<CampusApplication>

  constructor(private services: Pick<Services, 'positions' | 'store'>) {
    const { store } = services
    this.records = store.records('campusRecruitment')
    this.applications = store.records('campusDelivery')
  }

  /** The ids of matching recruitments: open ones by last day, then upcoming ones, then closed ones. */
  find({ ifDeadline = 0, industryId = '', companyTypeId = '', workCity = '', companyId = 0 }: CampusFilter) {
    const { open, closingSoon, upcoming } = campusStates
    const types: ListedCampus['deadlineType'][] | undefined
      = [undefined, [closingSoon], [open, closingSoon], [upcoming]][ifDeadline]
    return this.sorted()
      .filter(({ type, facts }) => (!types || types.includes(type))
        && (industryId === '' || facts.industryId === industryId)
        && (companyTypeId === '' || facts.companyType === companyTypeId)
        && (!companyId || facts.companyId === companyId)
        && (!workCity || facts.cities.some(city => ['全国', workCity].includes(city))))
      .map(({ facts }) => facts.id)
  }

  /** The ids of recruitments for a profession or a closely related one, without closed ones. */
  forJob(jobName: string) {
    const steps = stepsFrom([jobName])
    return this.sorted()
      .filter(({ type, facts }) => type !== campusStates.closed && facts.jobs.some(job => steps(job) < 2))
      .map(({ facts }) => facts.id)
  }

  /** Returns the recruitments that have opened since the last call. Sample recruitments that reopen aren't included. */
  takeNewlyOpened() {
    const news = this.records.find({ ifTold: null }).filter(({ id }) => this.takesApplications(id))
    news.forEach(record => this.records.updateQuietly(record, { ifTold: 1 }))
    return news.map(({ id }) => this.listed(id))
  }

  listed(id: number): ListedCampus {
    const record = this.records.get(id)!
    const { companyId, campusTitle, jobs, workCity, ifSample } = record
    return {
      id,
      companyId,
      campusTitle,
      jobs,
      workCity,
      ifSample,
      ...this.state(record),
      companyInfo: this.services.positions.companies.get(companyId),
    }
  }

  get(id: unknown): CampusRecruitment {
    const record = this.records.get(id)
    if (!record)
      throw new Refusal('校招信息不存在或已下架', 404)
    const listed = this.listed(record.id)
    return { ...record, ...listed, companyName: listed.companyInfo?.companyName ?? '' }
  }

  countView(id: number) {
    const record = this.records.get(id)
    if (record)
      this.records.updateQuietly(record, { views: record.views + 1 })
  }

  /** Whether the user may apply today. Applying again, or outside the period, doesn't count towards the daily limit. */
  mayApply(user: User, campusId = 0) {
    return (
      !!user.ifCourseMember
      || (!!campusId && !this.takesApplications(campusId))
      || !!this.applications.count({ userId: user.id, campusId })
      || this.applications.count({ userId: user.id, day: this.today() }) < freeCampusApplications
    )
  }

  recordApplication(user: User, campusId: number) {
    if (this.takesApplications(campusId) && !this.applications.count({ userId: user.id, campusId }))
      this.applications.insert({ userId: user.id, campusId, day: this.today() })
  }

  private takesApplications(id: unknown) {
    const record = this.records.get(id)
    return !!record && takesApplications(this.state(record).deadlineType)
  }

  private today() {
    return formatDate(this.services.store.now())
  }

  /** Period and state of a recruitment today. */
  private state(
    record: Pick<StoredCampus, 'gmtStart' | 'gmtEnd' | 'ifSample'>,
    now = this.services.store.now(),
    [today, inAWeek] = [now, addDays(now, 7)].map(formatDate),
  ) {
    const period = periodOf(record, now)
    return { ...period, deadlineType: deadlineType(period, today, inAWeek) }
  }

  private revisions = () => [this.records.revision, this.services.positions.companies.revision]

  /** All recruitments in order. Cached until a recruitment changes or the day is over. */
  private sorted = cached(() => [...this.revisions(), this.today()], () => {
    const now = this.services.store.now()
    const days = [now, addDays(now, 7)].map(formatDate)
    const [open, upcoming, ended]: DatedCampus[][] = [[], [], []]
    for (const facts of this.facts()) {
      const { gmtStart, gmtEnd, deadlineType: type } = this.state(facts, now, days)
      const group = type === campusStates.closed ? ended : type === campusStates.upcoming ? upcoming : open
      group.push({ facts, type, date: type === campusStates.upcoming ? gmtStart : gmtEnd || '9999' })
    }
    return [...open.sort(byDate), ...upcoming.sort(byDate), ...ended.sort(byDate).reverse()]
  })

  private facts = cached(this.revisions, () => {
    const companies = new Map(
      this.services.positions.companies.find().map((company): [number, CompanyEntity] => [company.id, company]),
    )
    return this.records.find().map(({ id, companyId, gmtStart, gmtEnd, ifSample, workCity, jobs }): Facts => {
      const { industryName = '', companyType = 0 } = companies.get(companyId) ?? {}
      return {
        id,
        companyId,
        gmtStart,
        gmtEnd,
        ifSample,
        cities: workCity.split(','),
        jobs: jobs.split(','),
        industryId: campusIndustryOf(industryName),
        companyType,
      }
    })
  })
}
