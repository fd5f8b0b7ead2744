import type { FinishedTask, PointsEntry, User } from '@domain/records'
import type { Records, Store } from '../../store'
import type { Resumes } from '../resumes/resumes'
import { formatDate } from '@domain/dates'
import { tasks } from '@domain/money/tasks'

declare module '../../store' {
  interface Kinds {
    taskUserFinish: FinishedTask
  }
}

/** Points, and the tasks that earn them. */
export class Tasks {
  private finished: Records<FinishedTask>

  /** Whether the user has done what a task asks. An area that owns another task adds its own look. */
  readonly done: Record<number, (user: User) => boolean> = {
    11: user => this.resumes.records.count({ userId: user.id, delFlag: 1 }) > 0,
    12: user => this.resumes.records.find({ userId: user.id, delFlag: 1 }).some(({ ranking }) => ranking >= 80),
    13: user => !!this.resumes.records.get(user.onlineCvId)?.gmtModify.startsWith(this.today()),
    14: user => !!user.onlineCvId,
    22: user => !!user.ifMember,
    24: user => !!user.email,
  }

  constructor(private store: Store, private resumes: Resumes) {
    this.finished = store.records('taskUserFinish')
  }

  /** The user's balance. */
  score(user: { id: number }) {
    return this.finished.find({ userId: user.id }).reduce((sum, { integral }) => sum + integral, 0)
  }

  list(user: User) {
    return tasks.map(task => ({ ...task, ifComplete: !!this.entry(user, task.id) }))
  }

  /** Credits a task that is done and was not credited yet. Answers the earlier entry, or whether it earned points now. */
  report(user: User, taskId: number) {
    const finishEntity = this.entry(user, taskId) ?? null
    const taskFlag = !finishEntity && !!this.done[taskId]?.(user)
    if (taskFlag)
      this.finish(user, taskId)
    return { finishEntity, taskFlag }
  }

  /** Credits a task whose own area has seen it done. False when it had been credited before. */
  finish(user: { id: number }, taskId: number) {
    const task = tasks.find(({ id }) => id === taskId)
    if (!task || this.entry(user, taskId))
      return false
    this.finished.insert({ userId: user.id, taskId, integral: task.integral, day: this.today() })
    return true
  }

  /** Credits points that no task earns, or takes those that are spent. */
  give(user: { id: number }, integral: number, reason: string) {
    if (integral)
      this.finished.insert({ userId: user.id, taskId: 0, integral, day: this.today(), reason })
  }

  /** How often points were spent on this. */
  timesSpent(reason: string) {
    return this.finished.count({ reason })
  }

  /** Where the user's points came from and went, the latest first. */
  history(user: { id: number }): PointsEntry[] {
    return this.finished.find({ userId: user.id }, { latestFirst: true })
      .map(({ id, taskId, integral, reason, gmtCreate }) => ({ id, taskName: tasks.find(task => task.id === taskId)?.taskName ?? reason ?? '消费赠送', integral, gmtCreate }))
  }

  private entry(user: { id: number }, taskId: number) {
    const daily = tasks.find(({ id }) => id === taskId)?.daily
    return this.finished.first({ userId: user.id, taskId, ...daily && { day: this.today() } })
  }

  private today() {
    return formatDate(this.store.now())
  }
}
