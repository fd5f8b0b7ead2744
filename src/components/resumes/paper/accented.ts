import type { FunctionalComponent } from 'vue'
import { h } from 'vue'

const latin = '\\u0300-\\u036FA-Za-z\\xC0-\\xD6\\xD8-\\xF6\\xF8-\\u024F\\u1E00-\\u1EFF'
/** Several words in a row, so that a whole name uses the same font. */
const phrase = new RegExp(`[${latin}]+(?:[ .'’-]+[${latin}]+)*`, 'g')
/** Accented letters, such as ā. Normal fonts lack them, or have them in a different file than a to z. */
const rare = /[\u0300-\u036F\u0100-\u024F\u1E00-\u1EFF]/

/** Ids of the resume fonts with serifs. */
const serifs = [2, 3, 12, 13]
/** The font for words with accented letters, to match the given resume font. */
export const accentedFace = (font: number) => serifs.includes(font) ? '\'Whole Serif\'' : '\'Whole Sans\''

/** Splits a text. Every second piece needs the font for accented letters. */
function accentedIn(text: string) {
  let end = 0
  const pieces = [...text.matchAll(phrase)].filter(([words]) => rare.test(words)).flatMap(({ 0: words, index }) => {
    const before = text.slice(end, index)
    end = index + words.length
    return [before, words]
  })
  return [...pieces, text.slice(end)]
}

/** A text that uses the font for accented letters where needed. With `bdi`, as `resume.css` has rules for `span`. */
export const AccentedText: FunctionalComponent<{ text: string }> = ({ text }) => {
  const pieces = accentedIn(text)
  if (pieces.length > 1)
    void import('./accented.css')
  return pieces.map((piece, index) => index % 2 ? h('bdi', { class: 'accented' }, piece) : piece)
}
AccentedText.props = ['text']

/** Marks words with accented letters in an existing element, so that they use the font for them. */
export function markAccentedWords(drawn: Element) {
  const texts = document.createTreeWalker(drawn, NodeFilter.SHOW_TEXT)
  const found: Text[] = []
  while (texts.nextNode())
    found.push(texts.currentNode as Text)
  for (const text of found) {
    const { namespaceURI } = text.parentElement!
    const tag = namespaceURI?.endsWith('svg') ? 'tspan' : 'bdi'
    text.replaceWith(...accentedIn(text.data).map((piece, index) => {
      const words = document.createElementNS(namespaceURI, tag)
      words.classList.add('accented')
      words.textContent = piece
      return index % 2 ? words : piece
    }))
  }
}
