import type { Store } from '../store'

/**
 * Chinese has no blanks between its words, so each pair of neighbours counts as one, and the last character alone; of
 * other scripts it's whole words: 简历C++ is 简历, 历 and c++.
 */
export function pieces(text: string) {
  const runs = text.toLowerCase().match(/\p{Script=Han}+|(?:(?!\p{Script=Han})[\p{L}\p{N}][+#]*)+/gu) ?? []
  return runs.map(run =>
    /\p{Script=Han}/u.test(run) ? [...run].map((letter, place, all) => letter + (all[place + 1] ?? '')) : [run])
}

const pairs = (text: string) => [...new Set(pieces(text).flat().filter(piece => piece.length > 1))]
/** How much of a text stands in another one, from 0 to 1. */
export function shareOf(text: string, other: string) {
  const [wanted, there] = [pairs(text), new Set(pairs(other))]
  return wanted.filter(pair => there.has(pair)).length / Math.max(wanted.length, 1)
}

/** Whether a text is still the other one, changed, and not something else that was written in its place. */
export const isRevised = (text: string, before: string) =>
  Math.max(shareOf(text, before), shareOf(before, text)) > 0.5

/** What holds every part of a question. The last character of a run stands alone in texts that end there. */
const holding = (question: string) =>
  pieces(question)
    .slice(0, 40)
    .map(run => `"${(run.length > 1 ? run.slice(0, -1) : run).join(' ')}"*`)
    .join(' AND ')

/** Finds texts by any part of them in a few milliseconds, however many there are: a full-text index. */
export class TextIndex {
  constructor(private store: Store, private name: string) {
    store.run(`create virtual table if not exists "${name}" using fts5(title, words, content = '', contentless_delete = 1, tokenize = "unicode61 tokenchars '+#'")`)
    store.run(`create virtual table if not exists "${name}Piece" using fts5vocab("${name}", row)`)
  }

  /** Takes a text in, or its new words. */
  put(id: number, words: string, title = '') {
    const parts = [title, words].map(text => pieces(text).flat().join(' '))
    this.store.prepared(`insert or replace into "${this.name}" (rowid, title, words) values (?, ?, ?)`).run(id, ...parts)
  }

  remove(id: number) {
    this.store.prepared(`delete from "${this.name}" where rowid = ?`).run(id)
  }

  /** Forgets all texts. */
  clear() {
    this.store.run(`insert into "${this.name}" ("${this.name}") values ('delete-all')`)
  }

  /** The highest id that stands in it. */
  last() {
    return (this.store.prepared(`select max(rowid) as id from "${this.name}"`).get() as { id: number | null }).id ?? 0
  }

  private matching(match: string, order: string, limit: number, skip = 0) {
    return match
      ? this.store
          .prepared(`select rowid as id from "${this.name}" where "${this.name}" match ? order by ${order} limit ? offset ?`)
          .all(match, limit, skip)
          .map((row: any) => row.id as number)
      : []
  }

  /** The texts that hold all words of the question, the latest first. */
  latest(question: string, limit: number) {
    return this.matching(holding(question), 'rowid desc', limit)
  }

  /** The same page by page, those with the words in their title first. */
  best(question: string, { size, from }: { size: number, from: number }) {
    const match = holding(question)
    const { n } = match
      ? this.store.prepared(`select count(*) as n from "${this.name}" where "${this.name}" match ?`).get(match) as { n: number }
      : { n: 0 }
    return { ids: this.matching(match, `bm25("${this.name}", 8, 1)`, size, from), total: n }
  }

  /** The texts that have most in common with this one: its rarest pieces say most. */
  similar(text: string, limit: number) {
    const rarest = this.store
      .prepared(`select term from "${this.name}Piece" where term in (select value from json_each(?)) order by doc limit 5`)
      .all(JSON.stringify(pairs(text).slice(0, 60))) as { term: string }[]
    return this.matching(rarest.map(({ term }) => `"${term}"`).join(' OR '), 'rank', limit)
  }
}
