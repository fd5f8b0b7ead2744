/** What somebody lends for some seconds: asked for once, however many wait, and anew shortly before they are over. */
export class ExpiringValue {
  private value?: Promise<string>
  private until = Infinity

  constructor(private now: () => Date, private ask: () => Promise<[value: string, seconds: number]>) {}

  get() {
    if (this.now().getTime() > this.until)
      this.forget()
    this.value ??= this.borrow()
    return this.value
  }

  forget() {
    this.value = undefined
    this.until = Infinity
  }

  private async borrow() {
    try {
      const [value, seconds] = await this.ask()
      this.until = this.now().getTime() + (seconds - 60) * 1000
      return value
    }
    catch (fault) {
      this.forget()
      throw fault
    }
  }
}
