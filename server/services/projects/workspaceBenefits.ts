import type { Participation, ProjectClass } from '@domain/projects/workspace'
import type { Granted } from '@domain/records'
import type { Provides, Services } from '..'
import type { Programme } from './programmes'
import type { Place } from './workspaces'
import { oneDay, parseLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { lessonsOf } from '../courses/courses'
import { courseNamesIn } from './offers'

declare module '..' {
  interface Services { workspaceBenefits: WorkspaceBenefits }
}

export const provides: Provides = {
  workspaceBenefits: services => new WorkspaceBenefits(services),
}

/** Benefits that are used in the app, under the task that uses them. */
const usable = {
  性格测评: [5, 'personalityReport'],
  模拟面试: [19, 'mockInterview'],
  面试题预测: [20, 'interviewQuestions'],
} as const

/** Why what came with a project is gone. */
export const feeReturned = '所属项目已退费'

type Planned = Pick<Place, 'programme' | 'entry'>
type Given = Pick<Participation, 'rights' | 'granted' | 'courseOrders'>

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'coupons' | 'courses' | 'aiTasks' | 'memberships' | 'orders' | 'returns' | 'store'
>

/** What comes with a project or a camp beside its lessons, and goes when the fee goes back. */
export class WorkspaceBenefits {
  constructor(private services: Needed) {}

  give(user: { id: number }, group: ProjectClass, { programme, entry }: Planned): Given {
    const rights = programme.benefits.flatMap(({ kind, num }) => {
      const [taskId, work] = usable[kind as keyof typeof usable] ?? []
      return work ? [[taskId, this.services.aiTasks.grant(user, work, num).id]] : []
    })
    return {
      rights: Object.fromEntries(rights),
      granted: this.giveMemberships(user, group, programme),
      // What a camp holds has come with its payment.
      courseOrders: entry.orderId ? [] : this.giveCourses(user, { programme, entry }),
    }
  }

  private giveMemberships(user: { id: number }, { gmtStart }: ProjectClass, { benefits }: Programme): Granted {
    const days = (name: string) => benefits.find(({ kind }) => kind === name)?.num
    const [resume, job] = [days('简历会员'), days('求职会员')]
    // A camp's homework asks for two resumes, also of those who have paid months before.
    const early = Math.ceil((parseLongDate(`${gmtStart} 00:00:00`) - this.services.store.now().getTime()) / oneDay)
    return {
      ...resume && this.services.memberships.giveResume(user, { days: resume + Math.max(early, 0) }),
      ...job && this.services.memberships.giveJob(user, { days: job }),
    }
  }

  /** Also to whoever has one already: they may give back what that came with. */
  private giveCourses(user: { id: number }, planned: Planned) {
    return this.coursesOf(planned)
      .map(({ id: goodsId, courseName: goodsName, price }) => {
        const goods = { orderType: orderTypes.course, goodsId, goodsName, orderFee: price * 100 }
        const { id } = this.services.orders.include(user, goods)
        this.services.courses.open(user, goodsId, id)
        return id
      })
  }

  /** As far as it wasn't used. */
  takeBack({ userId, rights, granted, couponId = 0, courseOrders }: Participation) {
    Object.values(rights).forEach(id => this.services.aiTasks.takeBack(id))
    this.services.memberships.takeBack({ id: userId }, granted ?? {}, feeReturned)
    // Some were given one for a question to a tutor.
    this.services.coupons.records.find({ id: couponId }).forEach(coupon => this.services.orders.withdraw(coupon))
    // Some may have been taken back before.
    this.services.orders.records
      .find({ id: courseOrders, status: 1 })
      .forEach(order => this.services.returns.refund(order, feeReturned))
  }

  /** How often what a task uses was had, and how often it can be in all; nothing where it doesn't come with it. */
  uses({ participation: { rights }, programme }: Place, taskId: number): [used: number, all: number] | undefined {
    const num = programme.benefits.find(({ kind }) => usable[kind as keyof typeof usable]?.[0] === taskId)?.num
    // Some began before it came with the project.
    return num && rights[taskId] ? [num - this.services.aiTasks.timesLeft(rights[taskId]), num] : undefined
  }

  private coursesOf({ programme, entry }: Planned) {
    const courseName = [...programme.benefits.map(({ name }) => name), ...courseNamesIn(entry.contents)]
    return this.services.courses.records.find({ courseName })
  }

  /** How many lessons its courses have that somebody hasn't seen yet, and how many they have. */
  lessons({ participation: { userId }, ...planned }: Place): [left: number, done: number] | undefined {
    const courses = this.coursesOf(planned)
    const all = courses.reduce((sum, course) => sum + lessonsOf(course).length, 0)
    const seen = courses.reduce((sum, { id }) => sum + this.seen(userId, id), 0)
    return all ? [all - seen, seen] : undefined
  }

  shownCourses({ participation: { userId }, ...planned }: Place) {
    return this.coursesOf(planned).map(course => ({
      ...this.services.courses.shown(course),
      ...this.services.courses.evaluation({ id: userId }, course.id),
      ifOpen: 1 as const,
      viewedNum: this.seen(userId, course.id),
    }))
  }

  private seen(userId: number, courseId: number) {
    return this.services.courses.studies.first({ userId, courseId })?.viewed.length ?? 0
  }
}
