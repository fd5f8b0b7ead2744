/** Which sections a template writes in a form of its own: A none, B lists with dots, C a column of dates, D indented ones. */
export type Family = 'A' | 'B' | 'C' | 'D'

export interface Template {
  styleId: number
  family: Family
  /** The look, one block of the style sheet. University templates wear the look of a general one. */
  look: number
  /** Personal details in a head above the sections, or in a column beside them. */
  head: 'top' | 'left' | 'right'
  /** Corner of the school's badge. */
  badge?: 'top-left' | 'top-right' | 'bottom-left'
  /** Which of the resume's two university pictures it shows, and at which edge. */
  picture?: { field: 'universityTmplBg1' | 'universityTmplBg2', edge: 'top' | 'bottom' }
}

type Row = [styleId: number, family: Family, look?: number, head?: Template['head']]

const general: Row[] = [
  [1, 'A'],
  [2, 'A'],
  [3, 'A'],
  [4, 'A'],
  [5, 'A'],
  [6, 'A'],
  [7, 'A', 7, 'left'],
  [8, 'C'],
  [9, 'B'],
  [10, 'B'],
  [11, 'C'],
  [12, 'A', 12, 'left'],
  [13, 'D'],
]

type Dress = [...Required<Row>, badge: NonNullable<Template['badge']>, picture: 1 | 2, edge: 'top' | 'bottom']

const university: Dress[] = [
  [101, 'A', 2, 'top', 'top-right', 2, 'bottom'],
  [102, 'A', 5, 'top', 'top-right', 2, 'bottom'],
  [103, 'A', 3, 'top', 'top-right', 2, 'bottom'],
  [104, 'B', 9, 'top', 'top-right', 2, 'bottom'],
  [105, 'C', 8, 'top', 'top-left', 2, 'bottom'],
  [106, 'A', 4, 'top', 'top-right', 2, 'top'],
  [107, 'A', 7, 'left', 'bottom-left', 2, 'top'],
  [108, 'B', 10, 'top', 'top-right', 1, 'top'],
  [109, 'A', 109, 'top', 'top-left', 1, 'top'],
  [110, 'A', 12, 'left', 'bottom-left', 2, 'top'],
  [111, 'A', 111, 'left', 'bottom-left', 2, 'top'],
  [112, 'A', 111, 'right', 'top-left', 1, 'bottom'],
]

export const templates: readonly Template[] = [
  ...general.map(([styleId, family, look = styleId, head = 'top']): Template => ({ styleId, family, look, head })),
  ...university.map(([styleId, family, look, head, badge, picture, edge]): Template =>
    ({ styleId, family, look, head, badge, picture: { field: `universityTmplBg${picture}`, edge } })),
]

export const templateOf = (styleId: unknown) => templates.find(one => one.styleId === styleId)
