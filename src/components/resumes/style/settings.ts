/*
 * Describes, as plain data, which style settings a resume offers and which of them currently have
 * an effect. Both exported functions derive their tabs from the resume passed in and keep no
 * state, so the result has to be computed again after a change: one choice can lock, refuse or
 * relabel others. Small builders shape each entry as a slider, a list of options or a palette.
 * Nothing here changes the resume; a lock or refusal is only a text in the result.
 */
import type { Resume, ResumeStyle } from '@domain/records'
import { fonts, largestSize } from '@domain/resumes/paper/fonts'
import { lockedBy, templateOf } from '@domain/resumes/paper/templates'
import { titleColours } from '@domain/resumes/paper/titleColours'

export interface StyleOption {
  /**
   * The conditions below compare these numbers with the resume, so they can't be renumbered
   * freely. Their place in a list means nothing: `composing` lists 1, 0, 2.
   */
  value: number
  text: string
  icon?: string
  /** The CSS font family in which `text` is shown. */
  faces?: string
  /** Why the user can't choose this option with the current settings. */
  refused?: string | false
}

/**
 * The builders fill exactly one of `range`, `choices` and `colours`. `locked` concerns the whole
 * setting, while `refused` concerns a single option.
 */
export interface Setting {
  label: string
  field: keyof ResumeStyle
  /** The smallest value, the largest value and the step of a slider. */
  range?: [from: number, to: number, step: number]
  choices?: StyleOption[]
  colours?: readonly string[]
  /**
   * The title of the popup for choosing one of the `colours`. The resume stores the colour's position in them, from 1
   * on.
   */
  heading?: string
  /** Why the setting has no effect on this resume. */
  locked?: string | false
}

export interface SettingTab { name: string, settings: Setting[] }

/**
 * With from 5, to 25 and step 5, the page margins can be 5, 10, 15, 20 or 25.
 */
const range = (label: string, field: keyof ResumeStyle, from: number, to: number, step = 1): Setting => ({
  label,
  field,
  range: [from, to, step],
})
/**
 * Callers pass `condition && 'reason'` as `locked`, so a condition that doesn't hold leaves a
 * falsy value, and the setting stays usable.
 */
const choice = (
  label: string,
  field: keyof ResumeStyle,
  choices: StyleOption[],
  locked: Setting['locked'] = false,
): Setting => ({ label, field, choices, locked })

const greys = ['#000000', '#171717', '#2E2E2E', '#454545', '#5C5C5C', '#737373']
const whites = ['#FFFFFF', '#E3E3E3', '#CFCFCF', '#B8B8B8', '#A1A1A1', '#8A8A8A']

/** The layout settings of a resume. Some have no effect, depending on the template and on other settings. */
export function layoutSettings(resume: Resume): SettingTab[] {
  const { styleId, lang, fontFamily, titleType, titleAlign, dateAlignType } = resume
  const template = templateOf(styleId)
  // Without a template this is falsy, and the two checks below then differ: `composing` is locked
  // unless its flag is exactly false, `dateAlignType` only if its flag is truthy.
  const locked = template && lockedBy(template)
  // The separator needs a one-line title and the city a two-line one, so one of them is always
  // locked. With titleType 0 and dateAlignType 1, left is the only alignment not refused.
  const twoLines = titleType === 0
  // This template gets a second colour from `whites`, and the first label is numbered to tell them
  // apart.
  const twoColours = styleId === 10
  return [
    { name: '间距排序', settings: [
      range('行间距', 'lineHeight', 12, 25),
      range('模块间距', 'moduleMargins', 12, 25),
      range('页边距', 'pageMargins', 5, 25, 5),
      range('模块标题字距', 'titleLetterSpacing', 0, 6),
    ] },
    { name: '文字', settings: [
      choice('字体', 'fontFamily', fonts.filter(font => font.lang === lang).map(({ id, name, faces }) => ({ value: id, text: name, faces }))),
      range('字号', 'fontSize', 10, largestSize(fontFamily)),
      { label: twoColours ? '颜色 1' : '颜色', field: 'mainFontColor', colours: greys },
      ...twoColours ? [{ label: '颜色 2', field: 'secondFontColor', colours: whites } as const] : [],
    ] },
    { name: '基本信息', settings: [
      choice('位置调整', 'composing', [
        { value: 1, text: '居左', icon: 'i-tabler-align-left' },
        { value: 0, text: '居中', icon: 'i-tabler-align-center' },
        { value: 2, text: '居右', icon: 'i-tabler-align-right' },
      ], locked?.composingDisable !== false && '当前模板的基本信息在侧栏，不能调整位置'),
      choice('信息名称', 'showName', [{ value: 0, text: '隐藏' }, { value: 1, text: '文字' }, { value: 2, text: '图标' }]),
    ] },
    { name: '模块标题', settings: [
      choice('日期格式', 'dateType', [
        { value: 0, text: lang ? 'Mar. 2021-\nApr. 2021' : '2021年03月-\n2021年04月' },
        { value: 1, text: '2021.03-\n2021.04' },
      ]),
      choice('标题行数', 'titleType', [{ value: 1, text: '一行' }, { value: 0, text: '两行' }]),
      choice('日期位置', 'dateAlignType', [{ value: 0, text: '居左' }, { value: 1, text: '居右' }], locked?.dateAlignTypeDisable && '当前模板的日期固定在左侧'),
      choice('标题对齐', 'titleAlign', [
        { value: 0, text: '左对齐' },
        { value: 1, text: '居中', refused: twoLines && dateAlignType === 1 && '居中对齐仅在一行标题或两行标题日期居左时可用' },
        { value: 2, text: '两端', refused: twoLines && '标题两端对齐仅在一行标题时可用' },
      ]),
      choice('分隔符', 'delimiter', [{ value: 1, text: '显示' }, { value: 0, text: '隐藏' }], (twoLines || titleAlign !== 2) && '分隔符仅在一行标题、两端对齐时可用'),
      choice('城市', 'showCity', [{ value: 1, text: '显示' }, { value: 0, text: '隐藏' }], !twoLines && '城市仅在两行标题时显示'),
    ] },
  ]
}

/**
 * The resume stores a position in this palette, so reordering `titleColours` would recolour saved
 * resumes.
 */
const titleColour = (label: string, heading: string, field: keyof typeof titleColours): Setting =>
  ({ label, heading, field, colours: titleColours[field] })

/** The style and the colours of section titles. */
export function titleSettings({ bigTitle }: Resume): SettingTab {
  const hasOwnStyle = bigTitle >= 0
  // With -1 this and `line` are undefined, which is harmless as only the branch for `hasOwnStyle`
  // reads them. With 0 the second heading becomes 划线标题下划线颜色.
  const title = ['划线标题', '背景标题', '简约标题'][bigTitle]
  const line = ['下划线', '背景', '背景'][bigTitle]
  return { name: '标题样式', settings: [
    choice('标题样式', 'bigTitle', [{ value: -1, text: '模板' }, { value: 0, text: '划线' }, { value: 1, text: '背景' }, { value: 2, text: '简约' }]),
    ...hasOwnStyle
      ? [
          titleColour('字体颜色', `${title}字体颜色`, bigTitle === 1 ? 'titleBackgroundFontColor' : 'fontColor'),
          titleColour(line, `${title}${line}颜色`, 'titleLineColor'),
        ]
      : [],
  ] }
}
