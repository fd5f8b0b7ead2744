/**
 * How a lesson is told: sentence by sentence, each with what is drawn to it. The film is painted by it, and its
 * captions read it.
 */

interface Sentence { text: string, from: number, to: number }

/** What is drawn when its word is said: the lines of an icon. */
export interface Drawing { at: number, lines: string[] }

export interface Scene {
  /**
   * `talk` is somebody's own words, `code` a query or a program, `step` one entry of several, `task` what is left to
   * the listener.
   */
  kind: 'title' | 'say' | 'talk' | 'code' | 'step' | 'task'
  from: number
  to: number
  sentences: Sentence[]
  drawings: Drawing[]
  /** What stands above: who talks, the name of an entry. */
  head?: string
  /** The entries of a list, and which one this is. */
  steps?: string[]
  step?: number
  /** The table that this speaks of, its heading first. */
  sheet?: string[][]
}

export interface Story {
  title: string
  seconds: number
  scenes: Scene[]
  colour: number
  /** Its film has half the height, for slow lines. */
  small?: boolean
}

/** So long a guest may look into a free lesson, in seconds. */
export const freeLook = 180

/** A lesson counts as seen from this part of it on. */
export const seenFrom = 0.85

const tenth = (seconds: number) => Math.round(seconds * 10) / 10

/** How long a calm voice needs. */
function secondsFor(text: string) {
  const latin = text.match(/[a-z\d][\w'.=(),:"]*/gi) ?? []
  const signs = text.match(/\p{Script=Han}/gu) ?? []
  const pauses = text.match(/[，、；：,;:]/g) ?? []
  const ends = text.match(/[。！？?!]/g) ?? []
  return tenth(signs.length * 0.24 + latin.length * 0.42 + pauses.length * 0.25 + Math.max(ends.length, 1) * 0.6)
}

const opening = '“（《('
const closing = '”）》)'

/** Cuts after those signs that stand in no quotation. */
function cut(text: string, isEnd: (before: string, after: string) => boolean) {
  const parts = ['']
  let depth = 0
  ;[...text].forEach((sign, index, all) => {
    parts[parts.length - 1] += sign
    depth += opening.includes(sign) ? 1 : closing.includes(sign) ? -1 : 0
    if (depth <= 0 && isEnd(all.slice(0, index + 1).join(''), all[index + 1] ?? ''))
      parts.push('')
  })
  return parts.map(part => part.trim()).filter(Boolean)
}

const sentencesOf = (text: string) =>
  cut(text, (before, after) =>
    (/(?<!\b(?:Mr|Mrs|Ms|Dr))(?<=[a-z])\.$/i.test(before) && after === ' ') || /[。！？?!]$/.test(before)
      ? !/[。！？?!”’）]/.test(after)
      : /[。！？?!]”$/.test(before) && !/[，。、；：]/.test(after))

/** In Chinese signs: letters take half the room. */
const widthOf = (text: string) => [...text].reduce((sum, sign) => sum + (sign > '\u2E7F' || '“”—'.includes(sign) ? 1 : 0.5), 0)

const longest = 42
const isCode = (text: string) => /^(?:SELECT |UPDATE |while \(|if \(|[a-z.]+ = )/.test(text)

/** A long sentence is told in parts, cut where one takes a breath. */
function breaths(sentence: string): string[] {
  if (widthOf(sentence) <= longest || isCode(sentence))
    return [sentence]
  for (const signs of ['；：', '，,']) {
    const parts = cut(sentence, before => signs.includes(before.at(-1)!))
    if (parts.length < 2)
      continue
    const lengths = parts.map((_, index) => Math.abs(parts.slice(0, index).join('').length - sentence.length / 2))
    const middle = lengths.indexOf(Math.min(...lengths.slice(1)), 1)
    return [parts.slice(0, middle).join(''), parts.slice(middle).join('')].flatMap(breaths)
  }
  return [sentence]
}

/** Short sentences that follow each other are one thought. */
function thoughts(text: string) {
  const groups: string[][] = []
  for (const part of sentencesOf(text).flatMap(breaths)) {
    const last = groups.at(-1)
    if (last && !isCode(part) && widthOf(last.join('') + part) <= 32)
      last.push(part)
    else
      groups.push([part])
  }
  return groups
}

/** "半天：去亲戚的店里帮忙" has a name; so have a formula and an English sentence that is explained. */
function named(entry: string) {
  const [, name = '', rest = entry]
    = /^([^，。：“]{1,14})：(.+)$/.exec(entry)
      ?? /^(=\S+)\s(.+)$/.exec(entry)
      ?? /^([a-z]\P{Script=Han}{3,70}[.?!]) (.+)$/iu.exec(entry)
      ?? []
  return { name, rest }
}

/** What is drawn to a text, and after how many letters. */
export type Draw = (text: string) => (Omit<Drawing, 'at'> & { after: number })[]

/** What is said, and the table that stands above it: the latest one, until a heading or an empty one follows. */
function linesOf(text: string) {
  let sheet: string[][] | undefined
  let isGrowing = false
  return text.trim().split('\n').filter(Boolean).flatMap((line) => {
    const isRow = line.startsWith('|')
    const cells = line.slice(1).split('|').map(cell => cell.trim())
    if (isRow)
      sheet = cells.some(Boolean) ? [...isGrowing ? sheet! : [], cells] : undefined
    else if (line.startsWith('## '))
      sheet = undefined
    isGrowing = isRow && !!sheet
    return isRow ? [] : [{ line, sheet }]
  })
}

/**
 * `text` is a lesson with "## " before a heading, "- " before an entry of a list, and "| " before a row of a table,
 * whose cells have "|" between them.
 */
export function tell(title: string, text: string, draw: Draw = () => [], colour = 0): Story {
  const scenes: Scene[] = []
  let now = 0

  function add(kind: Scene['kind'], parts: string[], more: Partial<Scene> & { silent?: string } = {}) {
    const { silent = '', ...rest } = more
    const from = now
    const sentences = parts.map((part, index) => {
      const begin = now
      now = tenth(now + secondsFor(index ? part : silent + part))
      return { text: part, from: begin, to: now }
    })
    const whole = parts.join('')
    // What comes with the last word still wants to be looked at.
    const latest = Math.max(from, now - 1.5)
    const drawings = draw(silent + whole).map(({ after, ...drawn }) =>
      ({ ...drawn, at: tenth(Math.min(from + (now - from) * after / (silent + whole).length, latest)) }))
    scenes.push({ kind, from, to: now, sentences, drawings, ...rest })
  }

  add('title', [title])
  const told = linesOf(text)
  const lines = told.map(({ line }) => line)
  let isTask = false
  told.forEach(({ line, sheet }, index) => {
    if (line.startsWith('## ')) {
      isTask = true
      return
    }
    if (line.startsWith('- ')) {
      const first = lines.slice(0, index).findLastIndex(before => !before.startsWith('- ')) + 1
      const after = lines.slice(index).findIndex(next => !next.startsWith('- '))
      const entries = lines.slice(first, after < 0 ? undefined : index + after).map(entry => named(entry.slice(2)))
      const { name, rest } = entries[index - first]
      const steps = entries.map(entry => entry.name)
      return thoughts(rest).forEach((parts, place) =>
        add('step', parts, {
          head: name,
          steps,
          step: index - first,
          sheet,
          silent: place ? '' : name && `${name}：`,
        }),
      )
    }
    thoughts(line).forEach((parts) => {
      const [, lead = '', words = ''] = parts.length === 1 && !isTask ? /^([^“”]{0,24})“([^”]{8,})”[。！？]?$/.exec(parts[0]) ?? [] : []
      if (words)
        add('talk', [words], { head: lead, silent: lead, sheet })
      else
        add(isCode(parts[0]) ? 'code' : isTask ? 'task' : 'say', parts, { sheet })
    })
  })
  const last = scenes.at(-1)!
  now = last.to = tenth(now + 1.5)
  return { title, seconds: now, scenes, colour }
}

const clock = (seconds: number) => {
  const two = (value: number) => String(Math.floor(value)).padStart(2, '0')
  return `${two(seconds / 3600)}:${two(seconds / 60 % 60)}:${two(seconds % 60)}.${Math.round(seconds * 10 % 10) % 10}00`
}

/** What is said, as captions (WebVTT). A voice reads them, too. */
export function captions({ scenes }: Story) {
  const cues = scenes.flatMap(({ head = '', step, kind, sentences }, place) => sentences.map(({ text, from, to }, index) => {
    const isNew = !index && (scenes[place - 1]?.step !== step || kind === 'talk')
    const lead = isNew && head ? `${head}${kind === 'step' && /\p{Script=Han}$/u.test(head) ? '：' : ' '}` : ''
    return `${clock(from)} --> ${clock(to)}\n${lead.trimStart()}${text.replace(/&/g, '&amp;').replace(/</g, '&lt;')}`
  }))
  return `WEBVTT\n\n${cues.join('\n\n')}\n`
}
