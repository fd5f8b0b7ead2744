/**
 * Caches a value that expires, such as an access token. It is requested again a minute before its end, and callers that
 * wait at the same time share one request.
 */
export class ExpiringValue {
  private value?: Promise<string>
  private renewAt = Infinity

  constructor(private now: () => Date, private request: () => Promise<[value: string, seconds: number]>) {}

  get() {
    if (this.now().getTime() > this.renewAt)
      this.forget()
    this.value ??= this.renew()
    return this.value
  }

  forget() {
    this.value = undefined
    this.renewAt = Infinity
  }

  private async renew() {
    try {
      const [value, seconds] = await this.request()
      this.renewAt = this.now().getTime() + (seconds - 60) * 1000
      return value
    }
    catch (fault) {
      this.forget()
      throw fault
    }
  }
}
