import type { Stored, User } from '@domain/records'
import type { Provides, Services } from '.'
import type { Records, Store } from '../store'
import type { Ledger } from './money/ledger'
import { own, Refusal } from '../refusals'

/**
 * What is made for users out of their own facts. Whoever makes it declares it once:
 * `declare module '@server/services/making' { interface Works { careerPlan: { facts: Plan, text: Report } } }`
 */
export interface AiTaskTypes {}
type Name = keyof AiTaskTypes
type Facts<N extends Name> = AiTaskTypes[N] extends { facts: infer F } ? F : never
type Text<N extends Name> = AiTaskTypes[N] extends { text: infer T } ? T : never

/** Writes a text over facts. The house's own writers follow rules and answer at once; a model may take its time. */
export type Writer<N extends Name> = (facts: Facts<N>) => Text<N> | Promise<Text<N>>
/** Writers that take the place of the house's own, such as models. */
export type Writers = { [N in Name]?: Writer<N> }

export interface AiTask<N extends Name> {
  /** As the user's list of AI points names it. */
  name: string
  /** In AI points. */
  price?: number | ((user: User) => number)
  write: Writer<N>
  /** The work whose rights are good for this one, too. */
  rightsOf?: Name
  /** Whether what was written is worth its price. */
  worth?: (facts: Facts<N>, text: Text<N>) => boolean
  /** Stores what was written, where it was started for something. */
  keep?: (id: number, text: Text<N>) => void
}

interface Payment { payType?: unknown, payLinkId?: unknown }

interface Making extends Stored {
  userId: number
  work: string
  /** What it is made for. */
  linkId: number
  state: 'writing' | 'written' | 'failed'
  /** By the clock, in milliseconds. */
  gmtStart: number
  price: number
  /** The right that it was made on in place of points, or 0. */
  rightId: number
  /** The same for one of the school's. */
  schoolUseId?: number
}

/** So many times without AI points. */
interface Right extends Stored { userId: number, work: string, num: number }

declare module '../store' {
  interface Kinds {
    making: Making
    right: Right
  }
}

declare module '.' {
  interface Settings {
    /** What writes texts in place of the house's own rules, such as models. */
    writers?: Writers
  }
  interface Services { aiTasks: AiTasks }
}

export const provides: Provides = {
  aiTasks: ({ store, aiPoints, schoolRights }, { writers }) => new AiTasks(store, aiPoints, schoolRights, writers),
}

/** A writer that hasn't answered by then won't any more. */
const patience = 3 * 60_000

/**
 * Work that may take a moment. A start charges once, however often it is asked for, and costs nothing where it fails.
 */
export class AiTasks {
  private records: Records<Making>
  private rights: Records<Right>
  private works = new Map<string, AiTask<never>>()

  constructor(
    private store: Store,
    private aiPoints: Ledger,
    private schoolRights: Services['schoolRights'],
    private writers: Writers = {},
  ) {
    this.records = store.records('making')
    this.rights = store.records('right')
  }

  /** An area makes something: `makings.offers('careerPlan', { name: …, price: 5, write: …, keep: … })`. */
  offers<N extends Name>(name: N, work: AiTask<N>) {
    this.works.set(name, { ...work, write: this.writers[name] ?? work.write } as AiTask<never>)
    // Nobody goes on with what was being written when the server stopped.
    this.records.find({ work: name, state: 'writing' }).forEach(making => this.giveBack(making, '未完成'))
  }

  /** Whether a model writes it in place of the house's rules. */
  isByModel(name: Name) {
    return !!this.writers[name]
  }

  /** What a user can pay a work with, as the pages ask for it. */
  means(user: User, name: Name) {
    const rights = this.rights.find({ userId: user.id, work: this.rightsOf(name) }).filter(({ num }) => num > 0)
    const userEquityNum = rights.reduce((sum, { num }) => sum + num, 0)
    return { userEquityNum, userEquityId: rights[0]?.id ?? 0, ...this.schoolRights.means(user, this.rightsOf(name)) }
  }

  /** Lets a user have a work so many times without AI points. */
  grant(user: { id: number }, name: Name, num: number) {
    return this.rights.insert({ userId: user.id, work: name, num })
  }

  /** How often a right is still good. */
  timesLeft(rightId: number) {
    return this.rights.get(rightId)?.num ?? 0
  }

  /** Takes back what is left of a right. */
  takeBack(rightId?: number) {
    if (this.rights.get(rightId))
      this.rights.update(rightId!, { num: 0 })
  }

  /**
   * Begins. `payType` 1 and `payLinkId` name the user's right to it, 2 is the school's, otherwise it costs AI points.
   */
  start<N extends Name>(name: N, id: number, user: User, facts: Facts<N>, payment: Payment = {}) {
    this.store.transaction(() => {
      if (['underway', 'ready'].includes(this.state(name, id)))
        return
      const { write, keep, worth = () => true } = this.work(name)
      const making = this.begin(name, id, user, payment)
      const written = write(facts)
      const store = (text: Text<N>) =>
        worth(facts, text) ? this.end(making, () => keep?.(id, text)) : this.fail(making, `Nothing new: ${name}`)
      if (written instanceof Promise)
        void written.then(store).catch(fault => this.fail(making, fault))
      else store(written)
    })
  }

  /**
   * The same for a text that its caller waits for, in an endpoint that may wait. `pay` names the payment, or refuses
   * whoever has none.
   */
  async ask<N extends Name>(name: N, user: User, facts: Facts<N>, pay?: () => Payment | undefined): Promise<Text<N>> {
    const { write, worth = () => true } = this.work(name)
    // Rules answer at once: nobody needs points to hear that they know nothing better.
    const ruled = this.isByModel(name) ? undefined : await write(facts)
    if (ruled !== undefined && !worth(facts, ruled))
      return ruled
    const making = this.store.transaction(() => {
      if (this.records.find({ userId: user.id, work: name, state: 'writing' }).some(one => !this.isOverdue(one)))
        throw new Refusal('上一次还在生成中，请稍候')
      return this.begin(name, 0, user, pay?.())
    })
    try {
      const text = ruled ?? await write(facts)
      if (!worth(facts, text))
        this.giveBack(making, '几乎没有改动')
      else this.end(making, () => {})
      return text
    }
    catch (fault) {
      this.fail(making, fault)
      throw new Refusal('AI开小差了，请稍后重试')
    }
  }

  private rightsOf(name: Name) {
    return this.works.get(name)?.rightsOf ?? name
  }

  private work<N extends Name>(name: N) {
    return this.works.get(name)! as unknown as AiTask<N>
  }

  /** Takes the price. */
  private begin<N extends Name>(name: N, linkId: number, user: User, { payType, payLinkId }: Payment = {}) {
    const { price = 0, name: title } = this.work(name)
    const rightId = Number(payType) === 1 ? this.useRight(user, name, payLinkId) : 0
    const schoolUseId = Number(payType) === 2 ? this.schoolRights.use(user, this.rightsOf(name)) : 0
    const cost = rightId || schoolUseId ? 0 : typeof price === 'function' ? price(user) : price
    this.aiPoints.spend(user, cost, title)
    return this.records.insert({
      userId: user.id,
      work: name,
      linkId,
      state: 'writing',
      gmtStart: this.now(),
      price: cost,
      rightId,
      schoolUseId,
    })
  }

  /** Stores what was written, unless its time is over. */
  private end({ id }: Making, keep: () => void) {
    this.store.transaction(() => {
      if (this.records.get(id)?.state !== 'writing')
        return
      keep()
      this.records.update(id, { state: 'written' })
    })
  }

  /** How far it has come. */
  state(name: Name, id: number): 'none' | 'underway' | 'ready' | 'failed' {
    const making = this.latest(name, id)
    if (!making)
      return 'none'
    // The server may have been stopped meanwhile.
    if (making.state === 'writing' && this.isOverdue(making))
      this.fail(making)
    return ({ writing: 'underway', written: 'ready', failed: 'failed' } as const)[this.records.get(making.id)!.state]
  }

  /** How often a user has had this made, since a moment of the clock. */
  times(user: { id: number }, name: Name, since = 0) {
    return this.records
      .find({ userId: user.id, work: name, state: ['writing', 'written'] })
      .filter(({ gmtStart }) => gmtStart >= since)
      .length
  }

  private isOverdue({ gmtStart }: Making) {
    return this.now() > gmtStart + patience
  }

  private latest(name: Name, id: number) {
    return this.records.first({ work: name, linkId: id }, { latestFirst: true })
  }

  /** Takes one of the times that a right is good for. */
  useRight(user: User, name: Name, id: unknown) {
    const right = own(this.rights.get(id), user)
    if (right.work !== this.rightsOf(name) || right.num < 1)
      throw new Refusal('权益次数已用完')
    return this.rights.update(right.id, { num: right.num - 1 }).id
  }

  private fail(making: Making, fault: unknown = 'no answer') {
    console.error(fault)
    this.giveBack(making, '未完成')
  }

  /** Whoever gets nothing pays nothing. */
  private giveBack({ id }: Making, reason: string) {
    this.store.transaction(() => {
      const making = this.records.get(id)!
      if (making.state !== 'writing')
        return
      this.records.update(id, { state: 'failed' })
      this.aiPoints.add({ id: making.userId }, making.price, `${this.works.get(making.work)!.name}${reason}，已退回`)
      const right = making.rightId && this.rights.get(making.rightId)
      if (right)
        this.rights.update(right.id, { num: right.num + 1 })
      if (making.schoolUseId)
        this.schoolRights.giveBack(making.schoolUseId)
    })
  }

  private now() {
    return this.store.now().getTime()
  }
}
