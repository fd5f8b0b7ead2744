import type { Means } from '@domain/making'
import type { Stored } from '@domain/records'
import type { Provides } from '..'
import type { Records, Store } from '../../store'
import type { AiTaskTypes } from '../aiTasks'
import { Refusal } from '../../refusals'

type Work = keyof AiTaskTypes
type Student = Pick<Stored, 'id'>

/** So many of something a year that a partner school has bought for its students, and how many of them each may use. */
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

/** What schools pay for their students. */
export class SchoolRights {
  private rights: Records<SchoolRight>
  private uses: Records<SchoolRightUse>

  constructor(private store: Store) {
    this.rights = store.records('schoolRight')
    this.uses = store.records('schoolRightUse')
  }

  means(user: Student, work: Work): Pick<Means, 'ifSchoolEquity' | 'schoolEquityCanUse' | 'schoolEquityId'> {
    const right = this.of(user, work)
    return {
      ifSchoolEquity: !!right,
      schoolEquityCanUse: right ? this.state(right, user) : 1,
      schoolEquityId: right?.id ?? 0,
    }
  }

  /** Takes one of this year's, and answers by which it can be given back. */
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

  /** Of one who studies at several schools, that of the school that can still pay. */
  private of(user: Student, work: Work) {
    const schools = this.store.records('schoolStudent').find({ userId: user.id }).map(({ schoolId }) => schoolId)
    const rights = schools.length ? this.rights.find({ schoolId: schools, work }) : []
    return rights.find(right => this.state(right, user) === 1) ?? rights[0]
  }

  /** As `Means` has it: 1 can pay, 0 the student's share is used up, -1 the school's is. */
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
