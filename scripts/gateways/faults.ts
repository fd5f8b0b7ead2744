/** A simulated fault, which applies once to the next matching event. A number is a delay in milliseconds. */
export interface Fault {
  notification?: 'lost' | 'twice' | 'signature' | 'amount' | number
  answer?: 'lost' | number
  /**
   * The call whose answer is affected; by default any. `pay` only exists at WeChat Pay, as Alipay shows a page instead.
   */
  of?: Call
  refund?: 'refused' | 'abnormal' | 'later' | number
}
export type Call = 'pay' | 'query' | 'close' | 'refund'
type Kind = Exclude<keyof Fault, 'of'>

const faultsByKind: Record<Kind, string[]> = {
  notification: ['lost', 'twice', 'signature', 'amount'],
  answer: ['lost'],
  refund: ['refused', 'abnormal', 'later'],
}
const isKnown = (kind: Kind, value: unknown) => typeof value === 'number' || faultsByKind[kind].includes(String(value))

export class Faults {
  private pending: Fault[] = []
  private waiting = new Set<() => void>()

  add = ({ of, ...fault }: Fault) => {
    const kinds = Object.keys(fault) as Kind[]
    if (!kinds.length || !kinds.every(kind => kind in faultsByKind && isKnown(kind, fault[kind])))
      throw new Error(`Such a fault is unknown: ${JSON.stringify(fault)}`)
    this.pending.push(...kinds.map(kind => ({ [kind]: fault[kind], of })))
  }

  /** Takes the next fault for this kind of event, if there is one. */
  take<K extends Kind>(kind: K, call?: Call): Fault[K] {
    const index = this.pending.findIndex(fault => kind in fault && (!fault.of || fault.of === call))
    return index < 0 ? undefined : this.pending.splice(index, 1)[0][kind]
  }

  /** Waits for this time, or until the faults are cleared. */
  hold = (time: number) => new Promise<void>((resolve) => {
    const end = () => {
      this.waiting.delete(end)
      resolve()
    }
    this.waiting.add(end)
    setTimeout(end, time).unref()
  })

  clear = () => {
    this.pending = []
    this.waiting.forEach(end => end())
  }
}
