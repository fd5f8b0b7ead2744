import type { CampusFilter } from '@domain/jobs/campus'
import type { CampusRecruitment, CompanyEntity, ListedCampus, Stored, StoredCampus, User } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Jobs } from './jobs'
import { addDays, formatDate } from '@domain/dates'
import { deadlineType, freeCampusApplications, periodOf } from '@domain/jobs/campus'
import { campusIndustryOf } from '@domain/jobs/campusIndustry'
import { Refusal } from '../../api'

interface CampusDelivery extends Stored { userId: number, campusId: number, day: string }

declare module '../../store' {
  interface Kinds {
    campusRecruitment: StoredCampus
    campusDelivery: CampusDelivery
  }
}

/** What the calendar is narrowed down by: far less than the whole records. */
interface Row { id: number, companyId: number, type: ListedCampus['deadlineType'], cities: string[], industryId: number, companyType: number }

/** Campus recruitments: when companies take the applications of those who finish their studies. */
export class Campus {
  readonly records: Records<StoredCampus>
  private deliveries: Records<CampusDelivery>
  /** A cache, good for a day, and as long as there are as many recruitments. */
  private calendar = { key: '', rows: [] as Row[] }

  constructor(private store: Store, private jobs: Jobs) {
    this.records = store.records('campusRecruitment')
    this.deliveries = store.records('campusDelivery')
  }

  /** The ids of those that fit: what closes first comes first, then what is yet to begin, then what has ended. */
  find({ ifDeadline = 0, industryId = '', companyTypeId = '', workCity = '', companyId = 0 }: CampusFilter) {
    const types = [undefined, [1], [0, 1], [2]][ifDeadline]
    return this.rows()
      .filter(row => (!types || types.includes(row.type))
        && (industryId === '' || row.industryId === industryId)
        && (companyTypeId === '' || row.companyType === companyTypeId)
        && (!companyId || row.companyId === companyId)
        && (!workCity || row.cities.includes(workCity)))
      .map(({ id }) => id)
  }

  listed(id: number): ListedCampus {
    const record = this.records.get(id)!
    const { companyId, campusTitle, jobs, workCity, ifSample } = record
    return { id, companyId, campusTitle, jobs, workCity, ifSample, ...this.state(record), companyInfo: this.jobs.companies.get(companyId) }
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

  /** Whether the user may apply to one more now. Coming back to one costs nothing. */
  mayApply(user: User, campusId: unknown) {
    return !!user.ifCourseMember || !!this.deliveries.count({ userId: user.id, campusId: campusId ?? 0 })
      || this.deliveries.count({ userId: user.id, day: this.today() }) < freeCampusApplications
  }

  applied(user: User, campusId: number) {
    if (!this.deliveries.count({ userId: user.id, campusId }))
      this.deliveries.insert({ userId: user.id, campusId, day: this.today() })
  }

  private today() {
    return formatDate(this.store.now())
  }

  /** When a recruitment runs, as it stands today. */
  private state(record: StoredCampus, now = this.store.now(), [today, inAWeek] = [now, addDays(now, 7)].map(formatDate)) {
    const period = periodOf(record, now)
    return { ...period, deadlineType: deadlineType(period, today, inAWeek) }
  }

  private rows() {
    const key = `${this.today()} ${this.records.count()}`
    if (this.calendar.key !== key) {
      const companies = new Map(this.jobs.companies.find().map((company): [number, CompanyEntity] => [company.id, company]))
      const now = this.store.now()
      const days = [now, addDays(now, 7)].map(formatDate)
      const rows = this.records.find().map((record) => {
        const { industryName = '', companyType = 0 } = companies.get(record.companyId) ?? {}
        const { gmtStart, gmtEnd, deadlineType: type } = this.state(record, now, days)
        // Each group by its own date: the next end, the next beginning, the latest end.
        const place = type === -1 ? `2${99_999_999 - Number(gmtEnd.replaceAll('-', ''))}` : type === 2 ? `1${gmtStart}` : `0${gmtEnd || '9999'}`
        return { id: record.id, companyId: record.companyId, type, place, cities: record.workCity.split(','), industryId: campusIndustryOf(industryName), companyType }
      })
      this.calendar = { key, rows: rows.sort((a, b) => a.place < b.place ? -1 : a.place > b.place ? 1 : a.id - b.id) }
    }
    return this.calendar.rows
  }
}
