import type { PaymentOptions } from '@domain/aiPayment'
import type { Stored } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { AiTaskTypes } from '../aiTasks'
import { Refusal } from '../../refusals'

type Work = keyof AiTaskTypes
type Student = Pick<Stored, 'id'>

/** AI services that a school pays for: how many per year in total, and per student. */
interface SchoolRight extends Stored { schoolId: number, work: Work, perYear: number, perStudent: number }
interface SchoolRightUse extends Stored { rightId: number, userId: number, year: number }

declare module '../../store' {
  interface Kinds {
    schoolRight: SchoolRight
    schoolRightUse: SchoolRightUse
  }
}
declare module '..' {
  interface Services { schoolRights: SchoolRights }
}

export const provides: Provides = { schoolRights: ({ store }) => new SchoolRights(store) }

/** AI services that students can use at the expense of their school. */
export class SchoolRights {
  private rights: Records<SchoolRight>
  private uses: Records<SchoolRightUse>

  constructor(private store: Store) {
    this.rights = store.records('schoolRight')
    this.uses = store.records('schoolRightUse')
  }

  paymentOptions(user: Student, work: Work): Pick<PaymentOptions, 'ifSchoolEquity' | 'schoolEquityCanUse' | 'schoolEquityId'> {
    const right = this.of(user, work)
    return {
      ifSchoolEquity: !!right,
      schoolEquityCanUse: right ? this.state(right, user) : 1,
      schoolEquityId: right?.id ?? 0,
    }
  }

  /** Uses the service once, and returns an id with which `giveBack` undoes this. */
  use(user: Student, work: Work) {
    const right = this.of(user, work)
    if (!right)
      throw new Refusal('你的学校还没有开通这项权益', 403)
    const state = this.state(right, user)
    if (state < 1)
      throw new Refusal(state ? '本年学校采购数量已达上限，请用其他方式支付' : '本年个人使用数量已达学校设置上限，请用其他方式支付', 409)
    return this.uses.insert({ rightId: right.id, userId: user.id, year: this.year() }).id
  }

  giveBack(useId: number) {
    this.uses.remove({ id: useId })
  }

  /** The user's right to a service. If the user studies at several schools, a right that isn't used up is preferred. */
  private of(user: Student, work: Work) {
    const schools = this.store.records('schoolStudent').find({ userId: user.id }).map(({ schoolId }) => schoolId)
    const rights = schools.length ? this.rights.find({ schoolId: schools, work }) : []
    return rights.find(right => this.state(right, user) === 1) ?? rights[0]
  }

  /** As in `PaymentOptions`: 1 usable, 0 used up by this student, -1 used up by the school. */
  private state({ id, perYear, perStudent }: SchoolRight, user: Student) {
    const year = this.year()
    if (this.uses.count({ rightId: id, year }) >= perYear)
      return -1
    return this.uses.count({ rightId: id, year, userId: user.id }) >= perStudent ? 0 : 1
  }

  private year() {
    return this.store.now().getFullYear()
  }
}
