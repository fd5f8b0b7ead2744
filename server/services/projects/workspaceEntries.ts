import type { EducationEntry } from '@domain/projects/projectApplications'
import type { ProjectClass, ProjectType } from '@domain/projects/workspace'
import type { Provides, Services } from '..'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { projectTypes } from '@domain/projects/workspace'
import { Refusal, requireOwn } from '../../refusals'

declare module '..' {
  interface Services { workspaceEntries: WorkspaceEntries }
}

export const provides: Provides = {
  workspaceEntries: services => new WorkspaceEntries(services),
}

/** A participant's data, which depends on how they have joined. */
export interface WorkspaceEntry {
  sourceId: number
  /** The id in the addresses of pages. */
  applyId: number
  /**
   * The id that is stored with a participant's questions: of a project's term, of a sold project, or of a camp's
   * package.
   */
  termId: number
  education: EducationEntry[]
  offer: ProjectClass['offer']
  /** The first day of the project or camp. '' stands for the next day on which it can begin. */
  gmtStart: string
  userName: string
  /** The number of the identity card; '' if the application doesn't ask for it. */
  idCard: string
  email: string
  contents: string[]
  /** The id of the order that has already opened the included courses; 0 if none has. */
  orderId: number
}

/** The names of the projects and camps behind sold programmes, by `productType`. */
const projectNames: Record<number, string> = { 1: '校招冲刺营', 2: '睡前那半小时，手机放远一点' }

/** The ways to join a project or camp: an admitted application, a sold programme, or a paid camp. */
export class WorkspaceEntries {
  constructor(private services: Pick<Services, 'camps' | 'orders' | 'projectApplications' | 'projects' | 'store'>) {}

  /** Finds an entry by the ids in an address or a request. */
  find(user: { id: number }, projectType: unknown, applyId: unknown, applyNo: unknown): WorkspaceEntry {
    const enter = this.entryOf[Number(projectType) as ProjectType]
    if (!enter)
      throw new Refusal('内容不存在或已删除', 404)
    return enter(user, { applyId, applyNo })
  }

  /** The entry through which the user has joined this project or camp before. */
  of({ projectType, sourceId }: { projectType: ProjectType, sourceId: number }, user: { id: number }) {
    return this.entryOf[projectType](user, { applyId: 0, applyNo: '', sourceId })
  }

  /** Each function returns an entry of this user. It throws if the entry belongs to another user, or was refunded. */
  private entryOf: Record<
    ProjectType,
    (user: { id: number }, ids: { applyId: unknown, applyNo: unknown, sourceId?: number }) => WorkspaceEntry
  > = {
    [projectTypes.application]: (user, { applyId, sourceId }) => {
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
    [projectTypes.soldProgramme]: (user, { applyNo, sourceId }) => {
      const products = this.services.store.records('salesProduct')
      const found = sourceId ? products.get(sourceId) : products.first({ projectId: String(applyNo) })
      const product = requireOwn(found, user)
      const projectName = projectNames[product.productType]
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
    [projectTypes.camp]: (user, { applyNo, sourceId }) => {
      const order = sourceId
        ? requireOwn(this.services.orders.records.get(sourceId), user)
        : this.services.orders.get(String(applyNo), user)
      if (order.orderType !== orderTypes.camp)
        throw new Refusal('训练营不存在或已结束', 404)
      if (order.status !== orderStates.paid)
        throw new Refusal(order.status === orderStates.refunded ? '已经退款，不再参加这个训练营' : '付款后才能进入训练营')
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
