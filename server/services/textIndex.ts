import type { Store } from '../store'

/** Pairs of neighbouring characters, and whole words of other scripts: any part of a text is found by them. */
function pieces(text: string) {
  const runs = text.toLowerCase().match(/[\u3400-\u9FFF]+|[a-z0-9+#]+/g) ?? []
  return runs.map(run => /^[a-z0-9+#]/.test(run) ? [run] : [...run].map((_, place) => run.slice(place, place + 2)))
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

/** Lets a full-text index say how many of its texts hold a piece. */
export function keepPieces(store: Store, index: string) {
  store.run(`create virtual table if not exists "${index}Piece" using fts5vocab("${index}", row)`)
}

/** The texts of an index that have most in common with these pieces: the rarest of them say most. */
export function nearest(store: Store, index: string, pieces: string[], limit: number): number[] {
  const rarest = store
    .prepared(`select term from "${index}Piece" where term in (select value from json_each(?)) order by doc limit 5`)
    .all(JSON.stringify(pieces.slice(0, 60))) as { term: string }[]
  const match = rarest.map(({ term }) => `"${term}"`).join(' OR ')
  return match
    ? store.prepared(`select rowid as id from "${index}" where "${index}" match ? order by rank limit ?`).all(match, limit).map((row: any) => row.id)
    : []
}

/** Finds texts by any part of them in a few milliseconds, however many there are. */
export class TextIndex {
  constructor(private store: Store, private name: string) {
    store.run(`create virtual table if not exists "${name}" using fts5(words, content = '', contentless_delete = 1, tokenize = "unicode61 tokenchars '+#'")`)
    keepPieces(store, name)
  }

  /** Takes in a text that is new. */
  add(id: number, text: string) {
    this.store.prepared(`insert into "${this.name}" (rowid, words) values (?, ?)`).run(id, pieces(text).flat().join(' '))
  }

  change(id: number, text: string) {
    this.remove(id)
    this.add(id, text)
  }

  remove(id: number) {
    this.store.prepared(`delete from "${this.name}" where rowid = ?`).run(id)
  }

  /** The highest id that stands in it. */
  last() {
    return (this.store.prepared(`select max(rowid) as id from "${this.name}"`).get() as { id: number | null }).id ?? 0
  }

  /** The texts that hold all words of the question, the latest first. */
  find(question: string, limit: number) {
    const terms = pieces(question).slice(0, 40).map((run) => {
      // The last character stands alone where it ends a text, so a phrase ends with the pair before it.
      const phrase = run.length > 1 ? run.slice(0, -1) : run
      return `"${phrase.join(' ')}"${phrase.at(-1)!.length === 1 || /^[a-z0-9+#]/.test(phrase[0]) ? ' *' : ''}`
    })
    return terms.length
      ? this.store
          .prepared(`select rowid as id from "${this.name}" where words match ? order by rowid desc limit ?`)
          .all(terms.join(' AND '), limit)
          .map((row: any) => row.id as number)
      : []
  }

  /** The texts that have most in common with this one. */
  similar(text: string, limit: number) {
    return nearest(this.store, this.name, pairs(text), limit)
  }
}
