import type { Task } from '@domain/money/tasks'
import type { FinishedTask, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatDate } from '@domain/dates'
import { taskIds, tasks } from '@domain/money/tasks'

declare module '../../store' {
  interface Kinds {
    taskUserFinish: FinishedTask
  }
}

declare module '..' {
  interface Services { tasks: Tasks }
}

export const provides: Provides = { tasks: services => new Tasks(services) }

const taskOf = (taskId: number) => tasks.find(({ id, perYuan }) => id === taskId && !perYuan)

/** Tasks that earn reward points. */
export class Tasks {
  private credited: Records<FinishedTask>

  /** Checks whether the user has done a task. Areas add the checks of their own tasks. */
  readonly done: Record<number, (user: User) => boolean> = {
    [taskIds.createResume]: user => this.services.resumes.of(user).length > 0,
    [taskIds.highScoreResume]: user => this.services.resumes.of(user).some(({ ranking }) => ranking >= 80),
    [taskIds.updateOnlineResume]: user =>
      !!this.services.resumes.records.get(user.onlineCvId)?.gmtModify.startsWith(this.today()),
    [taskIds.createOnlineResume]: user => !!user.onlineCvId,
    // Done for lifetime members only, as others can earn points with another membership.
    [taskIds.buyMembership]: user => !!user.ifLifeMember,
    [taskIds.bindEmail]: user => !!user.email,
  }

  constructor(private services: Pick<Services, 'points' | 'resumes' | 'store'>) {
    const { store } = services
    this.credited = store.records('taskUserFinish')
  }

  list(user: User) {
    const isComplete = (task: Task) => task.perYuan ? !!this.done[task.id]?.(user) : !!this.creditOf(user, task)
    return tasks.map(task => ({ ...task, ifComplete: isComplete(task) }))
  }

  /**
   * Credits a task if it is done and wasn't credited before. Returns the earlier record, or whether points were added.
   */
  report(user: User, taskId: number) {
    const task = taskOf(taskId)
    const finishEntity = (task && this.creditOf(user, task)) ?? null
    const taskFlag = !!task && !finishEntity && !!this.done[taskId]?.(user)
    if (taskFlag)
      this.finish(user, taskId)
    return { finishEntity, taskFlag }
  }

  /** Credits a task without checking it. Returns false if it was credited before. */
  finish(user: { id: number }, taskId: number) {
    return this.services.store.transaction(() => {
      const task = taskOf(taskId)
      if (!task || this.creditOf(user, task))
        return false
      this.credited.insert({ userId: user.id, taskId, integral: task.integral, day: this.today() })
      this.services.points.add(user, task.integral, task.taskName)
      return true
    })
  }

  private creditOf(user: { id: number }, { id: taskId, daily }: Task) {
    return this.credited.first({ userId: user.id, taskId, ...daily && { day: this.today() } })
  }

  private today() {
    return formatDate(this.services.store.now())
  }
}
