import type { ListPage } from '@domain/calls'
import type { Draft, Stored } from '@domain/records'
import type { Versions } from '@domain/versions'
import { formatLongDate } from '@domain/dates'
import { searchWords } from '@domain/searchWords'
import { versionOf } from '@domain/versions'
import Database from 'libsql'
import { pageRange, toPage } from './pagination'
import { Refusal } from './refusals'

/**
 * The kinds of records and their types. Whoever keeps a kind declares it once:
 * `declare module '@server/store' { interface Kinds { note: Note } }`
 */
export interface Kinds {}

/**
 * Fields and the values they must have; a list means one of them. "12" and 12 are the same value, and what comes from
 * outside may be anything, but for a state that has only certain values.
 */
export type Where<T> = { [Field in keyof T]?: Wanted<NonNullable<T[Field]>> }
type Wanted<Value> = string extends Value
  ? OneOf<string | number> | Containing | Since
  : number extends Value
    ? OneOf<string | number> | Since
    : true extends Value ? OneOf<boolean | 0 | 1> : OneOf<Value>
type OneOf<Value> = Value | readonly Value[] | null | undefined

/** What a text must hold somewhere, in capitals or not, word by word: `{ words: new Holding('简历 面试') }`. */
export class Containing {
  readonly words: string[]

  constructor(text: string) {
    this.words = searchWords(text)
  }
}

/** A text from this one on, such as a date: `{ gmtCreate: new Since('2026-12') }`. */
export class Since {
  constructor(readonly first: string) {}
}
/** Anything but an empty text: `{ address: filled }`. */
export const notEmpty = new Since(' ')

interface Order<T> { by?: keyof T, latestFirst?: boolean, limit?: number, skip?: number }

/** Records of every kind in one SQLite file, or in memory. What a call has written is on the disk when it returns. */
export class Store {
  private db: Database.Database
  private statements = new Map<string, Database.Statement>()
  private opened = new Map<string, Records<any>>()
  private depth = 0
  /** How many records have come since the start. */
  come = 0
  private nextLook = 0
  /** How to forget what holds only as long as the transaction under way isn't undone. */
  private unsure = new Set<() => void>()
  /** Tables and indexes that the transaction under way has made. */
  private built: string[] = []

  constructor(file = ':memory:', readonly now = () => new Date()) {
    this.db = new Database(file)
    // A server that was killed may still hold it for a moment.
    this.db.exec('pragma busy_timeout = 2000; pragma journal_mode = wal; pragma synchronous = full')
    this.grow(0)
  }

  /**
   * Which index serves best depends on how many records share a value: that is looked at anew whenever four times as
   * many have come.
   */
  grow(by = 1) {
    this.come += by
    if (this.come < this.nextLook)
      return
    this.nextLook = Math.max(this.come, 500) * 4
    this.db.exec('pragma analysis_limit = 10000; analyze')
  }

  records<Kind extends keyof Kinds>(kind: Kind): Records<Kinds[Kind]> {
    if (!this.opened.has(kind))
      this.opened.set(kind, new Records(kind, this))
    return this.opened.get(kind)!
  }

  /** All kinds that there are records of. */
  kinds() {
    const tables = this.prepared(`select name from sqlite_master where sql like 'create table%, data text not null)'`).all()
    return tables.map((table: any) => table.name as keyof Kinds)
  }

  /** All or nothing. Inside another transaction it joins that one. */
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
      // A full disk may already have ended the transaction.
      if (this.depth === 1 && this.db.inTransaction)
        this.db.exec('rollback')
      this.unsure.forEach(forget => forget())
      if (this.depth === 1)
        this.built.forEach(sql => this.db.exec(sql))
      throw fault
    }
    finally {
      this.depth--
      if (this.depth === 0) {
        this.unsure.clear()
        this.built = []
      }
    }
  }

  /** By field, what the form was typed over that is being saved, and hasn't been looked at yet. */
  private typedOver: Versions = {}

  /** Does nothing of the work where a field that it changes says something else by now (optimistic locking). */
  over<R>({ typedOver, ...sent }: { typedOver?: Versions }, work: () => R): R {
    this.typedOver = Object.fromEntries(Object.entries(typedOver ?? {}).filter(([field]) => field in sent))
    try {
      return work()
    }
    finally {
      this.typedOver = {}
    }
  }

  /** The form's own record is changed first. What follows from that elsewhere, nobody has typed. */
  checkVersions(record: object, changes: object) {
    const { typedOver } = this
    for (const field of Object.keys(changes).filter(field => field in typedOver)) {
      const known = [typedOver[field], versionOf(changes[field as keyof object])].flat()
      if (!known.includes(versionOf(record[field as keyof object])))
        throw new Refusal('内容在别处更新过，请看过后再继续', 409)
      delete typedOver[field]
    }
  }

  /** For what is remembered of the records: an undone transaction takes it along. */
  unlessUndone(forget: () => void) {
    if (this.depth)
      this.unsure.add(forget)
  }

  run(sql: string) {
    this.db.exec(sql)
  }

  /** Makes a table or an index. It stays when the transaction is undone: the next caller would wait for it again. */
  build(sql: string) {
    this.db.exec(sql)
    if (this.depth)
      this.built.push(sql)
  }

  prepared(sql: string) {
    if (!this.statements.has(sql))
      this.statements.set(sql, this.db.prepare(sql))
    return this.statements.get(sql)!
  }

  close() {
    // Whoever copies the one file has everything.
    this.db.exec('pragma wal_checkpoint(truncate)')
    this.db.close()
  }
}

export class Records<T extends Stored> {
  private indexed = new Set<string>()
  /**
   * A cache: counting a hundred thousand takes longer than reading a page of them. Any change of this kind empties
   * it.
   */
  private counted = new Map<string, number>()
  /** Another one after each change, notes aside: what is worked out from all records holds as long as it stays. */
  edition = 0
  private watchers: ((record: T) => void)[] = []

  constructor(private kind: string, private store: Store) {
    if (!/^\w+$/.test(kind))
      throw new Error(`not a name for records: ${kind}`)
    store.build(`create table if not exists "${kind}" (id integer primary key autoincrement, data text not null)`)
  }

  /**
   * Hears of each record that changes, as it was and as it is: what is worked out from a few of many holds as long as
   * those do.
   */
  watch(hear: (record: T) => void) {
    this.watchers.push(hear)
  }

  private tell(records: T[]) {
    if (!this.watchers.length)
      return
    const tell = () => this.watchers.forEach(hear => records.forEach(record => hear(record)))
    tell()
    this.store.unlessUndone(tell)
  }

  find(where: Where<T> = {}, { by = 'id', latestFirst = false, limit = -1, skip = 0 }: Order<T> = {}): T[] {
    const { sql, values } = this.condition(where)
    const direction = latestFirst ? 'desc' : 'asc'
    const order = `order by ${this.column(String(by))} ${direction}, id ${direction}`
    // What holds a word is found in the index alone, and only then read: "+" keeps SQLite from reading in the order.
    const isSearch = Object.values(where).some(value => value instanceof Containing && value.words.length)
    const chosen = isSearch
      ? ` where id in (select id from "${this.kind}"${sql} ${order.replace(/(?<=by |, )/g, '+')} limit ? offset ?) ${order}`
      : `${sql} ${order} limit ? offset ?`
    return this.store
      .prepared(`select id, data from "${this.kind}"${chosen}`)
      .all(...values, limit, skip)
      .map((row: any) => ({ ...JSON.parse(row.data), id: row.id }))
  }

  /**
   * The page of a long list that a caller has asked for: only these records are read. An index keeps each order that is
   * asked for. `show` makes what is sent.
   */
  page<Shown = T>(
    where: Where<T>,
    asked: Record<string, any>,
    {
      by = 'id',
      latestFirst = true,
      show = (record: T) => record as unknown as Shown,
    }: Order<T> & { show?: (record: T) => Shown } = {},
  ): ListPage<Shown> {
    this.keepOrder(this.ordered(where), String(by))
    const { size, from } = pageRange(asked)
    return toPage(
      this.find(where, { by, latestFirst, limit: size, skip: from }).map(record => show(record)),
      this.count(where),
      asked,
    )
  }

  /** Only the ids, the latest first: an index holds them in their order, and no record is read. */
  ids(where: Where<T>, by: keyof T): number[] {
    this.keepOrder(Object.keys(where), String(by))
    const { sql, values } = this.condition(where)
    const order = `order by ${this.column(String(by))} desc, id desc`
    // One row with all of them comes several times faster than a row for each.
    const { ids } = this.store
      .prepared(`select json_group_array(id) as ids from (select id from "${this.kind}"${sql} ${order})`)
      .get(...values) as { ids: string }
    return JSON.parse(ids)
  }

  sum(where: Where<T>, field: keyof T): number {
    this.keepOrder(Object.keys(where), String(field))
    const { sql, values } = this.condition(where)
    return (this.store.prepared(`select total(${this.column(String(field))}) as sum from "${this.kind}"${sql}`).get(...values) as { sum: number }).sum
  }

  /** How many different values a field has. */
  different(where: Where<T>, field: keyof T): number {
    this.keepOrder(Object.keys(where), String(field))
    return this.known(`count(distinct ${this.column(String(field))})`, where)
  }

  /** How many records there are for each of these values, counted together. */
  counts(field: keyof T, wanted: (number | string)[]): (value: number | string) => number {
    const column = this.compared(String(field))
    this.index(String(field), column)
    const rows = this.store
      .prepared(
        `select ${column} as value, count(*) as n from "${this.kind}" where ${column} in (select value from json_each(?)) group by value`,
      )
      .all(JSON.stringify(wanted.map(String))) as { value: string, n: number }[]
    const found = new Map(rows.map(({ value, n }) => [value, n]))
    return value => found.get(String(value)) ?? 0
  }

  first(where: Where<T> = {}, order: Order<T> = {}): T | undefined {
    return this.find(where, { ...order, limit: 1 })[0]
  }

  /** The record with this id, which may come from outside as whatever it likes. */
  get(id: unknown): T | undefined {
    return ['number', 'string'].includes(typeof id) ? this.first({ id } as Where<T>) : undefined
  }

  count(where: Where<T> = {}): number {
    const fields = this.ordered(where)
    // The index of a list that is chosen by the same fields serves as well.
    if (fields.length > 1 && ![...this.indexed].some(name => name.startsWith(`${fields.join('_')}_by_`)))
      this.keepOrder(fields, 'id')
    return this.known('count(*)', where)
  }

  private known(figure: string, where: Where<T>): number {
    const { sql, values } = this.condition(where)
    const question = JSON.stringify([figure, sql, values])
    if (!this.counted.has(question)) {
      if (this.counted.size > 10_000)
        this.counted.clear()
      this.counted.set(question, (this.store.prepared(`select ${figure} as n from "${this.kind}"${sql}`).get(...values) as any).n)
    }
    return this.counted.get(question)!
  }

  insert(record: Draft<T>): T {
    const time = formatLongDate(this.store.now())
    const data = { gmtCreate: time, gmtModify: time, ...record, id: undefined }
    this.changed()
    const { lastInsertRowid } = this.store.prepared(`insert into "${this.kind}" (data) values (?)`).run(JSON.stringify(data))
    this.store.grow()
    const added = { ...data, id: Number(lastInsertRowid) } as unknown as T
    this.tell([added])
    return added
  }

  /** Many at once, such as sample content. Their ids follow one another from the one that is answered. */
  insertAll(records: Draft<T>[]): number {
    const time = formatLongDate(this.store.now())
    this.changed()
    const rows = records.map(record => ({ gmtCreate: time, gmtModify: time, ...record, id: undefined }))
    const { lastInsertRowid } = this.store.prepared(`insert into "${this.kind}" (data) select value from json_each(?)`).run(JSON.stringify(rows))
    this.store.grow(records.length)
    const first = Number(lastInsertRowid) - records.length + 1
    if (this.watchers.length)
      this.tell(rows.map((row, index) => ({ ...row, id: first + index }) as unknown as T))
    return first
  }

  /** Changes the given fields only, and answers the whole record. */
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
    this.changed()
    this.store.prepared(`update "${this.kind}" set data = ? where id = ?`).run(JSON.stringify(after), before.id)
    const changed = { ...after, id: before.id } as T
    this.tell([before, changed])
    return changed
  }

  /**
   * An upsert: the one record with this key is changed, or added where there is none. Where it begins with more than
   * `changes`, that is `fresh`.
   */
  put<K extends keyof Draft<T>>(key: Pick<Draft<T>, K>, whole: Omit<Draft<T>, K>): T
  put<K extends keyof Draft<T>>(key: Pick<Draft<T>, K>, changes: Partial<Draft<T>>, fresh: Omit<Draft<T>, K>): T
  put(key: object, changes: object, fresh = {}): T {
    const before = this.first(key)
    return before ? this.update(before.id, changes) : this.insert({ ...fresh, ...changes, ...key } as Draft<T>)
  }

  /** Notes what isn't a change of its owner's, such as a reading: the time of the last change stays. */
  note({ id, gmtModify }: T, changes: Partial<Draft<T>>): T {
    const { edition } = this
    const noted = this.update(id, { ...changes, gmtModify })
    this.edition = edition
    return noted
  }

  /** Ids begin after this one, also those of the records that are there. */
  countFrom(last: number) {
    this.changed()
    this.store.run(`update "${this.kind}" set id = id + ${last} where id <= ${last}`)
    this.store.run(`delete from sqlite_sequence where name = '${this.kind}'`)
    this.store.run(`insert into sqlite_sequence (name, seq) select '${this.kind}', max(${last}, ifnull(max(id), 0)) from "${this.kind}"`)
  }

  /** Answers how many there were. */
  remove(where: Where<T>): number {
    const { sql, values } = this.condition(where)
    if (this.watchers.length)
      this.tell(this.find(where))
    this.changed()
    return this.store.prepared(`delete from "${this.kind}"${sql}`).run(...values).changes
  }

  private recount = () => {
    this.counted.clear()
    this.edition++
  }

  private changed() {
    this.recount()
    this.store.unlessUndone(this.recount)
  }

  /** Fields that an index can hold. */
  private ordered(where: Where<T>) {
    return Object.keys(where).filter(field => !(where[field as keyof T] instanceof Containing))
  }

  private keepOrder(fields: string[], by: string) {
    const columns = [...fields.filter(field => field !== 'id').map(field => this.compared(field)), ...by === 'id' ? [] : [this.column(by)]]
    if (columns.length > 1 || by !== 'id')
      this.index([...fields, 'by', by].join('_'), columns.join(', '))
  }

  private index(name: string, columns: string) {
    if (this.indexed.has(name))
      return
    const index = `${this.kind}_${name}`
    if (!this.store.prepared(`select 1 from sqlite_master where type = 'index' and name = ?`).get(index)) {
      this.store.build(`create index "${index}" on "${this.kind}" (${columns})`)
      // Before the query planner knows it, a new one may be taken where an old one serves. Few records are read anyway.
      if (this.count() > 1000)
        this.store.build(`analyze "${this.kind}"`)
    }
    this.indexed.add(name)
  }

  /** Texts are compared, so that ids from an address match. */
  private compared(field: string) {
    return field === 'id' ? 'id' : `cast(${this.column(field)} as text)`
  }

  private column(field: string) {
    if (!/^\w+$/.test(field))
      throw new Error(`not a field of ${this.kind}: ${field}`)
    return field === 'id' ? 'id' : `(data ->> '${field}')`
  }

  /** Each field that is ever asked for gets an index. */
  private condition(where: Where<T>) {
    const values: string[] = []
    const lower = (field: string) => `lower(${this.column(field)})`
    const fields = this.ordered(where)
    const searched = Object.keys(where).filter(field => !fields.includes(field))
    if (searched.length) {
      const columns = [...fields.map(field => this.compared(field)), ...searched.map(lower)]
      this.index([...fields, 'holding', ...searched].join('_'), columns.join(', '))
    }
    const terms = Object.entries(where).map(([field, value]) => {
      if (value === undefined)
        throw new Error(`${this.kind} asked by "${field}" without a value`)
      if (value instanceof Containing) {
        values.push(...value.words)
        return value.words.map(() => `instr(${lower(field)}, ?)`).join(' and ') || 'true'
      }
      const column = this.compared(field)
      if (field !== 'id')
        this.index(field, column)
      if (value === null)
        return `${column} is null`
      if (value instanceof Since) {
        values.push(value.first)
        return `${column} >= ?`
      }
      const wanted = [value].flat().map(one => String(typeof one === 'boolean' ? Number(one) : one))
      values.push(...wanted)
      return wanted.length === 1 ? `${column} = ?` : `${column} in (${wanted.map(() => '?').join(', ')})`
    })
    return { sql: terms.length ? ` where ${terms.join(' and ')}` : '', values }
  }
}
