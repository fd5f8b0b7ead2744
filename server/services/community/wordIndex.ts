import type { Store } from '../../store'
import { searchWords } from '@domain/searchWords'
import { keepPieces, nearest } from '../textIndex'

/**
 * Chinese has no blanks between its words, so each pair of neighbours counts as one, and the last letter alone:
 * "简历Java" is "简历 历 java". A text that is looked for may end within a word.
 */
function tokens(text: string, wanted = false) {
  const runs = text.toLowerCase().match(/\p{Script=Han}+|[^\P{L}\p{Script=Han}]+|\p{N}+/gu) ?? []
  return runs.flatMap((run, index) => {
    const found = /\p{Script=Han}/u.test(run) ? [...run].map((letter, index, all) => letter + (all[index + 1] ?? '')) : [run]
    return wanted && index === runs.length - 1 && found.length > 1 ? found.slice(0, -1) : found
  })
}

/** What is looked for, in the words of the index. */
const matching = (keywords: string) =>
  searchWords(keywords)
    .map(word => tokens(word, true).join(' '))
    .filter(Boolean)
    .map(phrase => `"${phrase}"*`)
    .join(' AND ')

/** Finds texts by what stands in them, however many there are: a full-text index. */
export class WordIndex {
  constructor(private store: Store, private name: string) {
    store.run(`create virtual table if not exists "${name}" using fts5(title, words, content='', contentless_delete=1)`)
    keepPieces(store, name)
  }

  /** The last id that was put in. */
  last(): number {
    return (this.store.prepared(`select max(rowid) as last from "${this.name}"`).get() as any).last ?? 0
  }

  put(id: number, title: string, text: string) {
    const [titleTokens, textTokens] = [title, text].map(words => tokens(words).join(' '))
    this.store.prepared(`insert or replace into "${this.name}" (rowid, title, words) values (?, ?, ?)`).run(id, titleTokens, textTokens)
  }

  remove(id: number) {
    this.store.prepared(`delete from "${this.name}" where rowid = ?`).run(id)
  }

  /** The latest texts that hold every word that was asked for. */
  latest(keywords: string, most: number) {
    const wanted = matching(keywords)
    return wanted
      ? this.store
          .prepared(`select rowid as id from "${this.name}" where "${this.name}" match ? order by rowid desc limit ?`)
          .all(wanted, most)
          .map((row: any) => row.id as number)
      : []
  }

  /** Texts that hold the rarest parts of a question: these say most about it. */
  near(question: string, most: number): number[] {
    return nearest(this.store, this.name, [...new Set(tokens(question, true))], most)
  }

  /** Texts that hold every word that was asked for, those with the words in their title first. */
  find(keywords: string, { size, from }: { size: number, from: number }) {
    const wanted = matching(keywords)
    if (!wanted)
      return { ids: [], total: 0 }
    const found = `from "${this.name}" where "${this.name}" match ?`
    const rows = this.store.prepared(`select rowid as id ${found} order by bm25("${this.name}", 8, 1) limit ? offset ?`).all(wanted, size, from)
    const { n } = this.store.prepared(`select count(*) as n ${found}`).get(wanted) as { n: number }
    return { ids: rows.map((row: any) => row.id as number), total: n }
  }
}
