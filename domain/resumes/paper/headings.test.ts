/*
 * Checks how entry headings are split into lines and cells, and how their dates are written, for
 * both languages and the various layout settings. An entry from `itemOf` and settings from `view`
 * go through `headingLines`, and `cellsOf` flattens the result into one string that shows widths,
 * alignment, text and italics, so that a whole heading fits into a table row. The period of an
 * entry is also tested directly through `datesOf`, without a layout.
 */
import type { SectionEntry } from '../../records'
import type { SectionKey } from '../sections'
import type { View } from './headings'
import { expect, it } from 'vitest'
import { newResume } from '../newResume'
import { sections } from '../sections'
import { datesOf, headingLines } from './headings'
import { templateOf } from './templates'

/**
 * The changes are spread into both the style and the view, so one flat object can set `titleAlign`
 * as well as `lang` or `mode`. Headings have one line unless a test sets `titleType` to 0.
 */
const view = (changes: object = {}): View =>
  ({ lang: 0, mode: 'screen', template: templateOf(3)!, style: { ...newResume, titleType: 1, ...changes }, ...changes })

/** Name "A", department "B", role "C", in city "D" of country "E". */
function itemOf(kind: SectionKey, changes: object = {}) {
  // `sections` tells which field holds each part, so "A" lands in the right field for every kind.
  // Kinds without a department or role simply don't get one. The changes come last and can
  // therefore blank a default.
  const { name, department, role } = sections[kind]
  return {
    [name]: 'A',
    ...(department && { [department]: 'B' }),
    ...(role && { [role]: 'C' }),
    startTime: '2021-03',
    endTime: '2021-09',
    city: 'D',
    country: 'E',
    ...changes,
  } as SectionEntry
}

/** Writes cells as "28 text", with > for right-aligned and ^ for centred ones. */
const cellsOf = (kind: SectionKey, item: SectionEntry, view: View) =>
  headingLines(kind, item, view)
    .map(
      ({ cells, italic }) =>
        cells
          .map(
            ({ width, align, runs }) =>
              `${width}${{ left: '', center: '^', right: '>' }[align]} ${runs.map(run => run.text).join('')}`,
          )
          .join(' | ') + (italic ? ' (italic)' : ''),
    )
    .join(' // ')

/**
 * Chinese headings take the degree from the code 4 (本科), English ones prefer the written "BSc".
 * The last three fields become "绩点: 3.6/4.0" or "GPA: 3.6/4.0", which only two-line headings with
 * the dates on the right show.
 */
const degree = { educationBackground: 4, educationBackgroundEn: 'BSc', rankingType: 1, my: '3.6', total: '4.0' }
/**
 * Joined with a hyphen. English education entries use an en dash, so their rows spell the dates
 * out.
 */
const dates = '2021.03-2021.09'

// In the layout, `titleType` 1 means one line and 0 two, `dateAlignType` 0 puts the dates on the
// left, and `titleAlign` 2 joins the parts into one text if there is one line. For example, [0, 1,
// 0, 2] for a project selects "dates 24, text 72". The first cell is left-aligned and the last one
// right-aligned whatever `titleAlign` says; 1 centres those in between. An empty cell keeps its
// place unless its layout marks it with "?".
it.each<
  [
    kind: SectionKey,
    layout: [lang: number, titleType: number, dateAlignType: number, titleAlign: number],
    expected: string,
    item?: object,
  ]
>([
  ['practice', [0, 1, 1, 2], `72 A-B-C | 28> ${dates}`],
  ['education', [0, 1, 1, 2], `72 A-B-C-本科 | 28> ${dates}`, degree],
  ['education', [0, 1, 1, 2], `72 A | 28> ${dates}`, { educationBackground: 0, collegeName: '', specialtyName: '' }],
  ['practice', [0, 1, 1, 0], `32 A | 20 B | 20 C | 28> ${dates}`],
  ['schoolyard', [0, 1, 1, 1], `32 A | 20^ B | 20^ C | 28> ${dates}`],
  ['education', [0, 1, 1, 0], `32 A | 20 C | 20 本科 | 28> ${dates}`, degree],
  ['education', [0, 1, 1, 0], `32 A | 20 C | 20  | 28> ${dates}`, { educationBackground: 7 }],
  ['project', [0, 1, 1, 1], `52 A | 20^ C | 28> ${dates}`],
  ['research', [0, 1, 1, 0], `52 A | 28> ${dates}`, { roleInResearch: '' }],
  ['custom', [0, 1, 0, 2], `28 ${dates} | 72> A-C`],
  ['project', [0, 1, 0, 2], `24 ${dates} | 72> A-C`],
  ['pioneer', [0, 1, 0, 2], `28 ${dates} | 72> A-C`],
  ['schoolyard', [0, 1, 0, 0], `28 ${dates} | 32 A | 20 B | 20> C`],
  ['education', [0, 1, 0, 1], `28 ${dates} | 32^ A | 20^ C | 20> 本科`, degree],
  ['research', [0, 1, 0, 1], `24 ${dates} | 42^ A | 34> C`],
  ['practice', [0, 0, 1, 0], `66 A | 34> ${dates} // 66 B\u2002C | 34> D`],
  ['practice', [0, 0, 1, 0], `66 B\u2002C | 34> ${dates}`, { ifFold: 1 }],
  ['practice', [0, 0, 1, 0], `66 A | 34> ${dates}`, { bumenName: '', jobName: '' }],
  ['custom', [0, 0, 1, 0], `66 A | 34> ${dates} // 50 C | 50> D`],
  ['education', [0, 0, 1, 0], `34 A | 66> ${dates} // 66 B\u2002C\u2002本科\u2002绩点: 3.6/4.0 | 34> D`, degree],
  ['education', [0, 0, 1, 0], `34 A | 66> ${dates} // 66  | 34> D`, { collegeName: '', specialtyName: '' }],
  ['schoolyard', [0, 0, 0, 1], `34 A | 34^ B | 32> C // 50 ${dates} | 50> D`],
  ['practice', [0, 0, 0, 2], `34 A | 34 B | 32> C // 50 ${dates} | 50> D`],
  ['education', [0, 0, 0, 0], `34 A | 24 B | 24 C | 18> 本科 // 50 ${dates} | 50> D`, degree],
  ['pioneer', [0, 0, 0, 0], `50 A | 50> C // 50 ${dates} | 50> D`],

  ['research', [1, 1, 1, 2], `76 A-C | 24> ${dates}`],
  ['practice', [1, 1, 1, 2], `72 A-C-B | 24> ${dates}`],
  ['education', [1, 1, 1, 2], `72 A-BSc, C | 28> 2021.03–2021.09`, degree],
  ['project', [1, 1, 1, 1], `42 A | 34^ C | 24> ${dates}`],
  ['pioneer', [1, 1, 1, 0], `42 A | 32 C | 24> ${dates}`],
  ['schoolyard', [1, 1, 1, 0], `42 A | 34  | 24> ${dates}`, { roleInActivity: '' }],
  ['schoolyard', [1, 1, 0, 2], `24 ${dates} | 76> A-C-B`],
  ['project', [1, 1, 0, 2], `24 ${dates} | 72> A-C`],
  ['custom', [1, 1, 0, 0], `24 ${dates} | 42 A | 34> C`],
  ['pioneer', [1, 1, 0, 1], `24 ${dates} | 42^ A | 32> C`],
  ['practice', [1, 0, 1, 0], `66 A | 34> ${dates} // 66 B\u2002C | 34> D, E (italic)`],
  ['schoolyard', [1, 0, 1, 0], `66 A | 34> ${dates} // 66 C\u2002B | 34> D (italic)`, { country: '' }],
  ['custom', [1, 0, 1, 0], `66 A | 34> ${dates} // 50 C | 50>  (italic)`, { city: '' }],
  ['education', [1, 0, 1, 0], `66 A | 34> 2021.03–2021.09 // 66 BSc, C\u2002GPA: 3.6/4.0 | 34> D, E (italic)`, degree],
  ['research', [1, 0, 0, 0], `50 A | 50> C // 50 ${dates} | 50> D, E (italic)`],
])('the heading of %s in layout %j', (kind, [lang, titleType, dateAlignType, titleAlign], expected, changes) => {
  expect(cellsOf(kind, itemOf(kind, changes), view({ lang, titleType, dateAlignType, titleAlign }))).toBe(expected)
})

it('missing parts have placeholders on screen, and are left out in print', () => {
  expect(cellsOf('schoolyard', {} as SectionEntry, view())).toBe('32 校园组织/活动经历 | 20  | 20  | 28> 时间')
  expect(cellsOf('education', {} as SectionEntry, view({ lang: 1 }))).toBe('42 Name of University | 34  | 24> Graduation Time')
  expect(cellsOf('practice', { jobName: 'C' } as Partial<SectionEntry> as SectionEntry, view({ titleAlign: 2, mode: 'print' }))).toBe('72 C | 28> ')
  const nanny = { jobName: '住家保姆', startTime: '2010', endTime: '2016', city: '成都' } as Partial<SectionEntry> as SectionEntry
  // The job title has moved into the name, which leaves the subtitle empty. The second line stays
  // for the city alone because the entry was changed for print; with the city hidden as well, it
  // disappears.
  expect(cellsOf('practice', nanny, view({ titleType: 0, mode: 'print' }))).toBe('66 住家保姆 | 34> 2010-2016 // 66  | 34> 成都')
  expect(cellsOf('practice', nanny, view({ titleType: 0, showCity: 0, mode: 'print' }))).toBe('66 住家保姆 | 34> 2010-2016')
  // A custom entry needs a name, a role or a date to get a heading. A city or `ifNow` alone isn't
  // enough.
  expect(cellsOf('custom', { city: 'D', ifNow: 1 } as SectionEntry, view())).toBe('')
})

it('settings can hide parts of a heading', () => {
  expect(cellsOf('practice', itemOf('practice'), view({ titleAlign: 2, delimiter: 0 }))).toBe(`72 ABC | 28> ${dates}`)
  // The role keeps the second line, so hiding the city only empties its cell.
  expect(cellsOf('project', itemOf('project'), view({ titleType: 0, showCity: 0 }))).toBe(`66 A | 34> ${dates} // 66 C | 34> `)
  expect(cellsOf('education', itemOf('education', degree), view({ lang: 1, eduStyleEn: 1 }))).toContain('BSc in C')
})

// `ifNow` replaces the end date, except in English education entries, which look only at `endTime`
// for the graduation and here fall back to the placeholder. "Expected" depends on the current
// month, hence a year as distant as 2099.
it.each([
  ['project', 0, 0, {}, '2021年03月-2021年09月'],
  ['project', 1, 0, {}, 'Mar. 2021-Sept. 2021'],
  ['project', 0, 1, { ifNow: 1 }, '2021.03-至今'],
  ['project', 1, 1, { startTime: '', ifNow: 1 }, 'Present'],
  ['project', 0, 1, { endTime: '' }, '2021.03'],
  ['project', 0, 1, { startTime: null }, '2021.09'],
  ['education', 0, 1, { startTime: '', endTime: '' }, '毕业时间'],
  ['education', 1, 0, { startTime: '', endTime: '2099-09' }, 'Expected Sept. 2099'],
  ['education', 1, 0, { startTime: '' }, 'Sept. 2021'],
  ['education', 1, 1, { endTime: '', ifNow: 1 }, 'Graduation Time'],
] as const)('the dates of %s in language %i, form %i, with %j', (kind, lang, dateType, changes, expected) => {
  expect(datesOf(kind, itemOf(kind, changes), view({ lang, dateType })).map(run => run.text).join('')).toBe(expected)
})

it('a new resume shows all fields of a school', () => {
  // The style is replaced by the plain `newResume`, without the `titleType` that `view` adds, so
  // this tests the real defaults. Widths and alignment are left out of the comparison.
  const cells = [0, 1].map(lang =>
    headingLines(
      'education',
      { ...itemOf('education', degree), collegeName: 'F' },
      { ...view({ lang }), style: { ...newResume } as unknown as View['style'] },
    ).map(({ cells }) => cells.map(({ runs }) => runs.map(run => run.text).join('')).join(' | ')),
  )
  // The college "F" is missing in English because education headings there have no department; the
  // degree and major take the place of the role.
  expect(cells).toEqual([
    ['A | 2021.03-2021.09', 'F\u2002C\u2002本科\u2002绩点: 3.6/4.0 | D'],
    ['A | 2021.03–2021.09', 'BSc, C\u2002GPA: 3.6/4.0 | D, E'],
  ])
})
