/** A cache: made anew only when `of` answers something else, such as another edition of the records behind it. */
export function cached<Value>(of: () => unknown[], make: () => Value) {
  let known: { of: string, value: Value } | undefined
  return () => {
    const now = of().join()
    if (known?.of !== now)
      known = { of: now, value: make() }
    return known.value
  }
}

type Known<Value> = [id: number, value: Value | undefined]

/** The same for each of many: anew only for those of whom something has changed. */
export class CacheById<Value> {
  private values?: Map<number, Value>
  private stale = new Set<number>()

  /** `start` is all of them at first. */
  constructor(private start: () => Known<Value>[], private make: (id: number) => Value | undefined) {}

  renew = (id: number) => void this.stale.add(id)

  /** Whether anything is another than before, and all of it. */
  look() {
    const isNew = !this.values || this.stale.size > 0
    const renewed = this.values ? [...this.stale].map((id): Known<Value> => [id, this.make(id)]) : this.start()
    const values = this.values ??= new Map<number, Value>()
    this.stale.clear()
    for (const [id, value] of renewed) {
      if (value === undefined)
        values.delete(id)
      else
        values.set(id, value)
    }
    return { isNew, values }
  }
}

/** What was asked for last, up to `most` of it (LRU). What fails is made anew. */
export class LruCache<Value> {
  private known = new Map<string, Promise<Value>>()

  constructor(private most: number) {}

  get(key: string, make: () => Promise<Value>) {
    const value = this.known.get(key) ?? make()
    this.known.delete(key)
    this.known.set(key, value)
    value.catch(() => this.known.delete(key))
    for (const oldest of [...this.known.keys()].slice(0, -this.most))
      this.known.delete(oldest)
    return value
  }
}
