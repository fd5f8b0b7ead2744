import type { CvBasic, Lang, Resume, ResumeStyle } from '../../records'
import type { SectionKey } from '../sections'
import type { PrintedEntry } from './entries'
import type { Header } from './header'
import type { Template } from './templates'
import { isSectionKey } from '../sections'
import { printedEntries } from './entries'
import { headerOf } from './header'
import { withStyle } from './style'
import { templateOf } from './templates'
import { textBadgePrefix } from './university'

export type { PrintedEntry } from './entries'
export type { PersonalDetail } from './header'
export type { Cell, PrintedLine } from './headings'
export type { Paragraph, Run } from './richText'

interface PrintedSection {
  id: number
  key: SectionKey
  title: string
  entries: PrintedEntry[]
}

/** The formatted content of a resume, from which the page on screen, the PDF and the Word document are made. */
export interface ResumeTree {
  lang: Lang
  mode: Mode
  template: Template
  style: ResumeStyle
  header: Header
  sections: PrintedSection[]
  /** Id of the background picture; 0 for none. It is drawn in the accent colour. */
  background: number
  /** Paths of the school's pictures, or ''. */
  badge: string
  picture: string
  /** The school's name, shown instead of a badge. */
  school: string
  motto?: { title: string, text: string }
}

/** 'screen' is for the owner: it also shows placeholders for missing content, and where the first page ends. */
export type Mode = 'screen' | 'print'

/** Formats a resume for display. Returns undefined if the resume's template doesn't exist. */
export function resumeTree(resume: Resume, basic: Partial<CvBasic> | null, { mode = 'screen' as Mode } = {}): ResumeTree | undefined {
  const template = templateOf(resume.styleId)
  if (!template)
    return undefined

  const style = withStyle(resume)
  const badge = template.badge ? (resume.schoolBadge ?? '') : ''
  const isOwnBadge = !badge.startsWith(textBadgePrefix)
  const lang: Lang = resume.lang === 1 ? 1 : 0
  const view = { lang, mode, template, style }
  // The default title of a school's motto is Chinese.
  const mottoTitle = lang === 1 && resume.universityMottoTitle === '校训' ? 'Motto' : resume.universityMottoTitle
  const sections = resume.sort
    .filter(row => row.isShow && isSectionKey(row.resumeModule))
    .map(row => ({
      id: row.id,
      key: row.resumeModule,
      title: row.customModuleName,
      entries: printedEntries(row, resume, view),
    }))

  return {
    ...view,
    header: headerOf(resume, (basic ?? {}) as CvBasic, view),
    // Only the owner sees empty sections, as a reminder to fill them in.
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
