import type { EducationEntry } from '@domain/projects/applications'
import type { ProjectClass, ProjectType } from '@domain/projects/workspace'
import type { Provides, Services } from '..'
import { orderTypes } from '@domain/money/orders'
import { own, Refusal } from '../../refusals'

declare module '..' {
  interface Services { workspaceEntries: WorkspaceEntries }
}

export const provides: Provides = {
  workspaceEntries: services => new WorkspaceEntries(services),
}

/** What a way in says of whoever came by it. */
export interface Entry {
  sourceId: number
  /** What the app names the workspace by, and what its questions are asked about: a term, a project, a package. */
  applyId: number
  termId: number
  education: EducationEntry[]
  offer: ProjectClass['offer']
  /** The first day; '' for the next one on which it begins. */
  gmtStart: string
  userName: string
  /** '' where nobody has asked for it. */
  idCard: string
  email: string
  contents: string[]
  /** The order that has brought its courses; 0 where they are still to come. */
  orderId: number
}

/** The projects and camps that sold programmes lead into, by `productType`. */
const carried: Record<number, string> = { 1: '校招冲刺营', 2: '睡前那半小时，手机放远一点' }

/** What leads into a workspace: an application that was admitted, a programme, or a camp that was paid. */
export class WorkspaceEntries {
  constructor(private services: Pick<Services, 'camps' | 'orders' | 'projectApplications' | 'projects' | 'store'>) {}

  /** As it is named from outside. */
  find(user: { id: number }, projectType: unknown, applyId: unknown, applyNo: unknown): Entry {
    const way = this.ways[Number(projectType) as ProjectType]
    if (!way)
      throw new Refusal('内容不存在或已删除', 404)
    return way(user, { applyId, applyNo })
  }

  /** The one by which somebody has come before. */
  of({ projectType, sourceId }: { projectType: ProjectType, sourceId: number }, user: { id: number }) {
    return this.ways[projectType](user, { applyId: 0, applyNo: '', sourceId })
  }

  /** Each way in answers its own user alone, and only as long as it is open: whoever got their money back is out. */
  private ways: Record<
    ProjectType,
    (user: { id: number }, asked: { applyId: unknown, applyNo: unknown, sourceId?: number }) => Entry
  > = {
    0: (user, { applyId, sourceId }) => {
      const { applied, application } = this.services.projectApplications.admission(sourceId ?? applyId, user)
      return {
        sourceId: applied.id,
        applyId: applied.id,
        termId: applied.termId,
        education: this.services.projectApplications.education.find({ applicationId: application.id }, { by: 'place' }),
        offer: `project-${applied.projectId}`,
        gmtStart: applied.gmtStart,
        userName: application.userName,
        idCard: application.idCard.toUpperCase(),
        email: application.email,
        contents: [],
        orderId: 0,
      }
    },
    1: (user, { applyNo, sourceId }) => {
      const products = this.services.store.records('salesProduct')
      const product = own(sourceId ? products.get(sourceId) : products.first({ projectId: String(applyNo) }), user)
      const projectName = carried[product.productType]
      const camp = this.services.camps.records.first({ projectName })
      const { id: projectId } = camp ?? this.services.projects.records.first({ projectName })!
      return {
        sourceId: product.id,
        applyId: projectId,
        termId: projectId,
        education: [],
        offer: `${camp ? 'camp' : 'project'}-${projectId}`,
        gmtStart: '',
        userName: '',
        idCard: '',
        email: '',
        contents: camp ? this.services.camps.packages.first({ campId: camp.id })!.contents : [],
        orderId: 0,
      }
    },
    2: (user, { applyNo, sourceId }) => {
      const order = sourceId
        ? own(this.services.orders.records.get(sourceId), user)
        : this.services.orders.get(String(applyNo), user)
      if (order.orderType !== orderTypes.camp)
        throw new Refusal('训练营不存在或已结束', 404)
      if (order.status !== 1)
        throw new Refusal(order.status === -2 ? '已经退款，不再参加这个训练营' : '付款后才能进入训练营')
      const bought = this.services.camps.packages.get(order.goodsId)!
      return {
        sourceId: order.id,
        applyId: bought.id,
        termId: bought.id,
        education: [],
        offer: `camp-${bought.campId}`,
        gmtStart: this.services.camps.firstDayOf(order),
        userName: '',
        idCard: '',
        email: '',
        contents: this.services.camps.contentsOf(bought),
        orderId: order.id,
      }
    },
  }
}
