import { waitFor } from '@testing-library/dom'

/** Whether an element is hidden, such as a closed popup. Elements with a closing animation count as hidden. */
const isHidden = (element: Element) =>
  (element as HTMLElement).style?.display === 'none' || (element as HTMLElement).hidden || element.matches('[class*="-leave-"]')

function isVisible(element: Element | null): boolean {
  return !element || (!isHidden(element) && isVisible(element.parentElement))
}

/** The visible text of an element. */
export const textOf = (element: Element) => read(element).replace(/\s+/g, ' ').trim()

function read(node: Node): string {
  if (node instanceof Element)
    return isHidden(node) ? '' : [...node.childNodes].map(read).join('')
  return node instanceof Text ? node.data : ''
}

/** Selects everything that can be tapped. */
const controls = 'button, a, label, [role=button], [role=tab], [role=radio], [role=checkbox], [role=switch], .van-cell, [data-tap]'

export const visibleElements = (selector: string) => [...document.querySelectorAll(selector)].filter(isVisible)

/** Waits until `find` returns an element. */
export const waitUntilFound = <Found>(find: () => Found | undefined, description: string) => waitFor(() => {
  const found = find()
  if (!found)
    throw new Error(`${description} isn't visible on:\n${textOf(document.body)}`)
  return found
})

/**
 * Finds what a user taps to choose this text. Prefers a control with exactly this text or label, then any element with
 * exactly this text, and then a control that contains it. Of several elements it returns the one whose control has the
 * shortest text.
 */
export function findControl(text: string) {
  const exact = visibleElements(controls)
    .filter(control => control.getAttribute('aria-label') === text || textOf(control) === text)
  const length = (element: Element) => textOf(element.closest(controls) ?? document.body).length
  const shortest = (elements: Element[]) => elements.reverse().sort((a, b) => length(a) - length(b))[0]
  const found = exact.at(-1)
    ?? shortest(visibleElements('body *').filter(element => textOf(element) === text))
    ?? shortest(visibleElements(controls).filter(control => textOf(control).includes(text)))
  return found as HTMLElement | undefined
}

/** Finds the field with this label, name or placeholder. */
export function findField(label: string) {
  const fields = visibleElements('input:not([readonly]), textarea, [contenteditable=true]')
  const names = (field: Element) => ['placeholder', 'aria-label', 'name'].map(name => field.getAttribute(name))
  return fields.find(field => names(field).includes(label))
    ?? fields.find(field => textOf(field.closest('.van-field, label') ?? field).startsWith(label))
    ?? fields.find(field => field.getAttribute('placeholder')?.includes(label))
}
