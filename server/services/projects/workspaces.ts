import type { Participation, ProjectClass, ProjectType, Workspace } from '@domain/projects/workspace'
import type { JobTrainingCamp, User, VeltoProjectInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Programme } from './programmes'
import type { Entry } from './workspaceEntries'
import { formatLongDate } from '@domain/dates'
import { orderTypes } from '@domain/money/orders'
import { operator } from '@domain/operator'
import { stateOf } from '@domain/projects/workspace'
import { own, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds { participation: Participation }
}

declare module '..' {
  interface Services { workspaces: Workspaces }
}

export const provides: Provides = { workspaces: services => new Workspaces(services) }

/** How a workspace is named from outside, whatever led into it. */
interface Asked { projectType: ProjectType | string, applyId: unknown, applyNo: unknown }

/** One participation with all that it is worked out from. */
export interface Place {
  participation: Participation
  group: ProjectClass
  offered: VeltoProjectInfo | JobTrainingCamp
  programme: Programme
  entry: Entry
}

/** Benefits that are used in the app, under the task that uses them. */
export const usable = { 性格测评: [5, 'personalityReport'], 模拟面试: [19, 'mockInterview'] } as const

/** The one service of tutors that a coupon pays for. */
export const freeQuestion = '图文咨询'

/** Camps are for grown-ups. */
const crowdOf = (offered: Place['offered']) => 'projectCrowd' in offered ? offered.projectCrowd : 0

/**
 * Who takes part in which project, and what is planned there. Whoever comes by whatever way gets the same workspace.
 */
export class Workspaces {
  readonly records: Records<Participation>

  constructor(private house: Services) {
    const { projectApplications, store } = house
    this.records = store.records('participation')
    projectApplications.openWorkspace = ({ userId, id, applyNo }) =>
      void this.enter({ id: userId }, { projectType: 0, applyId: id, applyNo })
    projectApplications.closeWorkspace = ({ userId, id }) =>
      this.records.find({ userId, projectType: 0, sourceId: id }).forEach(one => this.end(one))
  }

  /** Opens a workspace by the way in that the user has; the first time all comes that belongs to it. */
  enter(user: { id: number }, { projectType, applyId, applyNo }: Asked): Place {
    const type = Number(projectType) as ProjectType
    const entry = this.house.workspaceEntries.find(user, type, applyId, applyNo)
    const participation
      = this.records.first({ userId: user.id, projectType: type, sourceId: entry.sourceId })
        ?? this.begin(user, type, entry)
    return this.place(participation, entry)
  }

  /** The same for the pages of its tasks. */
  of(linkId: unknown, user: { id: number }): Place {
    const participation = own(this.records.get(linkId), user)
    return this.place(participation, this.house.workspaceEntries.of(participation, user))
  }

  private place(participation: Participation, entry: Entry): Place {
    const { projectClasses } = this.house
    const group = projectClasses.records.get(participation.classId)!
    const offered = projectClasses.offered(group.offer)
    return { participation, group, offered, programme: projectClasses.programme(group), entry }
  }

  /** What comes with it to be watched, used and ordered. */
  courseNames({ programme, entry }: Pick<Place, 'programme' | 'entry'>) {
    return [
      ...programme.benefits.map(({ name }) => name),
      ...entry.contents.flatMap(content => [...content.matchAll(/《(.+?)》/g)].map(([, name]) => name)),
    ]
  }

  private begin(user: { id: number }, projectType: ProjectType, entry: Entry) {
    const { courses, makings, orders, projectClasses } = this.house
    const { sourceId, offer, gmtStart, userName } = entry
    const group = projectClasses.beginning(offer, gmtStart || projectClasses.nextStart(offer))
    const programme = projectClasses.programme(group)
    const rights = programme.benefits.flatMap(({ kind, num }) => {
      const [taskId, work] = usable[kind as keyof typeof usable] ?? []
      return work ? [[taskId, makings.grant(user, work, num).id]] : []
    })
    // What a camp holds has come with its payment.
    const included = entry.orderId
      ? []
      : courses.records.find({ courseName: this.courseNames({ programme, entry }) })
    const courseOrders = included
      .filter(({ id }) => !courses.right({ ...user, ifCourseMember: 0 }, id))
      .map(({ id: goodsId, courseName: goodsName, price }) => {
        const { id } = orders.include(user, {
          orderType: orderTypes.course,
          goodsId,
          goodsName,
          orderFee: price * 100,
        })
        courses.open(user, goodsId, id)
        return id
      })
    return this.records.insert({
      userId: user.id,
      projectType,
      sourceId,
      classId: group.id,
      // A camp asks for the name: the one of an earlier certificate stands there already.
      userName: userName || (this.records.first({ userId: user.id, ifConfirm: 1 }, { latestFirst: true })?.userName ?? ''),
      ifConfirm: userName ? 1 : 0,
      // A pupil's guardian has signed already.
      ifAgreement: crowdOf(projectClasses.offered(offer)),
      rights: Object.fromEntries(rights),
      courseOrders,
      couponId: programme.benefits.some(({ name }) => name === freeQuestion) ? this.giveQuestion(user, group) : 0,
    })
  }

  /** What came with it goes, as far as it wasn't used. */
  private end({ id, userId, rights, couponId, courseOrders }: Participation) {
    const { certificates, coupons, makings, orders } = this.house
    certificates.takeBack(id)
    Object.values(usable).forEach(([taskId, work]) =>
      makings.takeBack({ id: userId }, work, makings.timesLeft(rights[taskId])),
    )
    coupons.records.remove({ id: couponId, status: 0 })
    courseOrders.forEach(order => orders.refund({ id: order }, '所属项目已退费'))
    this.records.update(id, { rights: {}, couponId: 0, courseOrders: [] })
  }

  /**
   * A text question is asked of a tutor whom the user chooses: a coupon pays for any of them, until a month after the
   * end.
   */
  private giveQuestion(user: { id: number }, { gmtEnd }: ProjectClass) {
    const { market, projectClasses } = this.house
    const coupons = Math.max(
      ...market.offers.find({ serviceType: 2 }).map(({ tutorServicePrice }) => tutorServicePrice),
    )
    const offer = {
      name: '项目赠送·图文咨询券',
      couponsType: 2,
      coupons,
      fullAmount: 0,
      maxAmount: 0,
      applianceType: 2,
    } as const
    return this.house.coupons.give(user, offer, {
      gmtOverdue: `${projectClasses.day({ gmtStart: gmtEnd }, 31)} 23:59:59`,
    }).id
  }

  /** Everybody in a class. */
  members({ id: classId }: ProjectClass) {
    return this.records.find({ classId })
  }

  /** A lesson for those who have to do with it: its class, and the tutor who gives it. */
  lesson(id: number, user: { id: number }) {
    const { projectClasses } = this.house
    const group = projectClasses.records.get(Math.floor(id / 1000))
    const lesson = group && projectClasses.lessons(group).find(one => one.id === id)
    if (!lesson)
      throw new Refusal('课程不存在或已取消', 404)
    const tutor = projectClasses.tutorOf(group)
    const participation = this.records.first({ classId: group.id, userId: user.id }, { latestFirst: true })
    return {
      group,
      lesson,
      tutor,
      isTutor: !!tutor?.userId && tutor.userId === user.id,
      place: participation && this.of(participation.id, user),
    }
  }

  /** All lessons that somebody attends, or gives. */
  schedule(user: { id: number }) {
    const { camps, projectClasses, tutors } = this.house
    const attended = this.records
      .find({ userId: user.id })
      .filter(one => this.isOpen(one, user))
      .map(({ classId }) => classId)
    const name = tutors.of(user)?.tutorNameEn
    const camped = name ? camps.records.find().filter(({ tutorNames }) => tutorNames[0] === name) : []
    const led = camped.flatMap(({ id }) => projectClasses.records.find({ offer: `camp-${id}` })).map(({ id }) => id)
    return [...new Set([...attended, ...led])].flatMap(id => projectClasses.lessons(projectClasses.records.get(id)!))
  }

  private isOpen(participation: Participation, user: { id: number }) {
    try {
      return !!this.house.workspaceEntries.of(participation, user)
    }
    catch (fault) {
      if (fault instanceof Refusal)
        return false
      throw fault
    }
  }

  /** What the user has written about the project. */
  reflection({ userId, id: linkApplyId }: Participation) {
    return this.house.articles.records.first({ userId, from: 2, linkApplyId, linkId: 0 }, { latestFirst: true })
  }

  /** Registers that somebody has finished: their certificate can be looked up from now on. */
  certify({ participation, entry }: Place, { userName, organiser, projectName, gmtStart, gmtEnd }: Workspace) {
    return this.house.certificates.give(participation.id, {
      userName,
      idCard: entry.idCard,
      employer: organiser || operator.company,
      projectName,
      gmtStart,
      gmtEnd,
    })
  }

  shown(
    { participation, group, offered, programme, entry }: Place,
    { email = '' }: Pick<User, 'email'>,
    practiceLeft: number,
  ): Workspace {
    const { id: linkId, projectType, userName, ifConfirm, ifAgreement } = participation
    const { gmtStart, gmtEnd } = group
    const article = this.reflection(participation)
    const told = this.house.articles.records.first({ title: programme.reflection, status: 1 })
    return {
      linkId,
      projectType,
      userName,
      ifConfirm,
      ifAgreement,
      gmtStart,
      gmtEnd,
      projectName: offered.projectName,
      projectCoverImg: offered.projectCoverImg,
      answerer: programme.answerer,
      organiser: 'organiser' in offered ? offered.organiser : '',
      projectCrowd: crowdOf(offered),
      email: entry.email || email,
      ifEnd: stateOf(group, formatLongDate(this.house.store.now())),
      contents: entry.contents,
      articleInfo: article ? { id: article.id, status: article.status } : null,
      toldBefore: told ? { id: told.id, title: told.title } : null,
      practiceLeft,
    }
  }
}
