import { templateCategories } from '../templateKinds'

/**
 * How a template arranges entries. Certificates and skills can be lists with dots (`dotted`) or be indented. With
 * `datesBeside`, the dates of all entries have a separate column.
 */
type EntryLayout = 'standard' | 'dotted' | 'datesBeside' | 'indented'

export interface Template {
  styleId: number
  name: string
  /** Category codes, one digit each, such as "23". Templates with the digit 1 are for members only. */
  styleClass: string
  entryLayout: EntryLayout
  /** Number of the design: `.look-1` in `resume.css`. Several templates can share one. */
  look: number
  /** Position of the personal details: above the sections, or in a column beside them. */
  head: 'top' | 'left' | 'right'
  /** Accent colour in previews and new resumes. Existing resumes keep their own colour. */
  colour: string
  /** Position of the school's badge. */
  badge?: 'top-left' | 'top-right' | 'bottom-left'
  /** Which of the resume's two school pictures it shows, and at which edge of the page. */
  picture?: { field: 'universityTmplBg1' | 'universityTmplBg2', edge: 'top' | 'bottom' }
}

/** The categories of general templates. */
export const styleClasses = [{ id: 2, name: '简约' }, { id: 3, name: '商务' }, { id: 4, name: '双栏' }, { id: 5, name: '个性' }] as const

type GeneralRow = [styleId: number, name: string, styleClass: string, entryLayout: EntryLayout, colour: string, head?: Template['head']]

const general: GeneralRow[] = [
  [1, '经典双线', '23', 'standard', '#1F3A5F'],
  [2, '延伸线条', '2', 'standard', '#CA3832'],
  [3, '渐变标题', '23', 'standard', '#2864B7'],
  [4, '书签丝带', '5', 'standard', '#0F766E'],
  [5, '通栏色带', '3', 'standard', '#6B4596'],
  [6, '方点虚线', '2', 'standard', '#2F855A'],
  [7, '浅色侧栏', '4', 'standard', '#8C2F45', 'left'],
  [8, '左侧时间', '35', 'datesBeside', '#D4771D'],
  [9, '留白大字', '2', 'dotted', '#000000'],
  [10, '深色页眉', '13', 'dotted', '#24344F'],
  [11, '时间轴', '15', 'datesBeside', '#0E8A99'],
  [12, '深色侧栏', '14', 'standard', '#1E6B4A', 'left'],
  [13, '细线边框', '15', 'indented', '#4183FE'],
]

type UniversityRow = [
  styleId: number,
  name: string,
  entryLayout: EntryLayout,
  look: number,
  head: Template['head'],
  badge: Template['badge'],
  picture: 1 | 2,
  edge: 'top' | 'bottom',
]

const university: UniversityRow[] = [
  [101, '校园延伸线条', 'standard', 2, 'top', 'top-right', 2, 'bottom'],
  [102, '校园通栏色带', 'standard', 5, 'top', 'top-right', 2, 'bottom'],
  [103, '校园渐变标题', 'standard', 3, 'top', 'top-right', 2, 'bottom'],
  [104, '校园留白大字', 'dotted', 9, 'top', 'top-right', 2, 'bottom'],
  [105, '校园左侧时间', 'datesBeside', 8, 'top', 'top-left', 2, 'bottom'],
  [106, '校园书签丝带', 'standard', 4, 'top', 'top-right', 2, 'top'],
  [107, '校园浅色侧栏', 'standard', 7, 'left', 'bottom-left', 2, 'bottom'],
  [108, '校园深色页眉', 'dotted', 10, 'top', 'top-right', 1, 'top'],
  [109, '校园全景', 'standard', 109, 'top', 'top-left', 1, 'top'],
  [110, '校园深色侧栏', 'standard', 12, 'left', 'bottom-left', 2, 'bottom'],
  [111, '校园细线侧栏', 'standard', 111, 'left', 'bottom-left', 2, 'bottom'],
  [112, '校园右侧栏', 'standard', 111, 'right', 'bottom-left', 1, 'bottom'],
]

export const templates: readonly Template[] = [
  ...general.map(([styleId, name, styleClass, entryLayout, colour, head = 'top']): Template =>
    ({ styleId, name, styleClass, entryLayout, colour, head, look: styleId })),
  ...university.map(([styleId, name, entryLayout, look, head, badge, picture, edge]): Template =>
    ({ styleId, name, styleClass: '', entryLayout, look, head, badge, colour: '#1F4E8C', picture: { field: `universityTmplBg${picture}`, edge } })),
]

export const templateOf = (styleId: unknown) => templates.find(template => template.styleId === styleId)

/** Searches general templates by name or category. 简约风格 finds the category 简约, but 电子商务 doesn't find 商务. */
export function searchTemplates(text: string) {
  const word = text.replace(/风格?|的|简历|模板|\s/g, '')
  const category = styleClasses.find(({ name }) => name === word)
  return templates.filter(({ badge, name, styleClass }) =>
    !badge && (name.includes(word) || (category && styleClass.includes(String(category.id)))))
}

/** Settings that have no effect with a template. */
export interface LockedSettings {
  composingDisable: boolean
  titleTypeDisable: boolean
  dateAlignTypeDisable: boolean
  schoolBadgeDisable: boolean
}
export const lockedBy = ({ head, entryLayout, badge }: Template): LockedSettings => ({
  composingDisable: head !== 'top',
  titleTypeDisable: false,
  dateAlignTypeDisable: entryLayout === 'datesBeside',
  schoolBadgeDisable: !badge,
})

/** The settings of a resume that change with its template. The user's other settings stay. */
export const templateSettings = (styleId: number) =>
  ({ styleId, tmplCateg: templateCategories[templateOf(styleId)?.badge ? 'university' : 'general'], bigTitle: -1 }) as const

export const isMemberTemplate = (styleId: unknown) => !!templateOf(styleId)?.styleClass.includes('1')
/** Ids of the background pictures that are for members only. */
export const memberBackgrounds = [2, 5, 6, 10, 11, 12]
