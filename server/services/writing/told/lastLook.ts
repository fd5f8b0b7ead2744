import type { Word } from './leads'
import type { Deed } from './phrases'

/** How much of the end was taken over: all of 在厂里, of 给工厂 that became 为工厂 the 工厂. */
function copied({ said = '', text }: { said?: string, text: string }) {
  let length = 0
  while (length < said.length && said.at(-1 - length) === text.at(-1 - length)) length++
  return said.slice(said.length - length)
}

/**
 * What must stand whole in the lines, of all that was told in one breath: whatever no row and no rule has replaced,
 * moved or left out. Neighbours that were taken over as they are belong together, so that no name is torn apart.
 */
export function owedBy(lead: Word[], deeds: Deed[]) {
  const owed = ['']
  for (const word of lead) {
    const isMoved = /time|every|once/.test(word.kind)
    const part = isMoved ? '' : copied(word)
    if (part === word.said)
      owed.push(owed.pop() + part)
    else owed.push(part)
  }
  for (const deed of deeds) {
    if (deed.text === deed.said)
      owed.push(owed.pop() + deed.said, '')
    else owed.push(deed.text.includes(deed.thing) ? deed.thing : '', '')
  }
  return owed.filter(text => text.length > 1)
}

/** What was counted; one of something is a way of speaking. */
export const figuresIn = (text: string) => text.match(/\d[\d.]*|[二两三四五六七八九十百千万几]{2,}/g) ?? []

const plain = (text: string) => text.replace(/\s/g, '').toLowerCase()
/** Whether the lines hold all of it. */
export const standsIn = (lines: string, owed: string[]) => owed.every(text => plain(lines).includes(plain(text)))
