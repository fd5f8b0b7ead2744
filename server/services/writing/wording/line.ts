import { wordsIn } from '../wordLists'

/** Punctuation that ends a clause. Commas and dots within numbers and addresses don't. */
export const clauseEnds = /[，。；！？：;!?…]|[,.]\B/
/** The source of `clauseEnds`, for other patterns. */
export const clauseEndSource = `(?:${clauseEnds.source})`
const atClauseEnd = new RegExp(`^${clauseEndSource}`)

/** A line with its words, and the positions where words begin. */
export class LineOfWords {
  readonly words: readonly string[]
  readonly starts: Set<number>

  constructor(readonly text: string) {
    this.words = wordsIn(text)
    let place = 0
    this.starts = new Set([0, ...this.words.map(word => (place += word.length))])
  }

  /** The word at a position. */
  wordAt(place: number) {
    let end = 0
    return this.words.find(word => (end += word.length) > place) ?? ''
  }

  /** The whole words between two positions. */
  between(start: number, end: number) {
    let place = 0
    return this.words.filter((word) => {
      place += word.length
      return place > start && place <= end
    })
  }

  /** Whether a clause ends at a position. */
  isClauseEnd(place: number) {
    return atClauseEnd.test(this.text.slice(place))
  }

  /** Where the clause at a position begins. */
  clauseStart(place: number) {
    let start = place
    while (start > 0 && !this.isClauseEnd(start - 1)) start--
    return start
  }

  /** The clause at a position. */
  clause(place: number) {
    let end = place
    while (end < this.text.length && !this.isClauseEnd(end)) end++
    return this.text.slice(this.clauseStart(place), end)
  }
}
