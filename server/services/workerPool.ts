import type { ChildProcess } from 'node:child_process'
import type { WorkerLimits } from '../limits'
import type { TaskRequest, TaskResult, WorkerTasks } from '../worker'
import { fork } from 'node:child_process'
import { constants, setPriority } from 'node:os'
import { resolve } from 'node:path'
import { idleProcess, loading } from '../limits'
import { Refusal } from '../refusals'
import { WorkQueue } from './workQueue'

const program = resolve(import.meta.env.PROD ? 'dist/server/worker.js' : 'scripts/worker.js')

/**
 * Does costly work in processes of its own (worker processes), so that answering others never waits for it. One that
 * takes too long or too much memory ends alone, and the next piece of work starts another.
 */
export class WorkerPool {
  private line: WorkQueue
  private idle: ChildProcess[] = []
  private resting?: ReturnType<typeof setTimeout>

  /** `givenUp` is what the user reads when the work went beyond its limits. */
  constructor(private limits: WorkerLimits, private givenUp: string) {
    this.line = new WorkQueue(limits)
  }

  run<Name extends keyof WorkerTasks>(caller: string, work: Name, ...given: Parameters<WorkerTasks[Name]>) {
    return this.line.run(caller, async () => {
      clearTimeout(this.resting)
      const helper = this.idle.pop() ?? await this.started()
      // Its time begins once all that it needs is loaded: on a busy machine that takes longer than the work itself.
      helper.send({ work } satisfies TaskRequest)
      await this.told(helper)
      helper.send({ work, given } satisfies TaskRequest)
      const { done, refusal, fault } = await this.told(helper, this.limits.time)
      this.idle.push(helper)
      this.resting = setTimeout(() => this.idle.splice(0).forEach(one => one.kill()), idleProcess).unref()
      if (refusal)
        throw new Refusal(refusal)
      if (fault)
        throw fault
      return done as Awaited<ReturnType<WorkerTasks[Name]>>
    })
  }

  private async started() {
    const helper = fork(program, [String(this.limits.memory)], { execArgv: [], serialization: 'advanced' })
    // The server's end doesn't wait for it, and it ends with the server.
    helper.unref()
    helper.channel?.unref()
    const ended = () => this.idle = this.idle.filter(one => one !== helper)
    helper.on('exit', ended).on('error', ended)
    await this.told(helper)
    setPriority(helper.pid!, constants.priority.PRIORITY_BELOW_NORMAL)
    return helper
  }

  /** The next that a process tells; the first is that it listens. One that says nothing in time is ended. */
  private told(helper: ChildProcess, time = loading) {
    const late = setTimeout(() => helper.kill('SIGKILL'), time)
    return new Promise<TaskResult>((tell, fail) => {
      const ended = () => fail(new Refusal(this.givenUp))
      helper.once('exit', ended).once('error', ended)
      helper.once('message', (outcome: TaskResult) => {
        helper.off('exit', ended).off('error', ended)
        tell(outcome)
      })
    }).finally(() => clearTimeout(late))
  }
}
