import type { CampusFilter } from '@domain/jobs/campus'
import type { CampusRecruitment, CompanyEntity, ListedCampus, Stored, StoredCampus, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { addDays, formatDate } from '@domain/dates'
import { deadlineType, freeCampusApplications, periodOf } from '@domain/jobs/campus'
import { campusIndustryOf } from '@domain/jobs/campusIndustry'
import { cached } from '../../cache'
import { Refusal } from '../../refusals'
import { stepsFrom } from './match'

/** `ifTold`: whoever follows its industry has heard of it. */
type Kept = StoredCampus & { ifTold?: 1 }
interface CampusDelivery extends Stored { userId: number, campusId: number, day: string }

declare module '../../store' {
  interface Kinds {
    campusRecruitment: Kept
    campusDelivery: CampusDelivery
  }
}

declare module '..' {
  interface Services { campus: Campus }
}

export const provides: Provides = { campus: services => new Campus(services) }

/** What the calendar is narrowed down by: far less than the whole records. */
type Facts = Pick<StoredCampus, 'id' | 'companyId' | 'gmtStart' | 'gmtEnd' | 'ifSample'> & {
  cities: string[]
  jobs: string[]
  industryId: number
  companyType: number
}
/** Where it stands on a day, and the date that matters next: its end, or its beginning while that is ahead. */
interface Dated { facts: Facts, type: ListedCampus['deadlineType'], date: string }

const byDate = (a: Dated, b: Dated) => a.date < b.date ? -1 : a.date > b.date ? 1 : a.facts.id - b.facts.id

/** Campus recruitments: when companies take the applications of those who finish their studies. */
export class Campus {
  readonly records: Records<Kept>
  private deliveries: Records<CampusDelivery>

  constructor(private services: Pick<Services, 'jobs' | 'store'>) {
    const { store } = services
    this.records = store.records('campusRecruitment')
    this.deliveries = store.records('campusDelivery')
  }

  /** The ids of those that fit: what closes first comes first, then what is yet to begin, then what has ended. */
  find({ ifDeadline = 0, industryId = '', companyTypeId = '', workCity = '', companyId = 0 }: CampusFilter) {
    const types = [undefined, [1], [0, 1], [2]][ifDeadline]
    return this.rows()
      .filter(({ type, facts }) => (!types || types.includes(type))
        && (industryId === '' || facts.industryId === industryId)
        && (companyTypeId === '' || facts.companyType === companyTypeId)
        && (!companyId || facts.companyId === companyId)
        && (!workCity || facts.cities.some(city => ['全国', workCity].includes(city))))
      .map(({ facts }) => facts.id)
  }

  /** The ids of those, not yet over, that look for people of a profession or the closest ones. */
  lookingFor(jobName: string) {
    const steps = stepsFrom([jobName])
    return this.rows()
      .filter(({ type, facts }) => type !== -1 && facts.jobs.some(job => steps(job) < 2))
      .map(({ facts }) => facts.id)
  }

  /** Those that take applications by now, each once in its life: examples that come back are no news. */
  takeNews() {
    const news = this.records.find({ ifTold: null }).filter(({ id }) => this.takesApplications(id))
    news.forEach(record => this.records.note(record, { ifTold: 1 }))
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
      companyInfo: this.services.jobs.companies.get(companyId),
    }
  }

  get(id: unknown): CampusRecruitment {
    const record = this.records.get(id)
    if (!record)
      throw new Refusal('校招信息不存在或已下架', 404)
    const listed = this.listed(record.id)
    return { ...record, ...listed, companyName: listed.companyInfo?.companyName ?? '' }
  }

  read(id: number) {
    const record = this.records.get(id)
    if (record)
      this.records.note(record, { views: record.views + 1 })
  }

  /** Whether the user may apply to one more now. Coming back to one costs nothing, nor does one that takes none yet. */
  mayApply(user: User, campusId = 0) {
    return (
      !!user.ifCourseMember
      || (!!campusId && !this.takesApplications(campusId))
      || !!this.deliveries.count({ userId: user.id, campusId })
      || this.deliveries.count({ userId: user.id, day: this.today() }) < freeCampusApplications
    )
  }

  applied(user: User, campusId: number) {
    if (this.takesApplications(campusId) && !this.deliveries.count({ userId: user.id, campusId }))
      this.deliveries.insert({ userId: user.id, campusId, day: this.today() })
  }

  private takesApplications(id: unknown) {
    const record = this.records.get(id)
    return !!record && [0, 1].includes(this.state(record).deadlineType)
  }

  private today() {
    return formatDate(this.services.store.now())
  }

  /** When a recruitment runs, as it stands today. */
  private state(
    record: Pick<StoredCampus, 'gmtStart' | 'gmtEnd' | 'ifSample'>,
    now = this.services.store.now(),
    [today, inAWeek] = [now, addDays(now, 7)].map(formatDate),
  ) {
    const period = periodOf(record, now)
    return { ...period, deadlineType: deadlineType(period, today, inAWeek) }
  }

  private editions = () => [this.records.edition, this.services.jobs.companies.edition]

  /** All in the order of a day. */
  private rows = cached(() => [...this.editions(), this.today()], () => {
    const now = this.services.store.now()
    const days = [now, addDays(now, 7)].map(formatDate)
    const [open, coming, ended]: Dated[][] = [[], [], []]
    for (const facts of this.facts()) {
      const { gmtStart, gmtEnd, deadlineType: type } = this.state(facts, now, days)
      const group = type === -1 ? ended : type === 2 ? coming : open
      group.push({ facts, type, date: type === 2 ? gmtStart : gmtEnd || '9999' })
    }
    return [...open.sort(byDate), ...coming.sort(byDate), ...ended.sort(byDate).reverse()]
  })

  private facts = cached(this.editions, () => {
    const companies = new Map(
      this.services.jobs.companies.find().map((company): [number, CompanyEntity] => [company.id, company]),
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
