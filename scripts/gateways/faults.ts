/** What may go wrong, once, with the next thing that it fits. A number is how many milliseconds something takes. */
export interface Fault {
  notification?: 'lost' | 'twice' | 'signature' | 'amount' | number
  answer?: 'lost' | number
  /** Whose answer; without it, any. Only WeChat Pay has one to `pay`: Alipay shows a page. */
  of?: Call
  refund?: 'refused' | 'abnormal' | 'later' | number
}
export type Call = 'pay' | 'query' | 'close' | 'refund'
type Kind = Exclude<keyof Fault, 'of'>

const words: Record<Kind, string[]> = {
  notification: ['lost', 'twice', 'signature', 'amount'],
  answer: ['lost'],
  refund: ['refused', 'abnormal', 'later'],
}
const isKnown = (kind: Kind, how: unknown) => typeof how === 'number' || words[kind].includes(String(how))

export class Faults {
  private coming: Fault[] = []
  private held = new Set<() => void>()

  add = ({ of, ...fault }: Fault) => {
    const kinds = Object.keys(fault) as Kind[]
    if (!kinds.length || !kinds.every(kind => kind in words && isKnown(kind, fault[kind])))
      throw new Error(`Such a fault is unknown: ${JSON.stringify(fault)}`)
    this.coming.push(...kinds.map(kind => ({ [kind]: fault[kind], of })))
  }

  /** What is to go wrong now with a thing of this kind, if anything. */
  take<K extends Kind>(kind: K, call?: Call): Fault[K] {
    const index = this.coming.findIndex(fault => kind in fault && (!fault.of || fault.of === call))
    return index < 0 ? undefined : this.coming.splice(index, 1)[0][kind]
  }

  /** Waits, but no longer than until the faults are cleared. */
  hold = (time: number) => new Promise<void>((resolve) => {
    const end = () => {
      this.held.delete(end)
      resolve()
    }
    this.held.add(end)
    setTimeout(end, time).unref()
  })

  clear = () => {
    this.coming = []
    this.held.forEach(end => end())
  }
}
