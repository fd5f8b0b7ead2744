import type { Faults } from './faults'

/** A notification. It is made anew each time that it leaves, as it is signed with the time. */
export interface Notice {
  /** Of the charge or the refund that it tells of. */
  number: string
  url: string
  make: (fault?: 'signature' | 'amount') => { body: string, headers: Record<string, string> }
  isTaken: (status: number, text: string) => boolean
}

export class Notices {
  private latest = new Map<string, Notice>()
  private ended = new AbortController()

  constructor(private faults: Faults) {}

  /** Sends it until it is taken: after moments, where the real ones wait for minutes and hours. */
  async notify(notice: Notice, fault = this.faults.take('notification')) {
    this.latest.set(notice.number, notice)
    if (fault === 'lost')
      return
    if (typeof fault === 'number')
      await this.faults.hold(fault)
    if (fault === 'twice')
      void this.send(notice)
    let { isTaken } = await this.send(notice, fault === 'signature' || fault === 'amount' ? fault : undefined)
    for (let pause = 300; !isTaken && !this.ended.signal.aborted; pause = Math.min(pause * 2, 15_000)) {
      await new Promise(resolve => setTimeout(resolve, pause).unref())
      isTaken = (await this.send(notice)).isTaken
    }
  }

  /** Sends the latest one about a charge or a refund once more, and says what was answered. */
  deliver = async (number: string) => {
    const notice = this.latest.get(number)
    return notice && this.send(notice)
  }

  close = () => this.ended.abort()

  private async send({ url, make, isTaken }: Notice, fault?: 'signature' | 'amount') {
    try {
      const signal = AbortSignal.any([this.ended.signal, AbortSignal.timeout(5_000)])
      const response = await fetch(url, { method: 'POST', ...make(fault), signal, redirect: 'manual' })
      const text = await response.text()
      return { status: response.status, text, isTaken: isTaken(response.status, text) }
    }
    catch (fault) {
      return { status: 0, text: String((fault as Error).cause ?? fault), isTaken: false }
    }
  }
}
