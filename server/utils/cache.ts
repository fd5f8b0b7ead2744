/** Caches the result of `compute` until its `dependencies` change, such as the `revision` of some records. */
export function cached<Value>(dependencies: () => unknown[], compute: () => Value) {
  let cache: { of: string, value: Value } | undefined
  return () => {
    const key = dependencies().join()
    if (cache?.of !== key)
      cache = { of: key, value: compute() }
    return cache.value
  }
}

type Entry<Value> = [id: number, value: Value | undefined]

/** Caches a value for each record id. Only the ids passed to `renew` are computed again. */
export class CacheById<Value> {
  private values?: Map<number, Value>
  private stale = new Set<number>()

  /** `computeAll` fills the cache at first. */
  constructor(private computeAll: () => Entry<Value>[], private compute: (id: number) => Value | undefined) {}

  renew = (id: number) => void this.stale.add(id)

  /** All values, and whether any has changed since the last call. */
  readAll() {
    const isNew = !this.values || this.stale.size > 0
    const renewed = this.values ? [...this.stale].map((id): Entry<Value> => [id, this.compute(id)]) : this.computeAll()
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

/** Keeps the values that were used last, at most `capacity` (LRU). A rejected promise isn't kept. */
export class LruCache<Value> {
  private values = new Map<string, Promise<Value>>()

  constructor(private capacity: number) {}

  get(key: string, make: () => Promise<Value>) {
    const value = this.values.get(key) ?? make()
    this.values.delete(key)
    this.values.set(key, value)
    value.catch(() => this.values.delete(key))
    for (const oldest of [...this.values.keys()].slice(0, -this.capacity))
      this.values.delete(oldest)
    return value
  }
}
