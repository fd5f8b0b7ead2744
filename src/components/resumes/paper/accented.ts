import type { FunctionalComponent } from 'vue'
import { h } from 'vue'

const latin = '\\u0300-\\u036FA-Za-z\\xC0-\\xD6\\xD8-\\xF6\\xF8-\\u024F\\u1E00-\\u1EFF'
/** Words that follow one another: a name keeps one face. */
const phrase = new RegExp(`[${latin}]+(?:[ .'’-]+[${latin}]+)*`, 'g')
/** Letters that the usual faces have in another file than a to z, or not at all. */
const rare = /[\u0300-\u036F\u0100-\u024F\u1E00-\u1EFF]/

/** Of the faces that a resume may be set in, these have serifs. */
const serifs = [2, 3, 12, 13]
/** A face that has them all. */
export const accentedFace = (font: number) => serifs.includes(font) ? '\'Whole Serif\'' : '\'Whole Sans\''

/** A text in pieces: every other one is for a face that has all its letters. */
function accentedIn(text: string) {
  let end = 0
  const pieces = [...text.matchAll(phrase)].filter(([words]) => rare.test(words)).flatMap(({ 0: words, index }) => {
    const before = text.slice(end, index)
    end = index + words.length
    return [before, words]
  })
  return [...pieces, text.slice(end)]
}

/** A text whose words stay whole in every language. The style sheet of resumes has its own thoughts about a `span`. */
export const Words: FunctionalComponent<{ text: string }> = ({ text }) => {
  const pieces = accentedIn(text)
  if (pieces.length > 1)
    void import('./accented.css')
  return pieces.map((piece, index) => index % 2 ? h('bdi', { class: 'accented' }, piece) : piece)
}
Words.props = ['text']

/** The same for what is drawn already. */
export function keepWhole(drawn: Element) {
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
