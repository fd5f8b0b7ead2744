import type { Participation, PracticeSubmit, ProjectClass, ProjectType, Workspace } from '@domain/projects/workspace'
import type { Flag, JobTrainingCamp, User, VeltoProjectInfo } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import type { Programme } from './programmes'
import type { Entry } from './workspaceEntries'
import { formatLongDate } from '@domain/dates'
import { operator } from '@domain/operator'
import { projectStates } from '@domain/projects/applications'
import { stateOf } from '@domain/projects/workspace'
import { found, Refusal } from '../../refusals'

declare module '../../store' {
  interface Kinds { participation: Participation }
}

declare module '..' {
  interface Services { workspaces: Workspaces }
}

export const provides: Provides = {
  workspaces: services => new Workspaces(services),
}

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

/** Camps are for grown-ups. */
const crowdOf = (offered: Place['offered']) => 'projectCrowd' in offered ? offered.projectCrowd : 0

/** What it builds on. */
type Needed = Pick<
  Services,
  | 'articles' | 'camps' | 'certificates' | 'messages' | 'projectApplications' | 'projectClasses' | 'store'
  | 'workspaceBenefits' | 'workspaceEntries' | 'workspaceServices'
>

/**
 * Who takes part in which project, and what is planned there. Whoever comes by whatever way gets the same workspace.
 */
export class Workspaces {
  readonly records: Records<Participation>

  constructor(private services: Needed) {
    const { store, projectApplications } = services
    this.records = store.records('participation')
    projectApplications.openWorkspace = ({ userId, id, applyNo }) =>
      void this.enter({ id: userId }, { projectType: 0, applyId: id, applyNo })
    projectApplications.closeWorkspace = ({ userId, id }) => this.leave({ userId, projectType: 0, sourceId: id })
  }

  /** Opens a workspace by the way in that the user has; the first time all comes that belongs to it. */
  enter(user: { id: number }, { projectType, applyId, applyNo }: Asked): Place {
    const type = Number(projectType) as ProjectType
    const entry = this.services.workspaceEntries.find(user, type, applyId, applyNo)
    const participation
      = this.records.first({ userId: user.id, projectType: type, sourceId: entry.sourceId })
        ?? this.begin(user, type, entry)
    return this.place(participation, entry)
  }

  /** The same for the pages of its tasks. */
  of(linkId: unknown, user: { id: number }): Place {
    const participation = this.records.get(linkId)
    if (participation?.userId !== user.id)
      throw new Refusal('您没有参加这个项目，或者项目费已经退还', 404)
    return this.place(participation, this.services.workspaceEntries.of(participation, user))
  }

  /** The same by what it is about: the term of a project, the project of a programme, the package of a camp. */
  about(termId: number, projectType: ProjectType, user: { id: number }) {
    return found(this.openTo(user, { projectType }).find(({ entry }) => entry.termId === termId))
  }

  /** The same as it is named where somebody asks a question. */
  askedAbout(
    { projectType, linkId, termId }: { projectType: ProjectType, linkId: number, termId: number },
    user: { id: number },
  ) {
    const places = this.openTo(user, { projectType })
    return found(places.find(({ entry, offered }) => offered.id === linkId && entry.termId === termId)
      ?? places.find(({ entry }) => entry.applyId === linkId))
  }

  /** The same by the id under which the app names the workspace of an application or a programme. */
  applied(applyId: number, projectType: ProjectType, user: { id: number }) {
    return found(this.openTo(user, { projectType }).find(({ entry }) => entry.applyId === applyId))
  }

  /** The same by the order of a camp. */
  bought(orderId: number, user: { id: number }) {
    return this.of(this.records.first({ userId: user.id, projectType: 2, sourceId: orderId })?.id, user)
  }

  /** All that somebody takes part in, for as long as the way in holds. */
  private openTo(user: { id: number }, where: { projectType?: ProjectType } = {}) {
    return this.records.find({ userId: user.id, ...where }, { latestFirst: true }).flatMap((participation) => {
      try {
        return this.place(participation, this.services.workspaceEntries.of(participation, user))
      }
      catch (fault) {
        if (fault instanceof Refusal)
          return []
        throw fault
      }
    })
  }

  /** Asked before a tutor's order is paid: another device may have had what the project includes. */
  checkIncluded(tutorOrderId: number, user: { id: number }) {
    const part = this.services.workspaceServices.partOf(tutorOrderId)
    if (part)
      this.services.workspaceServices.checkLeft(this.of(part.participationId, user), part.name)
  }

  private place(participation: Participation, entry: Entry): Place {
    const group = this.services.projectClasses.records.get(participation.classId)!
    const offered = this.services.projectClasses.offered(group.offer)
    return { participation, group, offered, programme: this.services.projectClasses.programme(group), entry }
  }

  private begin(user: { id: number }, projectType: ProjectType, entry: Entry) {
    const { sourceId, offer, gmtStart, userName } = entry
    const group = this.services.projectClasses.beginning(
      offer,
      gmtStart || this.services.projectClasses.nextStart(offer),
    )
    // Whoever takes a larger package of the same camp has told and signed all this.
    const before = this.records.first({ userId: user.id, classId: group.id })
    return this.records.insert({
      userId: user.id,
      projectType,
      sourceId,
      classId: group.id,
      // A camp asks for the name: the one of an earlier certificate stands there already.
      userName: userName || ((before ?? this.earlier(user))?.userName ?? ''),
      ifConfirm: userName ? 1 : before?.ifConfirm ?? 0,
      // A pupil's guardian has signed already.
      ifAgreement: before?.ifAgreement ?? crowdOf(this.services.projectClasses.offered(offer)),
      ifSibling: !projectType && this.hadSibling(user, entry) ? 1 : 0,
      ...this.services.workspaceBenefits.give(user, group, {
        programme: this.services.projectClasses.programme(group),
        entry,
      }),
    })
  }

  /** Whether the same account has sent somebody else to that term, also if they have left. */
  private hadSibling({ id: userId }: { id: number }, { termId, userName }: Entry) {
    const { applied, records } = this.services.projectApplications
    const places = applied.find({ userId, termId, state: [projectStates.admitted, projectStates.refunded] })
    return places.some(({ applicationId }) => records.get(applicationId)!.userName !== userName)
  }

  /** Where they have confirmed their name last. That of a pupil's project may be their child's. */
  private earlier({ id: userId }: { id: number }) {
    const { projectClasses } = this.services
    return this.records
      .find({ userId, ifConfirm: 1 }, { latestFirst: true })
      .find(({ classId }) => !crowdOf(projectClasses.offered(projectClasses.records.get(classId)!.offer)))
  }

  /** Corrects what the certificate is made out to, also where it was given already, or another package leads to it. */
  rename({ userId, classId, projectType, userName: former }: Participation, userName: string) {
    for (const { id } of this.records.find({ userId, classId, projectType, userName: former })) {
      this.records.update(id, { userName })
      this.services.certificates.rename(id, userName)
    }
  }

  /** The fee went back: so does all that came with it. What they have written stays theirs: they are led to it. */
  leave(way: Pick<Participation, 'userId' | 'projectType' | 'sourceId'>) {
    const { userId } = way
    const written = this.services.store.records('practiceSubmit').find({ userId }).filter(this.isAuthorHere)
    for (const participation of this.records.find(way)) {
      this.services.certificates.takeBack(participation.id)
      this.services.workspaceBenefits.takeBack(participation)
      this.services.workspaceServices.takeBack(participation)
      this.records.remove({ id: participation.id })
    }
    for (const { id, practiceId } of written.filter(submit => !this.isAuthorHere(submit))) {
      const { projectName, practice } = this.services.projectClasses.practice(practiceId)
      const page = `/pages/projectmanage/practicalSubmit?submitId=${id}`
      this.services.messages.notify(userId, '你写的作业还能看', `${projectName}：《${practice.title}》`, page)
    }
  }

  /** Of siblings with one account, one may have left. */
  private isAuthorHere = ({ practiceId, userId, siblingId }: PracticeSubmit) =>
    this.records.find({ classId: Math.floor(practiceId / 1000), userId })
      .some(({ id, ifSibling }) => siblingId ? id === siblingId : !ifSibling)

  /** Everybody in a class. */
  members({ id: classId }: ProjectClass) {
    return this.records.find({ classId })
  }

  /** A lesson for those who have to do with it: its class, and the tutor who gives it. */
  lesson(id: number, user: { id: number }) {
    const group = this.services.projectClasses.records.get(Math.floor(id / 1000))
    const lesson = group && this.services.projectClasses.lessons(group).find(one => one.id === id)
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

  /** All lessons that somebody attends, or gives to anybody. */
  schedule(user: { id: number }) {
    const attended = this.openTo(user).map(({ group }) => group.id)
    const led = this.services.projectClasses.ledBy(user).filter(group => this.members(group).length).map(({ id }) => id)
    return [...new Set([...attended, ...led])].flatMap(id =>
      this.services.projectClasses.lessons(this.services.projectClasses.records.get(id)!),
    )
  }

  /** Whether it runs yet, or still. */
  stateOf({ group }: Pick<Place, 'group'>) {
    return stateOf(group, formatLongDate(this.services.store.now()))
  }

  /** What the user has written about the project, whichever package of a camp they had then. */
  reflection({ participation: { userId, projectType }, entry: { applyId } }: Place) {
    const linkApplyId = projectType === 2 ? this.services.camps.besides(applyId) : applyId
    const about = { userId, from: 2, linkApplyId, projectType, linkId: 0 } as const
    return this.services.articles.records.first(about, { latestFirst: true })
  }

  /** Registers that somebody has finished: their certificate can be looked up from now on. */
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
    { participation, group, offered, entry }: Place,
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
      projectId: offered.id,
      projectTermId: participation.projectType === 0 ? entry.termId : 0,
      campProjectId: participation.projectType === 2 ? offered.id : 0,
      veltoProjectApplyEduList: entry.education,
      projectName: offered.projectName,
      projectCoverImg: offered.projectCoverImg,
      organiser: 'organiser' in offered ? offered.organiser : '',
      projectCrowd: crowdOf(offered),
      email: entry.email || email,
      ifEnd: this.stateOf({ group }),
      contents: entry.contents,
    }
  }
}
