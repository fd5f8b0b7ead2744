import type { Stored, User } from '@domain/records'
import type { Provides, Services } from '.'
import type { Records, Store } from '../store'
import type { Ledger } from './money/ledger'
import { payTypes } from '@domain/aiPayment'
import { Refusal, requireOwn } from '../refusals'

/**
 * The texts that can be generated for users, and the facts that each is based on. The file that generates one declares
 * it:
 * `declare module '@server/services/aiTasks' { interface AiTaskTypes { careerPlan: { facts: Plan, text: Report } } }`
 */
export interface AiTaskTypes {}
type Name = keyof AiTaskTypes
type Facts<N extends Name> = AiTaskTypes[N] extends { facts: infer F } ? F : never
type Text<N extends Name> = AiTaskTypes[N] extends { text: infer T } ? T : never

/** Generates a text from facts. The built-in writers follow rules and return at once; a language model takes longer. */
export type Writer<N extends Name> = (facts: Facts<N>) => Text<N> | Promise<Text<N>>
/** Writers that replace the built-in ones, such as language models. */
export type Writers = { [N in Name]?: Writer<N> }

export interface AiTask<N extends Name> {
  /** Shown in the user's list of AI points. */
  name: string
  /** In AI points. */
  price?: number | ((user: User) => number)
  write: Writer<N>
  /** Another task whose prepaid uses can also pay for this task. */
  prepaidAs?: Name
  /** Whether the text is good enough to be paid for. */
  isWorthPaying?: (facts: Facts<N>, text: Text<N>) => boolean
  /** Stores the text in the record that it was generated for. */
  keep?: (id: number, text: Text<N>) => void
}

interface Payment { payType?: unknown, payLinkId?: unknown }

interface TaskRun extends Stored {
  userId: number
  work: string
  /** The id of the record that the text is generated for. */
  linkId: number
  state: 'writing' | 'written' | 'failed'
  /** Unix time in milliseconds. */
  gmtStart: number
  price: number
  /** The id of the `PrepaidUses` that paid for this run, or 0. */
  rightId: number
  /** The id of the school's prepaid uses that paid for this run, or 0. */
  schoolUseId?: number
}

/** Lets a user run a task `num` times without AI points. */
interface PrepaidUses extends Stored {
  userId: number
  work: string
  num: number
  /** For free uses: a hash of the phone number, by which a new account with the same number is recognized. */
  person?: string
}

declare module '../store' {
  interface Kinds {
    making: TaskRun
    right: PrepaidUses
  }
}

declare module '.' {
  interface Settings {
    /** Writers that replace the built-in rules, such as language models. */
    writers?: Writers
  }
  interface Services { aiTasks: AiTasks }
}

export const provides: Provides = {
  aiTasks: ({ store, aiPoints, schoolRights }, { writers }) => new AiTasks(store, aiPoints, schoolRights, writers),
}

/** After this time, a task counts as failed. */
const timeout = 3 * 60_000

/**
 * Runs tasks that generate texts. A task that is running or finished isn't charged again, and a failed one is refunded.
 */
export class AiTasks {
  private records: Records<TaskRun>
  private prepaidUses: Records<PrepaidUses>
  private tasks = new Map<string, AiTask<never>>()

  constructor(
    private store: Store,
    private aiPoints: Ledger,
    private schoolRights: Services['schoolRights'],
    private writers: Writers = {},
  ) {
    this.records = store.records('making')
    this.prepaidUses = store.records('right')
  }

  /** Registers a task: `aiTasks.offers('careerPlan', { name: …, price: 5, write: …, keep: … })`. */
  offers<N extends Name>(name: N, task: AiTask<N>) {
    this.tasks.set(name, { ...task, write: this.writers[name] ?? task.write } as AiTask<never>)
  }

  /**
   * Refunds tasks that were running when the server stopped. Called when the server starts, once all tasks are
   * registered.
   */
  refundInterrupted() {
    this.records.find({ work: [...this.tasks.keys()], state: 'writing' }).forEach(run => this.refund(run, '未完成'))
  }

  /** Whether a language model writes the text instead of the rules. */
  isByModel(name: Name) {
    return !!this.writers[name]
  }

  /** How the user can pay for a task, as the pages expect it. */
  paymentOptions(user: User, name: Name) {
    const remaining = this.prepaidUses
      .find({ userId: user.id, work: this.prepaidTaskOf(name) })
      .filter(({ num }) => num > 0)
    const userEquityNum = remaining.reduce((sum, { num }) => sum + num, 0)
    return {
      userEquityNum,
      userEquityId: remaining[0]?.id ?? 0,
      ...this.schoolRights.paymentOptions(user, this.prepaidTaskOf(name)),
    }
  }

  /** Lets a user run a task `num` times without AI points. */
  grant(user: { id: number }, name: Name, num: number) {
    return this.prepaidUses.insert({ userId: user.id, work: name, num })
  }

  /** Lets a user run a task once for free. Each `person` gets one free use, even with a new account. */
  grantOnce(user: { id: number }, name: Name, person: string) {
    if (!this.prepaidUses.count({ work: name, person }))
      this.prepaidUses.insert({ userId: user.id, work: name, num: 1, person })
  }

  remainingUses(rightId: number) {
    return this.prepaidUses.get(rightId)?.num ?? 0
  }

  /** Revokes the remaining prepaid uses. */
  revokeUses(rightId?: number) {
    if (this.prepaidUses.get(rightId))
      this.prepaidUses.update(rightId!, { num: 0 })
  }

  /** Starts a task, which goes on in the background if it needs a language model. By default it costs AI points. */
  start<N extends Name>(name: N, id: number, user: User, facts: Facts<N>, payment: Payment = {}) {
    this.store.transaction(() => {
      if (['underway', 'ready'].includes(this.state(name, id)))
        return
      const { write, keep, isWorthPaying = () => true } = this.taskOf(name)
      const run = this.charge(name, id, user, payment)
      const text = write(facts)
      const finish = (text: Text<N>) =>
        isWorthPaying(facts, text)
          ? this.complete(run, () => keep?.(id, text))
          : this.fail(run, `Nothing new: ${name}`)
      if (text instanceof Promise)
        void text.then(finish).catch(fault => this.fail(run, fault))
      else finish(text)
    })
  }

  /**
   * Runs a task and returns its text, for asynchronous endpoints. `pay` returns the payment, or throws if there is
   * none.
   */
  async generate<N extends Name>(
    name: N,
    user: User,
    facts: Facts<N>,
    pay?: () => Payment | undefined,
  ): Promise<Text<N>> {
    const { write, isWorthPaying = () => true } = this.taskOf(name)
    // The rules are fast, so they run first. If they can't improve anything, nothing is charged.
    const ruleText = this.isByModel(name) ? undefined : await write(facts)
    if (ruleText !== undefined && !isWorthPaying(facts, ruleText))
      return ruleText
    const run = this.store.transaction(() => {
      if (this.records.find({ userId: user.id, work: name, state: 'writing' }).some(run => !this.hasTimedOut(run)))
        throw new Refusal('上一次还在生成中，请稍候')
      return this.charge(name, 0, user, pay?.())
    })
    try {
      const text = ruleText ?? await write(facts)
      if (!isWorthPaying(facts, text))
        this.refund(run, '几乎没有改动')
      else this.complete(run, () => {})
      return text
    }
    catch (fault) {
      this.fail(run, fault)
      throw new Refusal('AI开小差了，请稍后重试')
    }
  }

  private prepaidTaskOf(name: Name) {
    return this.tasks.get(name)?.prepaidAs ?? name
  }

  private taskOf<N extends Name>(name: N) {
    return this.tasks.get(name)! as unknown as AiTask<N>
  }

  /** Charges the user and records the run. */
  private charge<N extends Name>(name: N, linkId: number, user: User, { payType, payLinkId }: Payment = {}) {
    const { price = 0, name: title } = this.taskOf(name)
    const rightId = Number(payType) === payTypes.prepaid ? this.spendPrepaidUse(user, name, payLinkId) : 0
    const schoolUseId = Number(payType) === payTypes.school ? this.schoolRights.use(user, this.prepaidTaskOf(name)) : 0
    const points = rightId || schoolUseId ? 0 : typeof price === 'function' ? price(user) : price
    this.aiPoints.spend(user, points, title)
    return this.records.insert({
      userId: user.id,
      work: name,
      linkId,
      state: 'writing',
      gmtStart: this.now(),
      price: points,
      rightId,
      schoolUseId,
    })
  }

  /** Stores the text, unless the task has already failed. */
  private complete({ id }: TaskRun, keep: () => void) {
    this.store.transaction(() => {
      if (this.records.get(id)?.state !== 'writing')
        return
      keep()
      this.records.update(id, { state: 'written' })
    })
  }

  state(name: Name, id: number): 'none' | 'underway' | 'ready' | 'failed' {
    const run = this.latest(name, id)
    if (!run)
      return 'none'
    // The language model may never respond.
    if (run.state === 'writing' && this.hasTimedOut(run))
      this.fail(run)
    return ({ writing: 'underway', written: 'ready', failed: 'failed' } as const)[this.records.get(run.id)!.state]
  }

  /** How often a user has run a task since a time in milliseconds. */
  countRuns(user: { id: number }, name: Name, since = 0) {
    return this.records
      .find({ userId: user.id, work: name, state: ['writing', 'written'] })
      .filter(({ gmtStart }) => gmtStart >= since)
      .length
  }

  private hasTimedOut({ gmtStart }: TaskRun) {
    return this.now() > gmtStart + timeout
  }

  private latest(name: Name, id: number) {
    return this.records.first({ work: name, linkId: id }, { latestFirst: true })
  }

  /** Takes one of the prepaid uses, and returns the id of their record. */
  spendPrepaidUse(user: User, name: Name, id: unknown) {
    const prepaid = requireOwn(this.prepaidUses.get(id), user)
    if (prepaid.work !== this.prepaidTaskOf(name) || prepaid.num < 1)
      throw new Refusal('权益次数已用完')
    return this.prepaidUses.update(prepaid.id, { num: prepaid.num - 1 }).id
  }

  private fail(run: TaskRun, fault: unknown = 'no answer') {
    console.error(fault)
    this.refund(run, '未完成')
  }

  /** Refunds a task that has no result. */
  private refund({ id }: TaskRun, reason: string) {
    this.store.transaction(() => {
      const run = this.records.get(id)!
      if (run.state !== 'writing')
        return
      this.records.update(id, { state: 'failed' })
      this.aiPoints.add({ id: run.userId }, run.price, `${this.tasks.get(run.work)!.name}${reason}，已退回`)
      const prepaid = run.rightId && this.prepaidUses.get(run.rightId)
      if (prepaid)
        this.prepaidUses.update(prepaid.id, { num: prepaid.num + 1 })
      if (run.schoolUseId)
        this.schoolRights.giveBack(run.schoolUseId)
    })
  }

  private now() {
    return this.store.now().getTime()
  }
}
