import type { Participation, ProjectClass } from '@domain/projects/workspace'
import type { GrantedItems } from '@domain/records'
import type { Provides, Services } from '..'
import type { Programme } from './programmes'
import type { Place } from './workspaces'
import { oneDay, parseLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { workspaceTaskIds } from '@domain/projects/workspace'
import { lessonsOf } from '../courses/courses'
import { courseNamesIn } from './offers'

declare module '..' {
  interface Services { workspaceBenefits: WorkspaceBenefits }
}

export const provides: Provides = {
  workspaceBenefits: services => new WorkspaceBenefits(services),
}

/** Benefits that can be used several times: the id of their task, and the AI service that it uses. */
const reusableBenefits = {
  性格测评: [workspaceTaskIds.personalityTest, 'personalityReport'],
  模拟面试: [workspaceTaskIds.mockInterviews, 'mockInterview'],
  面试题预测: [workspaceTaskIds.interviewQuestions, 'interviewQuestions'],
} as const

/** The reason that users see when included benefits are taken back. */
export const feeReturned = '所属项目已退费'

type PlannedBenefits = Pick<Place, 'programme' | 'entry'>
type GivenBenefits = Pick<Participation, 'rights' | 'granted' | 'courseOrders'>

type Dependencies = Pick<
  Services,
  | 'coupons' | 'courses' | 'aiTasks' | 'memberships' | 'orders' | 'orderRefunds' | 'store'
>

/** What a project or a camp includes besides its lessons. It is taken back when the fee is refunded. */
export class WorkspaceBenefits {
  constructor(private services: Dependencies) {}

  give(user: { id: number }, group: ProjectClass, { programme, entry }: PlannedBenefits): GivenBenefits {
    const rights = programme.benefits.flatMap(({ kind, num }) => {
      const [taskId, work] = reusableBenefits[kind as keyof typeof reusableBenefits] ?? []
      return work ? [[taskId, this.services.aiTasks.grant(user, work, num).id]] : []
    })
    return {
      rights: Object.fromEntries(rights),
      granted: this.giveMemberships(user, group, programme),
      // The courses of a camp were already opened at its payment.
      courseOrders: entry.orderId ? [] : this.giveCourses(user, { programme, entry }),
    }
  }

  private giveMemberships(user: { id: number }, { gmtStart }: ProjectClass, { benefits }: Programme): GrantedItems {
    const days = (name: string) => benefits.find(({ kind }) => kind === name)?.num
    const [resume, job] = [days('简历会员'), days('求职会员')]
    // The resume membership is needed for the homework, so it is extended by the days until the start.
    const early = Math.ceil((parseLongDate(`${gmtStart} 00:00:00`) - this.services.store.now().getTime()) / oneDay)
    return {
      ...resume && this.services.memberships.giveResume(user, { days: resume + Math.max(early, 0) }),
      ...job && this.services.memberships.giveJob(user, { days: job }),
    }
  }

  /**
   * Users get the included courses even if they have bought them before, since they could still return that purchase.
   */
  private giveCourses(user: { id: number }, planned: PlannedBenefits) {
    return this.coursesOf(planned)
      .map(({ id: goodsId, courseName: goodsName, price }) => {
        const goods = { orderType: orderTypes.course, goodsId, goodsName, orderFee: price * 100 }
        const { id } = this.services.orders.include(user, goods)
        this.services.courses.giveAccess(user, goodsId, id)
        return id
      })
  }

  /** Takes back the benefits that weren't used. */
  takeBack({ userId, rights, granted, couponId = 0, courseOrders }: Participation) {
    Object.values(rights).forEach(id => this.services.aiTasks.revokeUses(id))
    this.services.memberships.takeBack({ id: userId }, granted ?? {}, feeReturned)
    // Earlier versions included a coupon for a question to a tutor.
    this.services.coupons.records.find({ id: couponId }).forEach(coupon => this.services.orders.withdraw(coupon))
    // Some of the orders for included courses may already be refunded.
    this.services.orders.records
      .find({ id: courseOrders, status: orderStates.paid })
      .forEach(order => this.services.orderRefunds.refund(order, feeReturned))
  }

  /** How often a benefit was used, and how often it can be used in all; undefined if it isn't included. */
  countUses({ participation, programme }: Place, taskId: number): [used: number, total: number] | undefined {
    const { rights } = participation
    const taskOf = (kind: string) => reusableBenefits[kind as keyof typeof reusableBenefits]?.[0]
    const num = programme.benefits.find(({ kind }) => taskOf(kind) === taskId)?.num
    // Users who joined earlier may not have this benefit.
    return num && rights[taskId] ? [num - this.services.aiTasks.remainingUses(rights[taskId]), num] : undefined
  }

  private coursesOf({ programme, entry }: PlannedBenefits) {
    const courseName = [...programme.benefits.map(({ name }) => name), ...courseNamesIn(entry.contents)]
    return this.services.courses.records.find({ courseName })
  }

  /** How many lessons of the included courses the user hasn't watched yet, and how many they have watched. */
  countLessons({ participation: { userId }, ...planned }: Place): [left: number, done: number] | undefined {
    const courses = this.coursesOf(planned)
    const lessonCount = courses.reduce((sum, course) => sum + lessonsOf(course).length, 0)
    const watched = courses.reduce((sum, { id }) => sum + this.watchedLessons(userId, id), 0)
    return lessonCount ? [lessonCount - watched, watched] : undefined
  }

  shownCourses({ participation: { userId }, ...planned }: Place) {
    return this.coursesOf(planned).map(course => ({
      ...this.services.courses.shown(course),
      ...this.services.courses.orderToEvaluate({ id: userId }, course.id),
      ifOpen: 1 as const,
      viewedNum: this.watchedLessons(userId, course.id),
    }))
  }

  private watchedLessons(userId: number, courseId: number) {
    return this.services.courses.studies.first({ userId, courseId })?.viewed.length ?? 0
  }
}
