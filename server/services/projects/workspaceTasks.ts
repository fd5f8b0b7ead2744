/*
 * Builds the list of tasks in a workspace, and the details behind one of them, afresh from other
 * records on each request. A table maps each task id to a definition, whose `count` also decides
 * whether the project has the task: undefined leaves it out. `all` and `withContent` both go
 * through `task`, which joins the fixed description of a task with its counts; only `withContent`
 * then also asks the definition for the page's content. The one thing stored here is who has
 * downloaded which material, which the resource pages read back as download numbers.
 */
import type { ProjectLesson, ProjectTask, ProjectTaskDetails } from '@domain/projects/workspace'
import type { Stored } from '@domain/records'
import type { Provides, Services } from '..'
import type { Place } from './workspaces'
import { questionStates } from '@domain/community/states'
import { phases, workspaceTaskIds, workspaceTaskKinds } from '@domain/projects/workspace'
import { orNotFound } from '../../refusals'

/** A user's download of a study material. */
interface TakenMaterial extends Stored { userId: number, offer: string, name: string }

declare module '../../store' {
  interface Kinds { takenMaterial: TakenMaterial }
}

declare module '..' {
  interface Services { workspaceTasks: WorkspaceTasks }
}

export const provides: Provides = {
  workspaceTasks: services => new WorkspaceTasks(services),
}

/** How one kind of task is counted, and what its own page shows. */
interface TaskDefinition {
  /** Undefined if the project has no such task. */
  count: (place: Place) => [left: number, done: number] | undefined
  /**
   * Left out for tasks whose page needs no more than the fields of the task itself.
   */
  content?: (place: Place) => Partial<ProjectTaskDetails>
  ifAdd?: 1
}

/** Groups lessons by day. */
export function byDay(lessons: ProjectLesson[]) {
  // A set keeps the order of insertion, so days appear in the order in which the lessons first
  // mention them. They aren't sorted here.
  const days = [...new Set(lessons.map(({ classDate }) => classDate))]
  return days.map(classDate => ({
    classDate,
    projectAdmitCourseDetailsList: lessons.filter(lesson => lesson.classDate === classDate),
  }))
}

/** How many entries of a list are left, and how many are done; undefined for an empty list. */
function counted<T>(list: T[], isDone: (entry: T) => unknown = () => false): [number, number] | undefined {
  // Of five lessons with two over, this makes [3, 2]. Without `isDone` every entry counts as left.
  const done = list.filter(isDone).length
  return list.length ? [list.length - done, done] : undefined
}

/**
 * Splits the included services between two tasks: `definitions` uses this test for tutoring and
 * its negation for résumé revisions, so a service belongs to exactly one of them.
 */
const isTutoring = (name: string) => !/简历|点评/.test(name)

type Dependencies = Pick<
  Services,
  | 'projectHomework' | 'projectClasses' | 'questions' | 'store' | 'workspaceBenefits' | 'workspaceServices'
  | 'workspaces'
>

/** The tasks, tools and benefits of a workspace. They aren't stored, but counted from other records. */
export class WorkspaceTasks {
  constructor(private services: Dependencies) {}

  /**
   * This and the other helpers that make definitions must stand above `definitions`, whose
   * initialiser calls them. They only build closures, so no service is asked before a place is
   * given.
   */
  private meetings = (taskId: number): TaskDefinition => {
    const lessons = ({ group }: Place) =>
      this.services.projectClasses.lessons(group).filter(lesson => lesson.taskId === taskId)
    return {
      count: place => counted(lessons(place), ({ ifEnd }) => ifEnd === phases.over),
      content: place => ({ projectAdmitCourseDateList: byDay(lessons(place)) }),
    }
  }

  /**
   * Nothing marks a resource as done, so the second count stays 0. Download numbers are looked up
   * by offer and name, and therefore add up over all users and all classes of the same offer.
   */
  private resources = (kind: 'materials' | 'books' | 'software'): TaskDefinition => ({
    count: ({ programme }) => counted(programme[kind]),
    content: ({ programme, group: { offer } }) => ({
      projectResourcesInfoList: programme[kind]
        .map(resource => ({ ...resource, downloadNum: this.downloads.count({ offer, name: resource.name }) })),
    }),
  })

  private get downloads() {
    return this.services.store.records('takenMaterial')
  }

  /** Counts a download of a study material, once for each user. */
  countDownload({ participation: { userId }, group: { offer }, programme }: Place, resourceId: number) {
    // Only materials are searched, and an unknown id fails here, before anything is stored.
    const download = { userId, offer, name: orNotFound(programme.materials.find(({ id }) => id === resourceId)).name }
    // The same three fields serve as query and as record, so a repeated download finds the first
    // one and leaves the number unchanged.
    if (!this.downloads.count(download))
      this.downloads.insert(download)
  }

  private uses = (taskId: number): TaskDefinition => ({
    ifAdd: 1,
    count: place => this.services.workspaceBenefits.countUses(place, taskId),
  })

  private membership = (term: 'resumeTerm' | 'jobTerm'): TaskDefinition => ({
    ifAdd: 1,
    // [0, 0] still shows the task, whereas undefined would hide it.
    count: ({ participation }) => participation.granted?.[term] ? [0, 0] : undefined,
  })

  /**
   * The same `matches` selects both the services and the orders, so that a page shows only orders
   * that belong to its task.
   */
  private included = (matches: (name: string) => boolean): TaskDefinition => {
    const services = (place: Place) =>
      this.services.workspaceServices.of(place).filter(({ serviceName }) => matches(serviceName))
    return {
      ifAdd: 1,
      count: (place) => {
        const offered = services(place)
        const sum = (field: 'left' | 'used') => offered.reduce((total, service) => total + service[field], 0)
        // Services with 2 left and 1 used, and 0 left and 3 used, give [2, 4]. A task whose
        // services are used up stays visible; it disappears only if nothing matching is included.
        return offered.length ? [sum('left'), sum('used')] : undefined
      },
      content: place => ({
        tutorServiceItemEntityList: services(place),
        userOrderRelateServiceList: this.services.workspaceServices.orderedItems(place, matches),
      }),
    }
  }

  private definitions: Record<number, TaskDefinition> = {
    [workspaceTaskIds.courses]: {
      ifAdd: 1,
      count: place => this.services.workspaceBenefits.countLessons(place),
      content: place => ({ onlineCourseInfoList: this.services.workspaceBenefits.shownCourses(place) }),
    },
    [workspaceTaskIds.classroomLessons]: this.meetings(workspaceTaskIds.classroomLessons),
    [workspaceTaskIds.onlineLessons]: this.meetings(workspaceTaskIds.onlineLessons),
    [workspaceTaskIds.groupMeetings]: this.meetings(workspaceTaskIds.groupMeetings),
    [workspaceTaskIds.personalityTest]: this.uses(workspaceTaskIds.personalityTest),
    [workspaceTaskIds.resumeRevisions]: this.included(name => !isTutoring(name)),
    [workspaceTaskIds.homework]: {
      // Homework without a submission, or with a submission whose status is 0, counts as left.
      count: place => counted(
        this.services.projectHomework.assignments(place),
        ({ projectPracticeSubmit }) => projectPracticeSubmit?.status,
      ),
      content: place => ({ projectPracticalInfoList: this.services.projectHomework.assignments(place) }),
    },
    [workspaceTaskIds.certificate]: { count: () => [1, 0] },
    [workspaceTaskIds.materials]: this.resources('materials'),
    [workspaceTaskIds.questions]: {
      // The task is there in every project, without numbers.
      count: () => [0, 0],
      content: ({ participation: { userId, classId: linkApplyId } }) => ({
        questionInfoList: this.services.questions.records.find(
          { userId, linkApplyId, status: [questionStates.rejected, questionStates.open] },
          { latestFirst: true },
        ),
      }),
    },
    [workspaceTaskIds.software]: this.resources('software'),
    [workspaceTaskIds.books]: this.resources('books'),
    // Only camps prepare for interviews.
    [workspaceTaskIds.interviewReport]: { count: ({ group }) => group.offer.startsWith('camp') ? [0, 0] : undefined },
    [workspaceTaskIds.tutoring]: this.included(isTutoring),
    [workspaceTaskIds.mockInterviews]: this.uses(workspaceTaskIds.mockInterviews),
    [workspaceTaskIds.interviewQuestions]: this.uses(workspaceTaskIds.interviewQuestions),
    // Memberships have no counter.
    [workspaceTaskIds.resumeMembership]: this.membership('resumeTerm'),
    [workspaceTaskIds.jobMembership]: this.membership('jobTerm'),
  }

  private task(place: Place, taskId: number): ProjectTask | undefined {
    const kind = workspaceTaskKinds.find(kind => kind.taskId === taskId)
    const definition = this.definitions[taskId]
    const counts = definition?.count(place)
    // A task needs both an entry in `workspaceTaskKinds` and counts from its definition.
    if (!kind || !counts)
      return undefined
    const { id: linkId, projectType } = place.participation
    const [firstNum, secondNum] = counts
    // Participation 12 and task 7 give the id 1207, which stays unique as long as task ids are
    // below 100. The certificate's fields come last and are added to that task alone, because
    // spreading `false` adds nothing.
    return {
      ...kind,
      id: linkId * 100 + taskId,
      projectType,
      linkId,
      firstNum,
      secondNum,
      ifAdd: definition.ifAdd ?? 0,
      ...taskId === workspaceTaskIds.certificate && this.certificate(place),
    }
  }

  /** The user's progress towards the certificate. */
  certificate(place: Place): Pick<ProjectTask, 'ifStart' | 'certCondition' | 'articleInfo'> {
    // Without an article, `articleInfo` is null. `ifStart` stays 1 after the project is over.
    const article = this.services.workspaces.reflection(place)
    return {
      ifStart: this.services.workspaces.stateOf(place) === phases.ahead ? 0 : 1,
      certCondition: 1,
      articleInfo: article ? { id: article.id, status: article.status } : null,
    }
  }

  all(place: Place) {
    // The order is that of `workspaceTaskKinds`. An empty array makes `flatMap` drop a task that
    // the project doesn't have.
    return workspaceTaskKinds.flatMap(({ taskId }) => this.task(place, taskId) ?? [])
  }

  /** A task with everything that its page shows; undefined if the project has no such task. */
  withContent(place: Place, taskId: number): ProjectTaskDetails | undefined {
    const task = this.task(place, taskId)
    // A task that was found proves that its definition exists, so the lookup needs no check.
    // Content is not collected for a missing task.
    return task && { ...task, ...this.definitions[taskId].content?.(place) }
  }
}
