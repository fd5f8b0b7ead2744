import type { Store } from '../../store'
import { searchWords } from '@domain/searchWords'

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

/** Finds texts by what stands in them, however many there are: a full-text index. */
export class WordIndex {
  constructor(private store: Store, private name: string) {
    store.run(`create virtual table if not exists "${name}" using fts5(title, words, content='', contentless_delete=1)`)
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

  /** Texts that hold every word that was asked for, those with the words in their title first. */
  find(keywords: string, { size, from }: { size: number, from: number }) {
    const phrases = searchWords(keywords).map(word => tokens(word, true).join(' ')).filter(Boolean)
    const wanted = phrases.map(phrase => `"${phrase}"*`).join(' AND ')
    if (!wanted)
      return { ids: [], total: 0 }
    const matching = `from "${this.name}" where "${this.name}" match ?`
    const found = this.store.prepared(`select rowid as id ${matching} order by bm25("${this.name}", 8, 1) limit ? offset ?`).all(wanted, size, from)
    const { n } = this.store.prepared(`select count(*) as n ${matching}`).get(wanted) as { n: number }
    return { ids: found.map((row: any) => row.id as number), total: n }
  }
}
