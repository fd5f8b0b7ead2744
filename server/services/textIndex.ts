import type { Store } from '../store'

/**
 * Splits a text into search terms, in a list for each run of one script. Chinese has no spaces between words, so every
 * two neighbouring characters are a term, and the last one alone. In other scripts, each word is a term: 简历C++ has the
 * terms 简历, 历 and c++.
 */
export function searchTerms(text: string) {
  const runs = text.toLowerCase().match(/\p{Script=Han}+|(?:(?!\p{Script=Han})[\p{L}\p{N}][+#]*)+/gu) ?? []
  return runs.map(run =>
    /\p{Script=Han}/u.test(run) ? [...run].map((character, index, all) => character + (all[index + 1] ?? '')) : [run])
}

const termsOf = (text: string) => [...new Set(searchTerms(text).flat().filter(piece => piece.length > 1))]
/** The share of a text's terms that another text contains, from 0 to 1. */
export function shareOf(text: string, other: string) {
  const [wanted, contained] = [termsOf(text), new Set(termsOf(other))]
  return wanted.filter(pair => contained.has(pair)).length / Math.max(wanted.length, 1)
}

/** Whether a text is a revision of another one, and not a different text. */
export const isRevised = (text: string, before: string) =>
  Math.max(shareOf(text, before), shareOf(before, text)) > 0.5

/**
 * A full-text query for all terms of a question. The single last character is left out, as it is only a term in texts
 * that end with it.
 */
const queryForAll = (question: string) =>
  searchTerms(question)
    .slice(0, 40)
    .map(run => `"${(run.length > 1 ? run.slice(0, -1) : run).join(' ')}"*`)
    .join(' AND ')

/** A full-text index, which finds texts by any part of them within milliseconds. */
export class TextIndex {
  constructor(private store: Store, private name: string) {
    store.run(`create virtual table if not exists "${name}" using fts5(title, words, content = '', contentless_delete = 1, tokenize = "unicode61 tokenchars '+#'")`)
    store.run(`create virtual table if not exists "${name}Piece" using fts5vocab("${name}", row)`)
  }

  /** Adds a text, or replaces it. */
  put(id: number, words: string, title = '') {
    const parts = [title, words].map(text => searchTerms(text).flat().join(' '))
    this.store.prepared(`insert or replace into "${this.name}" (rowid, title, words) values (?, ?, ?)`).run(id, ...parts)
  }

  remove(id: number) {
    this.store.prepared(`delete from "${this.name}" where rowid = ?`).run(id)
  }

  clear() {
    this.store.run(`insert into "${this.name}" ("${this.name}") values ('delete-all')`)
  }

  /** The highest id in the index. */
  lastId() {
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

  /** The ids of the texts that contain all terms of a question, the latest first. */
  latest(question: string, limit: number) {
    return this.matching(queryForAll(question), 'rowid desc', limit)
  }

  /** One page of the ids of texts that contain all terms of a question. Matches in the title come first. */
  best(question: string, { size, from }: { size: number, from: number }) {
    const match = queryForAll(question)
    const { n } = match
      ? this.store.prepared(`select count(*) as n from "${this.name}" where "${this.name}" match ?`).get(match) as { n: number }
      : { n: 0 }
    return { ids: this.matching(match, `bm25("${this.name}", 8, 1)`, size, from), total: n }
  }

  /** The ids of the texts that share the rarest terms of `text`. */
  similar(text: string, limit: number) {
    const rarest = this.store
      .prepared(`select term from "${this.name}Piece" where term in (select value from json_each(?)) order by doc limit 5`)
      .all(JSON.stringify(termsOf(text).slice(0, 60))) as { term: string }[]
    return this.matching(rarest.map(({ term }) => `"${term}"`).join(' OR '), 'rank', limit)
  }
}
