import type { Faults } from './faults'

/** A notification. It is made anew each time that it leaves, as it is signed with the time. */
export interface Notice {
  url: string
  make: (fault?: 'signature' | 'amount') => { body: string, headers: Record<string, string> }
  isTaken: (status: number, text: string) => boolean
}

export class Notices {
  private ended = new AbortController()

  constructor(private faults: Faults) {}

  /** Sends it until it is taken: after moments, where the real ones wait for minutes and hours. */
  async notify(notice: Notice, fault = this.faults.take('notification')) {
    if (fault === 'lost')
      return
    if (typeof fault === 'number')
      await this.faults.hold(fault)
    if (fault === 'twice')
      void this.send(notice)
    let isTaken = await this.send(notice, fault === 'signature' || fault === 'amount' ? fault : undefined)
    for (let pause = 300; !isTaken && !this.ended.signal.aborted; pause = Math.min(pause * 2, 15_000)) {
      await new Promise(resolve => setTimeout(resolve, pause).unref())
      isTaken = await this.send(notice)
    }
  }

  close = () => this.ended.abort()

  private async send({ url, make, isTaken }: Notice, fault?: 'signature' | 'amount') {
    try {
      const signal = AbortSignal.any([this.ended.signal, AbortSignal.timeout(5_000)])
      const response = await fetch(url, { method: 'POST', ...make(fault), signal, redirect: 'manual' })
      return isTaken(response.status, await response.text())
    }
    catch {
      return false
    }
  }
}
