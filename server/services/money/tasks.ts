import type { Task } from '@domain/money/tasks'
import type { FinishedTask, User } from '@domain/records'
import type { Provides, Services } from '..'
import type { Records } from '../../store'
import { formatDate } from '@domain/dates'
import { tasks } from '@domain/money/tasks'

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

/** What earns points. */
export class Tasks {
  private finished: Records<FinishedTask>

  /** Whether the user has done what a task asks. An area that owns another task adds its own look. */
  readonly done: Record<number, (user: User) => boolean> = {
    11: user => this.services.resumes.records.count({ userId: user.id, delFlag: 1 }) > 0,
    12: user =>
      this.services.resumes.records.find({ userId: user.id, delFlag: 1 }).some(({ ranking }) => ranking >= 80),
    13: user => !!this.services.resumes.records.get(user.onlineCvId)?.gmtModify.startsWith(this.today()),
    14: user => !!user.onlineCvId,
    // Nothing is left to buy for them.
    22: user => !!user.ifLifeMember,
    24: user => !!user.email,
  }

  constructor(private services: Pick<Services, 'points' | 'resumes' | 'store'>) {
    const { store } = services
    this.finished = store.records('taskUserFinish')
  }

  list(user: User) {
    const ifComplete = (task: Task) => task.perYuan ? !!this.done[task.id]?.(user) : !!this.entry(user, task)
    return tasks.map(task => ({ ...task, ifComplete: ifComplete(task) }))
  }

  /**
   * Credits a task that is done and was not credited yet. Answers the earlier entry, or whether it earned points now.
   */
  report(user: User, taskId: number) {
    const task = taskOf(taskId)
    const finishEntity = (task && this.entry(user, task)) ?? null
    const taskFlag = !!task && !finishEntity && !!this.done[taskId]?.(user)
    if (taskFlag)
      this.finish(user, taskId)
    return { finishEntity, taskFlag }
  }

  /** Credits a task whose own area has seen it done. False when it had been credited before. */
  finish(user: { id: number }, taskId: number) {
    return this.services.store.transaction(() => {
      const task = taskOf(taskId)
      if (!task || this.entry(user, task))
        return false
      this.finished.insert({ userId: user.id, taskId, integral: task.integral, day: this.today() })
      this.services.points.add(user, task.integral, task.taskName)
      return true
    })
  }

  private entry(user: { id: number }, { id: taskId, daily }: Task) {
    return this.finished.first({ userId: user.id, taskId, ...daily && { day: this.today() } })
  }

  private today() {
    return formatDate(this.services.store.now())
  }
}
