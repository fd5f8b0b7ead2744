/** Which sections a template writes in a form of its own: A none, B lists with dots, C a column of dates, D indented ones. */
export type Family = 'A' | 'B' | 'C' | 'D'

export interface Template {
  styleId: number
  family: Family
  /** The look, one block of the style sheet. University templates wear the look of a general one. */
  look: number
  /** Personal details in a head above the sections, or in a column beside them. */
  head: 'top' | 'left' | 'right'
  /** The accent that suits it best, for its pictures. A resume keeps its own. */
  colour: string
  /** Corner of the school's badge. */
  badge?: 'top-left' | 'top-right' | 'bottom-left'
  /** Which of the resume's two university pictures it shows, and at which edge. */
  picture?: { field: 'universityTmplBg1' | 'universityTmplBg2', edge: 'top' | 'bottom' }
}

type General = [styleId: number, family: Family, colour: string, head?: Template['head']]

const general: General[] = [
  [1, 'A', '#1F3A5F'],
  [2, 'A', '#CA3832'],
  [3, 'A', '#2864B7'],
  [4, 'A', '#0F766E'],
  [5, 'A', '#6B4596'],
  [6, 'A', '#2F855A'],
  [7, 'A', '#8C2F45', 'left'],
  [8, 'C', '#D4771D'],
  [9, 'B', '#000000'],
  [10, 'B', '#24344F'],
  [11, 'C', '#0E8A99'],
  [12, 'A', '#1E6B4A', 'left'],
  [13, 'D', '#4183FE'],
]

type University = [styleId: number, family: Family, look: number, head: Template['head'], badge: Template['badge'], picture: 1 | 2, edge: 'top' | 'bottom']

const university: University[] = [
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
  ...general.map(([styleId, family, colour, head = 'top']): Template => ({ styleId, family, colour, head, look: styleId })),
  ...university.map(([styleId, family, look, head, badge, picture, edge]): Template =>
    ({ styleId, family, look, head, badge, colour: '#1F4E8C', picture: { field: `universityTmplBg${picture}`, edge } })),
]

export const templateOf = (styleId: unknown) => templates.find(one => one.styleId === styleId)
