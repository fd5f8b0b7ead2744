import type { Resume, ResumeSection, SectionEntry, SkillEntry } from '../../records'
import type { Cell, PrintedLine, View } from './headings'
import type { Paragraph, Run } from './richText'
import { sectionEntries } from '../sectionEntries'
import { sections } from '../sections'
import { writeDate } from './filters'
import { datesOf, headingLines, placeholder } from './headings'
import { paragraphsOf } from './richText'

export interface PrintedEntry {
  /** Dates in a separate column, left of the entry. Only some templates have such a column. */
  dates?: Run[]
  lines: PrintedLine[]
  text: Paragraph[]
  /** Left margin in px. */
  indent?: number
  /** Whether the entry is highlighted on screen, because the resume check found a missing field. */
  marked?: boolean
}

const cell = (width: number, runs: Run[], align: Cell['align'] = 'left'): Cell => ({ width, align, runs })
const dotted = (runs: Run[]) => runs.map(run => ({ ...run, text: `·${run.text}:`, strong: true }))
const isShown = (item: SectionEntry) => Boolean(item.isShow) && item.delFlag !== 0

/** The entries that a section of the resume shows. */
export function printedEntries(row: ResumeSection, resume: Resume, view: View): PrintedEntry[] {
  const section = sections[row.resumeModule]
  const items = sectionEntries(resume, row.resumeModule, row.id).filter(isShown)

  const entries = items.flatMap((item): PrintedEntry[] => {
    const marked = view.mode === 'screen' && Boolean(item.ifAddBackground)
    switch (section.form) {
      case 'dated': return [{
        ...view.template.entryLayout === 'datesBeside' && { dates: datesOf(row.resumeModule, item, view) },
        lines: headingLines(row.resumeModule, item, view),
        text: paragraphsOf(item[section.text]),
        marked,
      }]
      case 'text': return [{ lines: [], text: paragraphsOf(item[section.text]), marked }]
      case 'cert': return [{ ...certificate(item, view), marked }]
      case 'groups': {
        // Skips skills that were emptied instead of deleted, as they would leave a comma.
        const skills = (item.skillorcertInfoEntityList ?? []).filter(({ name, describe }) => name || describe)
        return skills.length ? [group(item, skills, view)] : []
      }
    }
    return []
  })
  return view.mode === 'print' ? entries.filter(({ lines, text }) => lines.length || text.length) : entries
}

function certificate({ cert, certDes, gmtGet }: SectionEntry, view: View): PrintedEntry {
  const { lang, style, template: { entryLayout, styleId } } = view
  const ownDates = entryLayout === 'dotted' || entryLayout === 'datesBeside'
  const date = gmtGet ? [{ text: writeDate(gmtGet, lang, ownDates ? style.dateType : 0) }] : placeholder(['获得时间', 'Time'][lang], view)
  const name = { text: cert ?? '' }
  const described = certDes ? [name, { text: `\u2002${certDes}` }] : [name]

  if (entryLayout === 'dotted') {
    const prefix = date.length ? dotted(date) : [{ text: '·' }]
    return { lines: [], text: [{ runs: [...prefix, ...described] }], indent: 30 }
  }
  if (entryLayout === 'datesBeside')
    return { dates: date, lines: [], text: [{ runs: described }] }

  const line = (...cells: Cell[]): PrintedEntry => ({ lines: [{ cells }], text: [] })
  const dates = (width: number) => ({ ...cell(width, date, 'right'), part: 'dates' })
  if (styleId !== 1)
    return { ...line(cell(50, [name]), dates(50)), ...entryLayout === 'indented' && { indent: 10 } }
  // The description has a column of its own, or follows the name in brackets.
  if (certDes && style.titleAlign !== 2)
    return line(cell(54, [name]), cell(30, [{ text: certDes }], style.titleAlign === 1 ? 'center' : 'left'), dates(16))
  return line(cell(84, certDes ? [name, { text: lang === 1 ? `(${certDes})` : `（${certDes}）` }] : [name]), dates(16))
}

/** A group of skills: its title and its entries as one text. */
function group({ customName }: SectionEntry, entries: SkillEntry[], view: View): PrintedEntry {
  const { lang, template: { entryLayout } } = view
  const isCompact = entryLayout === 'dotted' || entryLayout === 'datesBeside'
  const colon = isCompact || lang === 1 ? ':' : '：'
  const noName = isCompact ? [entryLayout === 'dotted' ? '自定义名称' : '名称', 'Name'] : ['自定义名称', 'Custom Name']
  const title = customName ? [{ text: customName }] : placeholder(noName[lang], view)
  const comma = lang === 1 ? ',\u00A0' : '，'

  const runs = entries.map(({ name, describe }, index): Run => {
    // The English comma already contains the space that separates two skills.
    const before = entryLayout === 'standard' && (index ? lang === 0 : title.length) ? ' ' : ''
    const after = !describe ? '' : lang === 1 ? '\u00A0' : entryLayout === 'standard' ? ' ' : ''
    return { text: before + name + after + (describe ? `(${describe})` : '') + (index < entries.length - 1 ? comma : '') }
  })
  if (entryLayout === 'dotted') {
    return {
      lines: [],
      text: [{ runs: dotted(title) }, { runs, indent: 30 }].filter(paragraph => paragraph.runs.length),
      indent: 30,
    }
  }
  return {
    lines: [],
    text: [{ runs: [...title.map(run => ({ ...run, text: run.text + colon, strong: true })), ...runs] }],
    ...(entryLayout === 'indented' && { indent: 10 }),
  }
}
