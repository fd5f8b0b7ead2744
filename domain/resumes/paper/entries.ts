import type { ModuleRow, Resume, SectionItem, SkillEntry } from '../../records'
import type { Paragraph, Run } from './richText'
import type { Cell, Line, View } from './titles'
import { sections } from '../sections'
import { writeDate } from './filters'
import { paragraphsOf } from './richText'
import { datesOf, hint, titleLines } from './titles'

export interface Entry {
  /** Stand in a column of their own, left of the entry. Only some templates have it. */
  dates?: Run[]
  lines: Line[]
  text: Paragraph[]
  /** Left margin in px. */
  indent?: number
  /** The check found something missing here. Screen only. */
  marked?: boolean
}

const cell = (width: number, runs: Run[], align: Cell['align'] = 'left'): Cell => ({ width, align, runs })
const dotted = (runs: Run[]) => runs.map(run => ({ ...run, text: `·${run.text}:`, strong: true }))
const isShown = (item: SectionItem) => Boolean(item.isShow) && item.delFlag !== 0

/** What a section of the resume shows, entry by entry. */
export function entriesOf(row: ModuleRow, resume: Resume, view: View): Entry[] {
  const section = sections[row.resumeModule]
  const items = (resume.info[0][row.resumeModule] ?? [])
    .filter(item => isShown(item) && (row.resumeModule !== 'custom' || item.customModuleId === row.id))

  const entries = items.flatMap((item): Entry[] => {
    const marked = view.mode === 'screen' && Boolean(item.ifAddBackground)
    switch (section.form) {
      case 'dated': return [{
        ...view.template.family === 'C' && { dates: datesOf(row.resumeModule, item, view) },
        lines: titleLines(row.resumeModule, item, view),
        text: paragraphsOf(item[section.text]),
        marked,
      }]
      case 'text': return [{ lines: [], text: paragraphsOf(item[section.text]), marked }]
      case 'cert': return [{ ...certificate(item, view), marked }]
      case 'groups': {
        // One that was emptied instead of deleted leaves no comma.
        const skills = (item.skillorcertInfoEntityList ?? []).filter(({ name, describe }) => name || describe)
        return skills.length ? [group(item, skills, view)] : []
      }
    }
    return []
  })
  return view.mode === 'print' ? entries.filter(({ lines, text }) => lines.length || text.length) : entries
}

function certificate({ cert, certDes, gmtGet }: SectionItem, view: View): Entry {
  const { lang, style, template: { family, styleId } } = view
  const ownDates = family === 'B' || family === 'C'
  const date = gmtGet ? [{ text: writeDate(gmtGet, lang, ownDates ? style.dateType : 0) }] : hint(['获得时间', 'Time'][lang], view)
  const name = { text: cert ?? '' }
  const described = certDes ? [name, { text: `\u2002${certDes}` }] : [name]

  if (family === 'B') {
    const mark = date.length ? dotted(date) : [{ text: '·' }]
    return { lines: [], text: [{ runs: [...mark, ...described] }], indent: 30 }
  }
  if (family === 'C')
    return { dates: date, lines: [], text: [{ runs: described }] }

  const line = (...cells: Cell[]): Entry => ({ lines: [{ cells }], text: [] })
  const dates = (width: number) => ({ ...cell(width, date, 'right'), part: 'dates' })
  if (styleId !== 1)
    return { ...line(cell(50, [name]), dates(50)), ...family === 'D' && { indent: 10 } }
  // The first template tells what a certificate is about.
  if (certDes && style.titleAlign !== 2)
    return line(cell(54, [name]), cell(30, [{ text: certDes }], style.titleAlign === 1 ? 'center' : 'left'), dates(16))
  return line(cell(84, certDes ? [name, { text: lang === 1 ? `(${certDes})` : `（${certDes}）` }] : [name]), dates(16))
}

/** A group of skills: its title and its entries in one run of text. */
function group({ customName }: SectionItem, entries: SkillEntry[], view: View): Entry {
  const { lang, template: { family } } = view
  const own = family === 'B' || family === 'C'
  const colon = own || lang === 1 ? ':' : '：'
  const noName = own ? [family === 'B' ? '自定义名称' : '名称', 'Name'] : ['自定义名称', 'Custom Name']
  const title = customName ? [{ text: customName }] : hint(noName[lang], view)
  const comma = lang === 1 ? ',\u00A0' : '，'

  const runs = entries.map(({ name, describe }, index): Run => {
    // A comma follows its word at once, and the English one brings its own blank.
    const before = family === 'A' && (index ? lang === 0 : title.length) ? ' ' : ''
    const after = !describe ? '' : lang === 1 ? '\u00A0' : family === 'A' ? ' ' : ''
    return { text: before + name + after + (describe ? `(${describe})` : '') + (index < entries.length - 1 ? comma : '') }
  })
  if (family === 'B') {
    return {
      lines: [],
      text: [{ runs: dotted(title) }, { runs, indent: 30 }].filter(one => one.runs.length),
      indent: 30,
    }
  }
  return {
    lines: [],
    text: [{ runs: [...title.map(run => ({ ...run, text: run.text + colon, strong: true })), ...runs] }],
    ...(family === 'D' && { indent: 10 }),
  }
}
