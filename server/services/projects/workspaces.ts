import type { Participation, PracticeSubmit, ProjectClass, ProjectType, Workspace } from '@domain/projects/workspace'
import type { Flag, JobTrainingCamp, User, VeltoProjectInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Programme } from './programmes'
import type { WorkspaceEntry } from './workspaceEntries'
import { articleKinds } from '@domain/community/states'
import { formatLongDate } from '@domain/dates'
import { operator } from '@domain/operator'
import { projectStates } from '@domain/projects/projectApplications'
import { projectTypes, stateOf } from '@domain/projects/workspace'
import { orNotFound, Refusal } from '../../refusals'
import { classIdOf } from './projectClasses'

declare module '../../store' {
  interface Kinds { participation: Participation }
}

declare module '..' {
  interface Services { workspaces: Workspaces }
}

export const provides: Provides = {
  workspaces: services => new Workspaces(services),
}

/** How addresses and requests identify a workspace. */
interface WorkspaceIds { projectType: ProjectType | string, applyId: unknown, applyNo: unknown }

/** A participation with all data that belongs to it. */
export interface Place {
  participation: Participation
  group: ProjectClass
  projectOrCamp: VeltoProjectInfo | JobTrainingCamp
  programme: Programme
  entry: WorkspaceEntry
}

/** 1 for projects for school pupils. Camps are for adults. */
const crowdOf = (projectOrCamp: Place['projectOrCamp']) => 'projectCrowd' in projectOrCamp ? projectOrCamp.projectCrowd : 0

type Dependencies = Pick<
  Services,
  | 'articles' | 'camps' | 'certificates' | 'messages' | 'projectApplications' | 'projectClasses' | 'store'
  | 'workspaceBenefits' | 'workspaceEntries' | 'workspaceServices'
>

/** Who takes part in which project or camp. All ways to join lead to the same kind of workspace. */
export class Workspaces {
  readonly records: Records<Participation>

  constructor(private services: Dependencies) {
    const { store, projectApplications } = services
    this.records = store.records('participation')
    projectApplications.openWorkspace = ({ userId, id, applyNo }) =>
      void this.enter({ id: userId }, { projectType: projectTypes.application, applyId: id, applyNo })
    projectApplications.closeWorkspace = ({ userId, id }) =>
      this.leave({ userId, projectType: projectTypes.application, sourceId: id })
  }

  /** Opens a workspace that the user can enter. The first time, this creates the participation with its benefits. */
  enter(user: { id: number }, { projectType, applyId, applyNo }: WorkspaceIds): Place {
    const type = Number(projectType) as ProjectType
    const entry = this.services.workspaceEntries.find(user, type, applyId, applyNo)
    const participation
      = this.records.first({ userId: user.id, projectType: type, sourceId: entry.sourceId })
        ?? this.begin(user, type, entry)
    return this.place(participation, entry)
  }

  /** The workspace by the id of the participation, which the pages of tasks use. */
  of(linkId: unknown, user: { id: number }): Place {
    const participation = this.records.get(linkId)
    if (participation?.userId !== user.id)
      throw new Refusal('您没有参加这个项目，或者项目费已经退还', 404)
    return this.place(participation, this.services.workspaceEntries.of(participation, user))
  }

  /**
   * Finds a workspace by the id that is stored with a participant's questions: of a project's term, a sold project, or
   * a camp's package.
   */
  ofTerm(termId: number, projectType: ProjectType, user: { id: number }) {
    return orNotFound(this.accessibleTo(user, { projectType }).find(({ entry }) => entry.termId === termId))
  }

  /** The workspace that a new question is about. */
  ofQuestion(
    { projectType, linkId, termId }: { projectType: ProjectType, linkId: number, termId: number },
    user: { id: number },
  ) {
    const places = this.accessibleTo(user, { projectType })
    return orNotFound(places.find(({ entry, projectOrCamp }) => projectOrCamp.id === linkId && entry.termId === termId)
      ?? places.find(({ entry }) => entry.applyId === linkId))
  }

  /** The workspace by the `applyId` in the addresses of pages. */
  ofApplyId(applyId: number, projectType: ProjectType, user: { id: number }) {
    return orNotFound(this.accessibleTo(user, { projectType }).find(({ entry }) => entry.applyId === applyId))
  }

  /** The workspace of the camp that was bought with this order. */
  ofOrder(orderId: number, user: { id: number }) {
    return this.of(this.records.first({ userId: user.id, projectType: projectTypes.camp, sourceId: orderId })?.id, user)
  }

  /** All workspaces that the user can still enter. */
  private accessibleTo(user: { id: number }, where: { projectType?: ProjectType } = {}) {
    return this.records.find({ userId: user.id, ...where }, { latestFirst: true }).flatMap((participation) => {
      try {
        return this.place(participation, this.services.workspaceEntries.of(participation, user))
      }
      catch (error) {
        if (error instanceof Refusal)
          return []
        throw error
      }
    })
  }

  /** Checks a tutor's order before its payment, because included services may have been used on another device. */
  checkIncluded(tutorOrderId: number, user: { id: number }) {
    const part = this.services.workspaceServices.partOf(tutorOrderId)
    if (part)
      this.services.workspaceServices.checkLeft(this.of(part.participationId, user), part.name)
  }

  private place(participation: Participation, entry: WorkspaceEntry): Place {
    const group = this.services.projectClasses.records.get(participation.classId)!
    const projectOrCamp = this.services.projectClasses.projectOrCamp(group.offer)
    return { participation, group, projectOrCamp, programme: this.services.projectClasses.programme(group), entry }
  }

  private begin(user: { id: number }, projectType: ProjectType, entry: WorkspaceEntry) {
    const { sourceId, offer, gmtStart, userName } = entry
    const group = this.services.projectClasses.startingOn(
      offer,
      gmtStart || this.services.projectClasses.nextStart(offer),
    )
    // The user may already take part with a smaller package of the same camp.
    const before = this.records.first({ userId: user.id, classId: group.id })
    const confirmed = this.confirmedBy(user)
    const confirmedHere = confirmed
      .find(({ classId }) => this.services.projectClasses.records.get(classId)!.offer === offer)
    return this.records.insert({
      userId: user.id,
      projectType,
      sourceId,
      classId: group.id,
      // A camp asks only once for the name on the certificate, even if the user buys several packages. Other camps
      // suggest the name that the user has confirmed before.
      userName: userName || ((confirmedHere ?? confirmed[0])?.userName ?? ''),
      ifConfirm: userName || confirmedHere ? 1 : 0,
      // A pupil's guardian has already signed the contract.
      ifAgreement: before?.ifAgreement ?? crowdOf(this.services.projectClasses.projectOrCamp(offer)),
      ifSibling: !projectType && this.hadSibling(user, entry) ? 1 : 0,
      ...this.services.workspaceBenefits.give(user, group, {
        programme: this.services.projectClasses.programme(group),
        entry,
      }),
    })
  }

  /** Whether the account has also applied for a sibling in this term, even if that application was refunded since. */
  private hadSibling({ id: userId }: { id: number }, { termId, userName }: WorkspaceEntry) {
    const { applied, records } = this.services.projectApplications
    const places = applied.find({ userId, termId, state: [projectStates.admitted, projectStates.refunded] })
    return places.some(({ applicationId }) => records.get(applicationId)!.userName !== userName)
  }

  /**
   * The user's participations with a confirmed name, the latest first. Those in projects for pupils are left out, as
   * they may have the name of a child.
   */
  private confirmedBy({ id: userId }: { id: number }) {
    const { projectClasses } = this.services
    return this.records
      .find({ userId, ifConfirm: 1 }, { latestFirst: true })
      .filter(({ classId }) => !crowdOf(projectClasses.projectOrCamp(projectClasses.records.get(classId)!.offer)))
  }

  /** This participation, and the same user's others in any term of the same camp or project. */
  inSameCamp({ userId, classId, projectType }: Participation) {
    const classes = this.services.projectClasses.records
    const sameOffer = classes.find({ offer: classes.get(classId)!.offer }).map(({ id }) => id)
    return this.records.find({ userId, classId: sameOffer, projectType })
  }

  /** Corrects the name on the certificate, even if it was already issued, and in all orders of the same camp. */
  rename(participation: Participation, userName: string) {
    for (const { id } of this.inSameCamp(participation).filter(other => other.userName === participation.userName)) {
      this.records.update(id, { userName })
      this.services.certificates.rename(id, userName)
    }
  }

  /** Ends a participation after a refund. The user gets links to their homework, which they can still read. */
  leave(entry: Pick<Participation, 'userId' | 'projectType' | 'sourceId'>) {
    const { userId } = entry
    const written = this.services.store.records('practiceSubmit').find({ userId }).filter(this.isStillMember)
    for (const participation of this.records.find(entry)) {
      this.services.certificates.takeBack(participation.id)
      this.services.workspaceBenefits.takeBack(participation)
      this.services.workspaceServices.takeBack(participation)
      this.records.remove({ id: participation.id })
    }
    for (const { id, practiceId } of written.filter(submit => !this.isStillMember(submit))) {
      const { projectName, practice } = this.services.projectClasses.practice(practiceId)
      const page = `/pages/projectmanage/practicalSubmit?submitId=${id}`
      this.services.messages.notify(userId, '你写的作业还能看', `${projectName}：《${practice.title}》`, page)
    }
  }

  /** Whether the author of this homework still takes part. Siblings can share an account. */
  private isStillMember = ({ practiceId, userId, siblingId }: PracticeSubmit) =>
    this.records.find({ classId: classIdOf(practiceId), userId })
      .some(({ id, ifSibling }) => siblingId ? id === siblingId : !ifSibling)

  /** All participations in a class. */
  members({ id: classId }: ProjectClass) {
    return this.records.find({ classId })
  }

  /** A lesson, and whether the user takes part in its class or teaches it. */
  lesson(id: number, user: { id: number }) {
    const group = this.services.projectClasses.records.get(classIdOf(id))
    const lesson = group && this.services.projectClasses.lessons(group).find(lesson => lesson.id === id)
    if (!lesson)
      throw new Refusal('课程不存在或已取消', 404)
    const tutor = this.services.projectClasses.tutorOf(group)
    const participation = this.records.first({ classId: group.id, userId: user.id }, { latestFirst: true })
    return {
      group,
      lesson,
      tutor,
      isTutor: !!tutor?.userId && tutor.userId === user.id,
      place: participation && this.of(participation.id, user),
    }
  }

  /** All lessons that the user attends or teaches. */
  schedule(user: { id: number }) {
    const attended = this.accessibleTo(user).map(({ group }) => group.id)
    const led = this.services.projectClasses.ledBy(user).filter(group => this.members(group).length).map(({ id }) => id)
    return [...new Set([...attended, ...led])].flatMap(id =>
      this.services.projectClasses.lessons(this.services.projectClasses.records.get(id)!),
    )
  }

  /** Whether the project has begun or is over. */
  stateOf({ group }: Pick<Place, 'group'>) {
    return stateOf(group, formatLongDate(this.services.store.now()))
  }

  /** The user's article about the project. For a camp it can be linked to any package of the same term. */
  reflection({ participation: { userId, projectType }, entry: { applyId } }: Place) {
    const linkApplyId = projectType === projectTypes.camp ? this.services.camps.sameTerm(applyId) : applyId
    const about = { userId, from: articleKinds.reflection, linkApplyId, projectType, linkId: 0 } as const
    return this.services.articles.records.first(about, { latestFirst: true })
  }

  /** Issues the certificate. From now on it can be verified. */
  certify({ participation, entry }: Place, { userName, organiser, projectName, gmtStart, gmtEnd }: Workspace) {
    return this.services.certificates.give(participation.id, {
      userName,
      idCard: entry.idCard,
      employer: organiser || operator.company,
      projectName,
      gmtStart,
      gmtEnd,
    })
  }

  shown(
    { participation, group, projectOrCamp, entry }: Place,
    { email = '' }: Pick<User, 'email'>,
    ifGraduation: Flag,
  ): Workspace {
    const { userName, ifConfirm, ifAgreement } = participation
    const { gmtStart, gmtEnd } = group
    return {
      userName,
      ifConfirm,
      ifAgreement,
      ifGraduation,
      gmtStart,
      gmtEnd,
      applyId: entry.applyId,
      projectId: projectOrCamp.id,
      projectTermId: participation.projectType === projectTypes.application ? entry.termId : 0,
      campProjectId: participation.projectType === projectTypes.camp ? projectOrCamp.id : 0,
      veltoProjectApplyEduList: entry.education,
      projectName: projectOrCamp.projectName,
      projectCoverImg: projectOrCamp.projectCoverImg,
      organiser: 'organiser' in projectOrCamp ? projectOrCamp.organiser : '',
      projectCrowd: crowdOf(projectOrCamp),
      email: entry.email || email,
      ifEnd: this.stateOf({ group }),
      contents: entry.contents,
    }
  }
}
