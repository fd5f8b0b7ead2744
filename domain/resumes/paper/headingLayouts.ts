import type { SectionKey } from '../sections'

/**
 * A layout for the heading of an entry: the kinds of sections that use it ('' for all others), then one or two lines
 * of cells. A cell such as "name 32" has a part of the entry and its width in percent. The part `text` is the whole
 * heading as one text, and `subtitle` everything after the name. A cell with "?" is left out if it is empty.
 */
type Layout = [kinds: string, first: string, second?: string]

/**
 * The layouts by language, number of lines, and position of the dates. Headings of one line are a single text or have
 * columns.
 */
const layouts: Record<string, Layout[]> = {
  'zh one right text': [['', 'text 72, dates 28']],
  'zh one right columns': [
    ['practice schoolyard', 'name 32, department 20, role 20, dates 28'],
    ['education', 'name 32, role 20, degree 20, dates 28'],
    ['', 'name 52, role? 20, dates 28'],
  ],
  'zh one left text': [['project research', 'dates 24, text 72'], ['', 'dates 28, text 72']],
  'zh one left columns': [
    ['practice schoolyard', 'dates 28, name 32, department 20, role 20'],
    ['education', 'dates 28, name 32, role 20, degree 20'],
    ['', 'dates 24, name 42, role 34'],
  ],
  'zh two right': [
    ['education', 'name 34, dates 66', 'subtitle 66, city 34'],
    ['custom', 'name 66, dates 34', 'subtitle 50, city 50'],
    ['', 'name 66, dates 34', 'subtitle 66, city 34'],
  ],
  'zh two left': [
    ['practice schoolyard', 'name 34, department 34, role 32', 'dates 50, city 50'],
    ['education', 'name 34, department 24, role 24, degree 18', 'dates 50, city 50'],
    ['', 'name 50, role 50', 'dates 50, city 50'],
  ],
  'en one right text': [
    ['practice schoolyard project', 'text 72, dates 24'],
    ['education', 'text 72, dates 28'],
    ['', 'text 76, dates 24'],
  ],
  'en one right columns': [
    ['practice schoolyard education', 'name 42, role 34, dates 24'],
    ['pioneer', 'name 42, role? 32, dates 24'],
    ['', 'name 42, role? 34, dates 24'],
  ],
  'en one left text': [['practice project education', 'dates 24, text 72'], ['', 'dates 24, text 76']],
  'en one left columns': [['pioneer', 'dates 24, name 42, role 32'], ['', 'dates 24, name 42, role 34']],
  'en two right': [
    ['custom', 'name 66, dates 34', 'subtitle 50, city 50'],
    ['', 'name 66, dates 34', 'subtitle 66, city 34'],
  ],
  'en two left': [['', 'name 50, role 50', 'dates 50, city 50']],
}

/** Returns the layouts of the heading's first and second line. The second can be empty. */
export function layoutOf(key: string, kind: SectionKey) {
  const [, first, second = ''] = layouts[key].find(([kinds]) => !kinds || kinds.split(' ').includes(kind))!
  return [first, second]
}
