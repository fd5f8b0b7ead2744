import type { CvBasic, Lang, Resume, ResumeStyle } from '../../records'
import type { SectionKey } from '../sections'
import type { Entry } from './entries'
import type { Header } from './header'
import type { Template } from './templates'
import { isSectionKey } from '../sections'
import { entriesOf } from './entries'
import { headerOf } from './header'
import { withStyle } from './style'
import { templateOf } from './templates'
import { namedBadge } from './university'

export type { Entry } from './entries'
export type { Fact } from './header'
export type { Paragraph, Run } from './richText'
export type { Cell, Line } from './titles'

interface ResumeSection {
  id: number
  key: SectionKey
  title: string
  entries: Entry[]
}

/** A resume as it is drawn on the screen, printed and written to Word: texts in their order and form. */
export interface ResumeTree {
  lang: Lang
  mode: Mode
  template: Template
  style: ResumeStyle
  header: Header
  sections: ResumeSection[]
  /** Number of the page's background, drawn in the accent colour; 0 where there is none. */
  background: number
  /** Paths of the school's pictures; empty where there are none. */
  badge: string
  picture: string
  /** The school's name, where its badge would stand. */
  school: string
  motto?: { title: string, text: string }
}

/** On screen the page tells its owner what is missing and where a page ends; on paper it does not. */
export type Mode = 'screen' | 'print'

/** Nothing for a template that does not exist. */
export function resumeTree(resume: Resume, basic: Partial<CvBasic> | null, { mode = 'screen' as Mode } = {}): ResumeTree | undefined {
  const template = templateOf(resume.styleId)
  if (!template)
    return undefined

  const style = withStyle(resume)
  const badge = template.badge ? (resume.schoolBadge ?? '') : ''
  const isOwnBadge = !badge.startsWith(namedBadge)
  const lang: Lang = resume.lang === 1 ? 1 : 0
  const view = { lang, mode, template, style }
  // The heading that comes with a school's dress is Chinese.
  const mottoTitle = lang === 1 && resume.universityMottoTitle === '校训' ? 'Motto' : resume.universityMottoTitle
  const sections = resume.sort
    .filter(row => row.isShow && isSectionKey(row.resumeModule))
    .map(row => ({
      id: row.id,
      key: row.resumeModule,
      title: row.customModuleName,
      entries: entriesOf(row, resume, view),
    }))

  return {
    ...view,
    header: headerOf(resume, (basic ?? {}) as CvBasic, view),
    // A title with nothing below it invites the owner to write, and nobody else.
    sections: mode === 'print' ? sections.filter(({ entries }) => entries.length) : sections,
    background: style.cvBgId >= 1 && style.cvBgId <= 15 ? style.cvBgId : 0,
    badge: isOwnBadge ? badge : '',
    school: isOwnBadge ? '' : resume.universityName ?? '',
    picture: template.picture ? (resume[template.picture.field] ?? '') : '',
    motto:
      template.badge && resume.ifShowUniversityMotto && resume.universityMotto
        ? { title: mottoTitle, text: resume.universityMotto }
        : undefined,
  }
}
