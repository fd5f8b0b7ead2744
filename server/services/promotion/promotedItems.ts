/*
 * Brings the app's own products, courses, camps, projects and tutors into one common item shape,
 * from which come the lists, commissions, sample texts and links that a promoting user sees. An id
 * such as `course-12` ties the calls together: the part before the hyphen picks the builder and
 * the sample texts, the rest picks the record. Internal items also carry an order type and a
 * target page, which `shown` replaces by the user's commission before an item leaves the class.
 * Items are built anew for each call, so nothing has to be kept in step with the records.
 */
import type { PromotedKind } from '@domain/promotion/items'
import type { Course, JobTrainingCamp, PromoteInfo, TutorInfo, User, VeltoProjectInfo } from '@domain/records'
import type { Provides, Services } from '..'
import { orderTypes } from '@domain/money/orders'
import { jobMemberships, resumeMemberships } from '@domain/money/stores'
import { parseOutline } from '@domain/outline'
import { projectKinds } from '@domain/projects/kinds'
import { commissionInYuan, modelIds, registration } from '@domain/promotion/commissions'
import { promotedTypes, promotionTabs } from '@domain/promotion/items'
import { basePrice } from '@domain/tutors/fees'
import { Refusal } from '../../refusals'
import copywriting from './copywriting.md?raw'

declare module '..' {
  interface Services { promotedItems: PromotedItems }
}

export const provides: Provides = {
  promotedItems: services => new PromotedItems(services),
}

/** Sample texts for each kind of item. The first group is for the app itself, and the default for other kinds. */
const sampleTexts = parseOutline(copywriting, '#', '=')

/** The page that an item's link opens, and its query. */
type Target = [page: string, query: Record<string, string | number>]
/**
 * `commission` is left out because it depends on who is asking. Without an `orderType` there is no
 * purchase to take a share of, and `shown` falls back to the reward for registrations.
 */
interface Item extends Omit<PromoteInfo, 'commission'> { orderType?: number, target: Target }

type Dependencies = Pick<
  Services,
  | 'camps' | 'commissions' | 'courses' | 'projects' | 'promoters' | 'tutorMarket' | 'tutors'
>

/** Everything that can be promoted, with current prices. */
export class PromotedItems {
  constructor(private services: Dependencies) {}

  private ownProducts(): Item[] {
    // Both memberships are picked by position, so reordering or extending those lists changes what
    // is promoted here.
    const lifetime = resumeMemberships.at(-1)!
    const quarter = jobMemberships[1]
    // Fees are divided by 100 and `shown` multiplies prices by 100 again: a fee of 9900 becomes a
    // price of 99, and 9900 as the base of the commission.
    return [{
      id: 'app-1',
      promoteName: '和朋友一起写简历',
      subtitle: '注册就送7天简历会员',
      cover: 'course/group.svg',
      type: promotedTypes.free,
      price: 0,
      target: ['user/inviteRegister', {}],
    }, {
      id: 'member-1',
      promoteName: lifetime.goodsName,
      subtitle: '翻译、模板、下载，一直都能用',
      cover: 'course/resume.svg',
      type: promotedTypes.membership,
      price: lifetime.fee / 100,
      orderType: orderTypes.resumeMember,
      target: ['user/member/member', {}],
    }, {
      id: 'jobMember-1',
      promoteName: quarter.goodsName,
      subtitle: '求职微课全部可以看',
      cover: 'course/interview.svg',
      type: promotedTypes.membership,
      price: quarter.fee / 100,
      orderType: orderTypes.jobMember,
      target: ['user/member/course', { goodsId: quarter.goodsId }],
    }]
  }

  /**
   * The builders are arrow fields, so that they keep `this` when they are passed to `map` by name.
   */
  private course = ({ id, courseName, subtitle, courseCoverImg, price }: Course): Item => ({
    id: `course-${id}`,
    promoteName: courseName,
    subtitle,
    cover: courseCoverImg,
    type: promotedTypes.course,
    price,
    orderType: orderTypes.course,
    target: ['course/index', { courseId: id }],
  })

  private camp = (camp: JobTrainingCamp): Item => ({
    id: `camp-${camp.id}`,
    promoteName: camp.projectName,
    subtitle: camp.subtitle,
    cover: camp.projectCoverImg,
    type: promotedTypes.camp,
    price: this.services.camps.listed(camp).price,
    orderType: orderTypes.camp,
    target: ['project/index', { projectId: camp.id, projectType: 'camp' }],
  })

  /**
   * The project's category must occur in `projectKinds`, or reading `word` throws. A price of 0
   * changes the type to free, but the order type stays, so the commission still goes through the
   * rate.
   */
  private project = (project: VeltoProjectInfo): Item => {
    const { id, price } = this.services.projects.listed(project)
    const projectType = projectKinds.find(({ code }) => code === project.projectCategory)!.word
    return {
      id: `project-${id}`,
      promoteName: project.projectName,
      subtitle: project.organiser,
      cover: project.projectCoverImg,
      type: price ? promotedTypes.project : promotedTypes.free,
      price,
      orderType: orderTypes.project,
      target: ['project/index', { projectId: id, projectType }],
    }
  }

  /**
   * Takes just four fields, so that both search results and full records fit. The price is the
   * lowest base price among the offers: 300 and 200 give 200, from which the commission is
   * calculated too.
   */
  private tutor = ({ id, tutorNameEn, job, photo }: Pick<TutorInfo, 'id' | 'tutorNameEn' | 'job' | 'photo'>): Item => ({
    id: `tutor-${id}`,
    promoteName: tutorNameEn,
    subtitle: job,
    cover: photo,
    type: promotedTypes.tutor,
    price: Math.min(...this.services.tutorMarket.offersOf({ id }).map(offer => basePrice(offer))),
    orderType: orderTypes.tutorService,
    target: ['tutor/tutorDetails', { tutorId: id }],
  })

  /** The items on a tab of the promotion centre, by its id. */
  private sectionEntries(type: number): Item[] {
    // These are functions so that a tab reads only the records it shows.
    const courses = () => this.services.courses.records.find().map(this.course)
    const camps = () => this.services.camps.records.find().map(this.camp)
    switch (type) {
      case promotionTabs.selected: return [...this.ownProducts(), ...camps().slice(0, 2), ...courses().slice(0, 2)]
      case promotionTabs.courses: return courses()
      case promotionTabs.camps: return camps()
      // Only the list has this filter; `item` looks up a project by its id alone.
      case promotionTabs.projects: return this.services.projects.records.find({ projectType: 0 }).map(this.project)
      case promotionTabs.tutors: return this.services.tutorMarket.search({}).tutors.slice(0, 30).map(this.tutor)
      // An unknown tab is an empty list, not an error.
      default: return []
    }
  }

  private item(id: string): Item {
    const [kind, number] = id.split('-')
    // Kinds without a finder, such as `app` or `member`, are looked up among the own products by
    // their whole id.
    const finders: Partial<Record<string, () => Item | undefined>> = {
      course: () => this.course(this.services.courses.get(number)),
      camp: () => this.camp(this.services.camps.get(number)),
      project: () => this.project(this.services.projects.get(number)),
      // A missing tutor becomes undefined here, which leads to the 404 below.
      tutor: () => [this.services.tutors.get(number)].flatMap(tutor => tutor ? this.tutor(tutor) : [])[0],
    }
    // `hasOwn` keeps an id such as `constructor-1` from reaching a function that the object
    // inherits.
    const item = Object.hasOwn(finders, kind) ? finders[kind]!() : this.ownProducts().find(item => item.id === id)
    if (!item)
      throw new Refusal('内容不存在或已下架', 404)
    return item
  }

  /** An item with this user's commission for it. */
  private shown(user: User, { target: _, orderType, ...item }: Item): PromoteInfo {
    // No buyer is passed to `rate`, so a rate that depends on rank is the one for the next new
    // buyer: if three friends have paid this month, it is the rate for the fourth.
    const commission = orderType === undefined
      ? this.services.promoters.model(user) === modelIds.registrations ? registration.reward : 0
      : commissionInYuan(item.price * 100, this.services.commissions.rate(user, orderType))
    return { ...item, commission }
  }

  list = (user: User, type: number) => this.sectionEntries(type).map(item => this.shown(user, item))

  get = (user: User, id: string) => this.shown(user, this.item(id))

  /** Texts that the user can send with the poster. */
  copywriting(id: string) {
    // Building the item first means that an unknown id throws before any texts are chosen.
    const { promoteName } = this.item(id)
    const group = sampleTexts.find(({ fields: [kind] }) => kind === this.kind(id)) ?? sampleTexts[0]
    return group.below('=').map(({ fields: [line] }) => ({ copywriting: line.replaceAll('{name}', promoteName) }))
  }

  /**
   * The cast checks nothing: `abc-1` gives `abc`. Callers that need a real kind have to look up
   * the item first, as `itemPosters` does with `get`.
   */
  kind = (id: string) => id.split('-')[0] as PromotedKind

  /** A link that credits purchases and registrations to the user. */
  link(user: User, id: string, site: string) {
    const [page, query] = this.item(id).target
    // The registration page gets the user's `userDesId`, all other pages the plain id under two
    // names. User 7 promoting course 12 gets
    // `/pages/course/index?courseId=12&userId=7&shareLinkId=7` after the site.
    const referrer = page === 'user/inviteRegister'
      ? [['userId', user.userDesId]]
      : [['userId', user.id], ['shareLinkId', user.id]]
    const fields = [...Object.entries(query), ...referrer].map(([name, value]) => [String(name), String(value)])
    return `${site}/pages/${page}?${new URLSearchParams(fields)}`
  }
}
