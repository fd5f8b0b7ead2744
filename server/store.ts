import type { ListPage } from '@domain/calls'
import type { FieldVersions } from '@domain/fieldVersions'
import type { Draft, Stored } from '@domain/records'
import { formatLongDate } from '@domain/dates'
import { versionOf } from '@domain/fieldVersions'
import { searchWords } from '@domain/searchWords'
import Database from 'libsql'
import { Refusal } from './refusals'
import { pageRange, toPage } from './utils/pagination'

/**
 * The kinds of records and their types. The file that stores a kind declares it:
 * `declare module '@server/store' { interface Kinds { note: Note } }`
 */
export interface Kinds {}

/**
 * Fields and their required values, or lists of allowed values. "12" and 12 count as equal, so values from a request
 * can be passed as they are.
 */
export type Where<T> = { [Field in keyof T]?: AllowedValue<NonNullable<T[Field]>> }
type AllowedValue<Value> = string extends Value
  ? OneOf<string | number> | Containing | Since
  : number extends Value
    ? OneOf<string | number> | Since
    : true extends Value ? OneOf<boolean | 0 | 1> : OneOf<Value>
type OneOf<Value> = Value | readonly Value[] | null | undefined

/** Matches texts that contain each of these words, ignoring case: `{ words: new Containing('简历 面试') }`. */
export class Containing {
  readonly words: string[]

  constructor(text: string) {
    this.words = searchWords(text)
  }
}

/** Matches this text and all that sort after it, such as later dates: `{ gmtCreate: new Since('2026-12') }`. */
export class Since {
  constructor(readonly first: string) {}
}
/** Matches any text but an empty one: `{ address: notEmpty }`. */
export const notEmpty = new Since(' ')

interface FindOptions<T> { by?: keyof T, latestFirst?: boolean, limit?: number, skip?: number }

/** Stores all records in one SQLite file, or in memory. A write is on the disk when its call returns. */
export class Store {
  private db: Database.Database
  private statements = new Map<string, Database.Statement>()
  private recordsByKind = new Map<string, Records<any>>()
  private depth = 0
  /** The number of records inserted since the start. */
  insertCount = 0
  private nextAnalysis = 0
  /** Called if the current transaction is rolled back. */
  private rollbackHandlers = new Set<() => void>()
  /** The SQL that has created tables and indexes in the current transaction. */
  private createdSql: string[] = []

  constructor(file = ':memory:', readonly now = () => new Date()) {
    this.db = new Database(file)
    // A killed server may still hold its lock for a moment.
    this.db.exec('pragma busy_timeout = 2000; pragma journal_mode = wal; pragma synchronous = full')
    this.noteInserts(0)
  }

  /** Updates the statistics by which SQLite chooses between indexes, whenever the number of inserts has quadrupled. */
  noteInserts(count = 1) {
    this.insertCount += count
    if (this.insertCount < this.nextAnalysis)
      return
    this.nextAnalysis = Math.max(this.insertCount, 500) * 4
    this.db.exec('pragma analysis_limit = 10000; analyze')
  }

  records<Kind extends keyof Kinds>(kind: Kind): Records<Kinds[Kind]> {
    if (!this.recordsByKind.has(kind))
      this.recordsByKind.set(kind, new Records(kind, this))
    return this.recordsByKind.get(kind)!
  }

  /** All kinds that have a table. */
  kinds() {
    const tables = this.prepared(`select name from sqlite_master where sql like 'create table%, data text not null)'`).all()
    return tables.map((table: any) => table.name as keyof Kinds)
  }

  /** Runs `work` in a transaction, or as part of the current one. */
  transaction<R>(work: () => R): R {
    if (this.depth === 0)
      this.db.exec('begin immediate')
    this.depth++
    try {
      const result = work()
      if (this.depth === 1)
        this.db.exec('commit')
      return result
    }
    catch (fault) {
      // On a full disk, SQLite has already rolled back.
      if (this.depth === 1 && this.db.inTransaction)
        this.db.exec('rollback')
      this.rollbackHandlers.forEach(handler => handler())
      if (this.depth === 1)
        this.createdSql.forEach(sql => this.db.exec(sql))
      throw fault
    }
    finally {
      this.depth--
      if (this.depth === 0) {
        this.rollbackHandlers.clear()
        this.createdSql = []
      }
    }
  }

  /** The field versions that a submitted form is based on. Each is removed once it has been checked. */
  private baseVersions: FieldVersions = {}

  /**
   * Runs `work` with optimistic locking: it fails if a submitted field has been changed elsewhere since the form was
   * loaded. `typedOver` contains the versions of the fields that the user's device knows.
   */
  withVersions<R>({ typedOver, ...fields }: { typedOver?: FieldVersions }, work: () => R): R {
    this.baseVersions = Object.fromEntries(Object.entries(typedOver ?? {}).filter(([field]) => field in fields))
    try {
      return work()
    }
    finally {
      this.baseVersions = {}
    }
  }

  /**
   * Throws if a field was changed elsewhere. Only the first change of each field name is checked, because it belongs to
   * the record of the submitted form. Other records may have fields of the same name.
   */
  checkVersions(record: object, changes: object) {
    const { baseVersions } = this
    for (const field of Object.keys(changes).filter(field => field in baseVersions)) {
      const accepted = [baseVersions[field], versionOf(changes[field as keyof object])].flat()
      if (!accepted.includes(versionOf(record[field as keyof object])))
        throw new Refusal('内容在别处更新过，请看过后再继续', 409)
      delete baseVersions[field]
    }
  }

  /** Calls `handler` if the current transaction is rolled back, for example to clear a cache of records. */
  onRollback(handler: () => void) {
    if (this.depth)
      this.rollbackHandlers.add(handler)
  }

  run(sql: string) {
    this.db.exec(sql)
  }

  /** Creates a table or an index. After a rollback it is created again, so that the next caller needn't wait for it. */
  build(sql: string) {
    this.db.exec(sql)
    if (this.depth)
      this.createdSql.push(sql)
  }

  prepared(sql: string) {
    if (!this.statements.has(sql))
      this.statements.set(sql, this.db.prepare(sql))
    return this.statements.get(sql)!
  }

  close() {
    // Merges the write-ahead log, so that a copy of this one file is complete.
    this.db.exec('pragma wal_checkpoint(truncate)')
    this.db.close()
  }
}

export class Records<T extends Stored> {
  private indexNames = new Set<string>()
  /**
   * Caches the results of counts, as counting 100,000 records takes longer than reading a page of them. Any change to a
   * record of this kind clears the cache.
   */
  private countCache = new Map<string, number>()
  /** Increases with each change to a record of this kind, except by `updateQuietly`. Caches use it as their version. */
  revision = 0
  private watchers: ((record: T) => void)[] = []

  constructor(private kind: string, private store: Store) {
    if (!/^\w+$/.test(kind))
      throw new Error(`not a name for records: ${kind}`)
    store.build(`create table if not exists "${kind}" (id integer primary key autoincrement, data text not null)`)
  }

  /**
   * Calls `listener` with each changed record, as it was before and as it is now. Caches that depend on a few records
   * use this.
   */
  watch(listener: (record: T) => void) {
    this.watchers.push(listener)
  }

  private notifyWatchers(records: T[]) {
    if (!this.watchers.length)
      return
    const notify = () => this.watchers.forEach(listener => records.forEach(record => listener(record)))
    notify()
    this.store.onRollback(notify)
  }

  find(where: Where<T> = {}, { by = 'id', latestFirst = false, limit = -1, skip = 0 }: FindOptions<T> = {}): T[] {
    const { sql, values } = this.condition(where)
    const direction = latestFirst ? 'desc' : 'asc'
    const order = `order by ${this.column(String(by))} ${direction}, id ${direction}`
    // Searches words in the index first, and then reads the matches only. The "+" keeps SQLite from reading all records
    // in their order instead.
    const isSearch = Object.values(where).some(value => value instanceof Containing && value.words.length)
    const selection = isSearch
      ? ` where id in (select id from "${this.kind}"${sql} ${order.replace(/(?<=by |, )/g, '+')} limit ? offset ?) ${order}`
      : `${sql} ${order} limit ? offset ?`
    return this.store
      .prepared(`select id, data from "${this.kind}"${selection}`)
      .all(...values, limit, skip)
      .map((row: any) => ({ ...JSON.parse(row.data), id: row.id }))
  }

  /**
   * One page of a list, as a request asks for it. Reads only these records, and creates an index for their order.
   * `show` converts them for the reply.
   */
  page<Shown = T>(
    where: Where<T>,
    query: Record<string, any>,
    {
      by = 'id',
      latestFirst = true,
      show = (record: T) => record as unknown as Shown,
    }: FindOptions<T> & { show?: (record: T) => Shown } = {},
  ): ListPage<Shown> {
    this.ensureOrderIndex(this.comparedFields(where), String(by))
    const { size, from } = pageRange(query)
    return toPage(
      this.find(where, { by, latestFirst, limit: size, skip: from }).map(record => show(record)),
      this.count(where),
      query,
    )
  }

  /** The ids, sorted by a field in descending order. They come from an index alone. */
  ids(where: Where<T>, by: keyof T): number[] {
    this.ensureOrderIndex(Object.keys(where), String(by))
    const { sql, values } = this.condition(where)
    const order = `order by ${this.column(String(by))} desc, id desc`
    // Reading all ids in one row is several times faster than reading a row for each id.
    const { ids } = this.store
      .prepared(`select json_group_array(id) as ids from (select id from "${this.kind}"${sql} ${order})`)
      .get(...values) as { ids: string }
    return JSON.parse(ids)
  }

  sum(where: Where<T>, field: keyof T): number {
    this.ensureOrderIndex(Object.keys(where), String(field))
    const { sql, values } = this.condition(where)
    return (this.store.prepared(`select total(${this.column(String(field))}) as sum from "${this.kind}"${sql}`).get(...values) as { sum: number }).sum
  }

  /** The number of distinct values of a field. */
  countDistinct(where: Where<T>, field: keyof T): number {
    this.ensureOrderIndex(Object.keys(where), String(field))
    return this.cachedFigure(`count(distinct ${this.column(String(field))})`, where)
  }

  /** Counts the records for each of these values in one query. */
  counts(field: keyof T, wanted: (number | string)[]): (value: number | string) => number {
    const column = this.asText(String(field))
    this.ensureIndex(String(field), column)
    const rows = this.store
      .prepared(
        `select ${column} as value, count(*) as n from "${this.kind}" where ${column} in (select value from json_each(?)) group by value`,
      )
      .all(JSON.stringify(wanted.map(String))) as { value: string, n: number }[]
    const found = new Map(rows.map(({ value, n }) => [value, n]))
    return value => found.get(String(value)) ?? 0
  }

  first(where: Where<T> = {}, order: FindOptions<T> = {}): T | undefined {
    return this.find(where, { ...order, limit: 1 })[0]
  }

  /** The record with this id. The id may come from a request and be of any type. */
  get(id: unknown): T | undefined {
    return ['number', 'string'].includes(typeof id) ? this.first({ id } as Where<T>) : undefined
  }

  count(where: Where<T> = {}): number {
    const fields = this.comparedFields(where)
    // An index that sorts a list by the same conditions can be used, too.
    if (fields.length > 1 && ![...this.indexNames].some(name => name.startsWith(`${fields.join('_')}_by_`)))
      this.ensureOrderIndex(fields, 'id')
    return this.cachedFigure('count(*)', where)
  }

  private cachedFigure(figure: string, where: Where<T>): number {
    const { sql, values } = this.condition(where)
    const key = JSON.stringify([figure, sql, values])
    if (!this.countCache.has(key)) {
      if (this.countCache.size > 10_000)
        this.countCache.clear()
      this.countCache.set(key, (this.store.prepared(`select ${figure} as n from "${this.kind}"${sql}`).get(...values) as any).n)
    }
    return this.countCache.get(key)!
  }

  insert(record: Draft<T>): T {
    const time = formatLongDate(this.store.now())
    const data = { gmtCreate: time, gmtModify: time, ...record, id: undefined }
    this.onChange()
    const { lastInsertRowid } = this.store.prepared(`insert into "${this.kind}" (data) values (?)`).run(JSON.stringify(data))
    this.store.noteInserts()
    const added = { ...data, id: Number(lastInsertRowid) } as unknown as T
    this.notifyWatchers([added])
    return added
  }

  /** Inserts many records at once, such as samples. Their ids are consecutive; returns the first. */
  insertAll(records: Draft<T>[]): number {
    const time = formatLongDate(this.store.now())
    this.onChange()
    const rows = records.map(record => ({ gmtCreate: time, gmtModify: time, ...record, id: undefined }))
    const { lastInsertRowid } = this.store.prepared(`insert into "${this.kind}" (data) select value from json_each(?)`).run(JSON.stringify(rows))
    this.store.noteInserts(records.length)
    const first = Number(lastInsertRowid) - records.length + 1
    if (this.watchers.length)
      this.notifyWatchers(rows.map((row, index) => ({ ...row, id: first + index }) as unknown as T))
    return first
  }

  /** Changes the given fields and returns the whole record. */
  update(id: number, changes: Partial<Draft<T>>): T {
    const before = this.get(id)
    if (!before)
      throw new Error(`no ${this.kind} ${id} to change`)
    this.store.checkVersions(before, changes)
    const after: object = {
      ...(before as object),
      gmtModify: formatLongDate(this.store.now()),
      ...changes,
      id: undefined,
    }
    this.onChange()
    this.store.prepared(`update "${this.kind}" set data = ? where id = ?`).run(JSON.stringify(after), before.id)
    const changed = { ...after, id: before.id } as T
    this.notifyWatchers([before, changed])
    return changed
  }

  /** Updates the record with this key, or inserts it (upsert). A new record also gets the fields of `defaults`. */
  put<K extends keyof Draft<T>>(key: Pick<Draft<T>, K>, whole: Omit<Draft<T>, K>): T
  put<K extends keyof Draft<T>>(key: Pick<Draft<T>, K>, changes: Partial<Draft<T>>, defaults: Omit<Draft<T>, K>): T
  put(key: object, changes: object, defaults = {}): T {
    const before = this.first(key)
    return before ? this.update(before.id, changes) : this.insert({ ...defaults, ...changes, ...key } as Draft<T>)
  }

  /** Updates a record without changing `gmtModify` and `revision`, as for a view count. */
  updateQuietly({ id, gmtModify }: T, changes: Partial<Draft<T>>): T {
    const { revision } = this
    const updated = this.update(id, { ...changes, gmtModify })
    this.revision = revision
    return updated
  }

  /** Lets ids start after `last`. Existing records move there, too. */
  startIdsAfter(last: number) {
    this.onChange()
    this.store.run(`update "${this.kind}" set id = id + ${last} where id <= ${last}`)
    this.store.run(`delete from sqlite_sequence where name = '${this.kind}'`)
    this.store.run(`insert into sqlite_sequence (name, seq) select '${this.kind}', max(${last}, ifnull(max(id), 0)) from "${this.kind}"`)
  }

  /** Returns the number of removed records. */
  remove(where: Where<T>): number {
    const { sql, values } = this.condition(where)
    if (this.watchers.length)
      this.notifyWatchers(this.find(where))
    this.onChange()
    return this.store.prepared(`delete from "${this.kind}"${sql}`).run(...values).changes
  }

  private clearCaches = () => {
    this.countCache.clear()
    this.revision++
  }

  private onChange() {
    this.clearCaches()
    this.store.onRollback(this.clearCaches)
  }

  /** The fields that are compared with a value. Those searched for words are left out. */
  private comparedFields(where: Where<T>) {
    return Object.keys(where).filter(field => !(where[field as keyof T] instanceof Containing))
  }

  private ensureOrderIndex(fields: string[], by: string) {
    const columns = [...fields.filter(field => field !== 'id').map(field => this.asText(field)), ...by === 'id' ? [] : [this.column(by)]]
    if (columns.length > 1 || by !== 'id')
      this.ensureIndex([...fields, 'by', by].join('_'), columns.join(', '))
  }

  private ensureIndex(name: string, columns: string) {
    if (this.indexNames.has(name))
      return
    const index = `${this.kind}_${name}`
    if (!this.store.prepared(`select 1 from sqlite_master where type = 'index' and name = ?`).get(index)) {
      this.store.build(`create index "${index}" on "${this.kind}" (${columns})`)
      // Without statistics, SQLite may prefer the new index to a better one. With few records that doesn't matter.
      if (this.count() > 1000)
        this.store.build(`analyze "${this.kind}"`)
    }
    this.indexNames.add(name)
  }

  /** Compares values as text, so that an id from a URL matches a number. */
  private asText(field: string) {
    return field === 'id' ? 'id' : `cast(${this.column(field)} as text)`
  }

  private column(field: string) {
    if (!/^\w+$/.test(field))
      throw new Error(`not a field of ${this.kind}: ${field}`)
    return field === 'id' ? 'id' : `(data ->> '${field}')`
  }

  /** The SQL for a condition, and its values. Creates an index for each field in it. */
  private condition(where: Where<T>) {
    const values: string[] = []
    const lowerCase = (field: string) => `lower(${this.column(field)})`
    const fields = this.comparedFields(where)
    const searchedFields = Object.keys(where).filter(field => !fields.includes(field))
    if (searchedFields.length) {
      const columns = [...fields.map(field => this.asText(field)), ...searchedFields.map(lowerCase)]
      this.ensureIndex([...fields, 'holding', ...searchedFields].join('_'), columns.join(', '))
    }
    const terms = Object.entries(where).map(([field, value]) => {
      if (value === undefined)
        throw new Error(`${this.kind} searched by "${field}" without a value`)
      if (value instanceof Containing) {
        values.push(...value.words)
        return value.words.map(() => `instr(${lowerCase(field)}, ?)`).join(' and ') || 'true'
      }
      const column = this.asText(field)
      if (field !== 'id')
        this.ensureIndex(field, column)
      if (value === null)
        return `${column} is null`
      if (value instanceof Since) {
        values.push(value.first)
        return `${column} >= ?`
      }
      const wanted = [value].flat().map(item => String(typeof item === 'boolean' ? Number(item) : item))
      values.push(...wanted)
      return wanted.length === 1 ? `${column} = ?` : `${column} in (${wanted.map(() => '?').join(', ')})`
    })
    return { sql: terms.length ? ` where ${terms.join(' and ')}` : '', values }
  }
}
