import type { Faults } from './faults'

/** A notification. `make` is called for each attempt, as the signature contains the time. */
export interface Notification {
  url: string
  make: (fault?: 'signature' | 'amount') => { body: string, headers: Record<string, string> }
  isAccepted: (status: number, text: string) => boolean
}

export class Notifications {
  private closing = new AbortController()

  constructor(private faults: Faults) {}

  /**
   * Sends a notification until it is accepted. Retries follow within moments; the real
   * payment channels retry after minutes and hours.
   */
  async notify(notification: Notification, fault = this.faults.take('notification')) {
    if (fault === 'lost')
      return
    if (typeof fault === 'number')
      await this.faults.hold(fault)
    if (fault === 'twice')
      void this.send(notification)
    let isAccepted = await this.send(notification, fault === 'signature' || fault === 'amount' ? fault : undefined)
    for (let pause = 300; !isAccepted && !this.closing.signal.aborted; pause = Math.min(pause * 2, 15_000)) {
      await new Promise(resolve => setTimeout(resolve, pause).unref())
      isAccepted = await this.send(notification)
    }
  }

  close = () => this.closing.abort()

  private async send({ url, make, isAccepted }: Notification, fault?: 'signature' | 'amount') {
    try {
      const signal = AbortSignal.any([this.closing.signal, AbortSignal.timeout(5_000)])
      const response = await fetch(url, { method: 'POST', ...make(fault), signal, redirect: 'manual' })
      return isAccepted(response.status, await response.text())
    }
    catch {
      return false
    }
  }
}
