import type { ChildProcess } from 'node:child_process'
import type { WorkerLimits } from '../limits'
import type { TaskRequest, TaskResult, WorkerTasks } from '../worker'
import { fork } from 'node:child_process'
import { constants, setPriority } from 'node:os'
import { resolve } from 'node:path'
import { workerIdleTimeout, workerStartTimeout } from '../limits'
import { Refusal } from '../refusals'
import { WorkQueue } from './workQueue'

const program = resolve(import.meta.env.PROD ? 'dist/server/worker.js' : 'scripts/worker.js')

/**
 * Runs costly tasks in worker processes, so that they don't block the server. A worker that exceeds its time or memory
 * is killed, and the next task starts another worker.
 */
export class WorkerPool {
  private queue: WorkQueue
  private idle: ChildProcess[] = []
  private idleTimer?: ReturnType<typeof setTimeout>

  /** `failureText` is what the user reads when a task has exceeded its limits. */
  constructor(private limits: WorkerLimits, private failureText: string) {
    this.queue = new WorkQueue(limits)
  }

  run<Name extends keyof WorkerTasks>(caller: string, task: Name, ...args: Parameters<WorkerTasks[Name]>) {
    return this.queue.run(caller, async () => {
      clearTimeout(this.idleTimer)
      const worker = this.idle.pop() ?? await this.startWorker()
      // First the worker loads what the task needs, which may take longer than the task itself. The time limit starts
      // after that.
      worker.send({ task } satisfies TaskRequest)
      await this.nextResult(worker)
      worker.send({ task, args } satisfies TaskRequest)
      const { result, refusal, fault } = await this.nextResult(worker, this.limits.time)
      this.idle.push(worker)
      this.idleTimer = setTimeout(() => this.idle.splice(0).forEach(unused => unused.kill()), workerIdleTimeout).unref()
      if (refusal)
        throw new Refusal(refusal)
      if (fault)
        throw fault
      return result as Awaited<ReturnType<WorkerTasks[Name]>>
    })
  }

  private async startWorker() {
    const worker = fork(program, [String(this.limits.memory)], { execArgv: [], serialization: 'advanced' })
    // Workers don't keep the server running, and end with it.
    worker.unref()
    worker.channel?.unref()
    const remove = () => this.idle = this.idle.filter(other => other !== worker)
    worker.on('exit', remove).on('error', remove)
    await this.nextResult(worker)
    setPriority(worker.pid!, constants.priority.PRIORITY_BELOW_NORMAL)
    return worker
  }

  /** The next message of a worker. The first one says that it is ready. A worker that takes too long is killed. */
  private nextResult(worker: ChildProcess, time = workerStartTimeout) {
    const timer = setTimeout(() => worker.kill('SIGKILL'), time)
    return new Promise<TaskResult>((resolve, reject) => {
      const onExit = () => reject(new Refusal(this.failureText))
      worker.once('exit', onExit).once('error', onExit)
      worker.once('message', (outcome: TaskResult) => {
        worker.off('exit', onExit).off('error', onExit)
        resolve(outcome)
      })
    }).finally(() => clearTimeout(timer))
  }
}
