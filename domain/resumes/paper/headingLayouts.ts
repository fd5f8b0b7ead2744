import type { SectionKey } from '../sections'

/**
 * Layouts for the heading of an entry: the kinds of sections that it is for ('' for all others), then one or two lines
 * with their cells. Each cell has a part of the entry and its width in percent. `run` is the whole heading as one text,
 * `pair` contains the parts after the name. A cell with "?" is left out if it is empty.
 */
type Layout = [kinds: string, first: string, second?: string]

/** The keys name the language, the number of lines, the side of the dates and, for one line, a run or columns. */
const layouts: Record<string, Layout[]> = {
  'zh one right run': [['', 'run 72, dates 28']],
  'zh one right columns': [
    ['practice schoolyard', 'name 32, place 20, role 20, dates 28'],
    ['education', 'name 32, role 20, degree 20, dates 28'],
    ['', 'name 52, role? 20, dates 28'],
  ],
  'zh one left run': [['project research', 'dates 24, run 72'], ['', 'dates 28, run 72']],
  'zh one left columns': [
    ['practice schoolyard', 'dates 28, name 32, place 20, role 20'],
    ['education', 'dates 28, name 32, role 20, degree 20'],
    ['', 'dates 24, name 42, role 34'],
  ],
  'zh two right': [
    ['education', 'name 34, dates 66', 'pair 66, city 34'],
    ['custom', 'name 66, dates 34', 'pair 50, city 50'],
    ['', 'name 66, dates 34', 'pair 66, city 34'],
  ],
  'zh two left': [
    ['practice schoolyard', 'name 34, place 34, role 32', 'dates 50, city 50'],
    ['education', 'name 34, place 24, role 24, degree 18', 'dates 50, city 50'],
    ['', 'name 50, role 50', 'dates 50, city 50'],
  ],
  'en one right run': [
    ['practice schoolyard project', 'run 72, dates 24'],
    ['education', 'run 72, dates 28'],
    ['', 'run 76, dates 24'],
  ],
  'en one right columns': [
    ['practice schoolyard education', 'name 42, role 34, dates 24'],
    ['pioneer', 'name 42, role? 32, dates 24'],
    ['', 'name 42, role? 34, dates 24'],
  ],
  'en one left run': [['practice project education', 'dates 24, run 72'], ['', 'dates 24, run 76']],
  'en one left columns': [['pioneer', 'dates 24, name 42, role 32'], ['', 'dates 24, name 42, role 34']],
  'en two right': [
    ['custom', 'name 66, dates 34', 'pair 50, city 50'],
    ['', 'name 66, dates 34', 'pair 66, city 34'],
  ],
  'en two left': [['', 'name 50, role 50', 'dates 50, city 50']],
}

/** The layouts of the first and the second line, which can be empty. */
export function layoutOf(key: string, kind: SectionKey) {
  const [, first, second = ''] = layouts[key].find(([kinds]) => !kinds || kinds.split(' ').includes(kind))!
  return [first, second]
}
