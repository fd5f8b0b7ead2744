import type { PromotedKind } from '@domain/promotion/items'
import type { Course, JobTrainingCamp, PromoteInfo, TutorInfo, User, VeltoProjectInfo } from '@domain/records'
import type { Provides, Services } from '..'
import { marked } from '@domain/marked'
import { orderTypes } from '@domain/money/orders'
import { jobMemberships, resumeMemberships } from '@domain/money/stores'
import { projectKinds } from '@domain/projects/kinds'
import { part, registration } from '@domain/promotion/commissions'
import { basePrice } from '@domain/tutors/fees'
import { Refusal } from '../../refusals'
import copywriting from './copywriting.md?raw'

declare module '..' {
  interface Services { promotedItems: PromotedItems }
}

export const provides: Provides = {
  promotedItems: services => new PromotedItems(services),
}

/** Ready lines for each kind; the first ones are for the app itself, and for all others. */
const texts = marked(copywriting, '#', '=')

/** Where it leads: a page with its query. */
type Lead = [page: string, query: Record<string, string | number>]
interface Item extends Omit<PromoteInfo, 'commission'> { orderType?: number, lead: Lead }

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'camps' | 'commissions' | 'courses' | 'projects' | 'promoters' | 'tutorMarket' | 'tutors'
>

/** What there is to recommend, at today's prices. */
export class PromotedItems {
  constructor(private services: Needed) {}

  private fixed(): Item[] {
    const lifetime = resumeMemberships.at(-1)!
    const quarter = jobMemberships[1]
    return [{
      id: 'app-1',
      promoteName: '和朋友一起写简历',
      subtitle: '注册就送7天简历会员',
      cover: 'course/group.svg',
      type: 4,
      price: 0,
      lead: ['user/inviteRegister', {}],
    }, {
      id: 'member-1',
      promoteName: lifetime.goodsName,
      subtitle: '翻译、模板、下载，一直都能用',
      cover: 'course/resume.svg',
      type: 1,
      price: lifetime.fee / 100,
      orderType: orderTypes.resumeMember,
      lead: ['user/member/member', {}],
    }, {
      id: 'jobMember-1',
      promoteName: quarter.goodsName,
      subtitle: '求职微课全部可以看',
      cover: 'course/interview.svg',
      type: 1,
      price: quarter.fee / 100,
      orderType: orderTypes.jobMember,
      lead: ['user/member/course', { goodsId: quarter.goodsId }],
    }]
  }

  private course = ({ id, courseName, subtitle, courseCoverImg, price }: Course): Item => ({
    id: `course-${id}`,
    promoteName: courseName,
    subtitle,
    cover: courseCoverImg,
    type: 2,
    price,
    orderType: orderTypes.course,
    lead: ['course/index', { courseId: id }],
  })

  private camp = (camp: JobTrainingCamp): Item => ({
    id: `camp-${camp.id}`,
    promoteName: camp.projectName,
    subtitle: camp.subtitle,
    cover: camp.projectCoverImg,
    type: 3,
    price: this.services.camps.listed(camp).price,
    orderType: orderTypes.camp,
    lead: ['project/index', { projectId: camp.id, projectType: 'camp' }],
  })

  private project = (project: VeltoProjectInfo): Item => {
    const { id, price } = this.services.projects.listed(project)
    const projectType = projectKinds.find(({ code }) => code === project.projectCategory)!.word
    return {
      id: `project-${id}`,
      promoteName: project.projectName,
      subtitle: project.organiser,
      cover: project.projectCoverImg,
      type: price ? 5 : 4,
      price,
      orderType: orderTypes.project,
      lead: ['project/index', { projectId: id, projectType }],
    }
  }

  private tutor = ({ id, tutorNameEn, job, photo }: Pick<TutorInfo, 'id' | 'tutorNameEn' | 'job' | 'photo'>): Item => ({
    id: `tutor-${id}`,
    promoteName: tutorNameEn,
    subtitle: job,
    cover: photo,
    type: 6,
    price: Math.min(...this.services.tutorMarket.offersOf({ id }).map(offer => basePrice(offer))),
    orderType: orderTypes.tutorService,
    lead: ['tutor/tutorDetails', { tutorId: id }],
  })

  private found(type: number): Item[] {
    const courses = () => this.services.courses.records.find().map(this.course)
    const camps = () => this.services.camps.records.find().map(this.camp)
    switch (type) {
      case 10: return [...this.fixed(), ...camps().slice(0, 2), ...courses().slice(0, 2)]
      case 12: return courses()
      case 13: return camps()
      case 14: return this.services.projects.records.find({ projectType: 0 }).map(this.project)
      case 15: return this.services.tutorMarket.search({}).tutors.slice(0, 30).map(this.tutor)
      default: return []
    }
  }

  private one(id: string): Item {
    const [kind, number] = id.split('-')
    const found: Partial<Record<string, () => Item | undefined>> = {
      course: () => this.course(this.services.courses.get(number)),
      camp: () => this.camp(this.services.camps.get(number)),
      project: () => this.project(this.services.projects.get(number)),
      tutor: () => [this.services.tutors.get(number)].flatMap(tutor => tutor ? this.tutor(tutor) : [])[0],
    }
    const item = Object.hasOwn(found, kind) ? found[kind]!() : this.fixed().find(one => one.id === id)
    if (!item)
      throw new Refusal('内容不存在或已下架', 404)
    return item
  }

  /** With what it brings to this user. */
  private shown(user: User, { lead: _, orderType, ...item }: Item): PromoteInfo {
    const commission = orderType === undefined
      ? this.services.promoters.model(user) === 2 ? registration.reward : 0
      : part(item.price * 100, this.services.commissions.share(user, orderType))
    return { ...item, commission }
  }

  list = (user: User, type: number) => this.found(type).map(item => this.shown(user, item))

  get = (user: User, id: string) => this.shown(user, this.one(id))

  /** What can be said beside its posters. */
  copywriting(id: string) {
    const { promoteName } = this.one(id)
    const ready = texts.find(({ fields: [kind] }) => kind === this.kind(id)) ?? texts[0]
    return ready.below('=').map(({ fields: [line] }) => ({ copywriting: line.replaceAll('{name}', promoteName) }))
  }

  kind = (id: string) => id.split('-')[0] as PromotedKind

  /** The user's own link: whoever buys, or registers, by it is theirs. */
  link(user: User, id: string, site: string) {
    const [page, query] = this.one(id).lead
    const by = page === 'user/inviteRegister' ? [['userId', user.userDesId]] : [['userId', user.id], ['shareLinkId', user.id]]
    const fields = [...Object.entries(query), ...by].map(([name, value]) => [String(name), String(value)])
    return `${site}/pages/${page}?${new URLSearchParams(fields)}`
  }
}
