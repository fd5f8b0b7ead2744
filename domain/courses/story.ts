/**
 * Turns a lesson's text into scenes, with sentences, their times, and drawings. The video is painted from these, and
 * its captions are made of them.
 */

interface Sentence { text: string, from: number, to: number }

/** An icon that is drawn while its word is spoken: the second at which this begins, and the icon's SVG paths. */
export interface Drawing { at: number, lines: string[] }

export interface Scene {
  /**
   * `talk`: a quotation. `code`: a query or a program. `step`: one entry of a list. `task`: an exercise for the
   * listener.
   */
  kind: 'title' | 'say' | 'talk' | 'code' | 'step' | 'task'
  from: number
  to: number
  sentences: Sentence[]
  drawings: Drawing[]
  /** The heading: the speaker's name, or the name of a list entry. */
  head?: string
  /** The names of all entries of the list, and the index of the entry that this scene is about. */
  steps?: string[]
  step?: number
  /** The rows of the table that is on screen, beginning with its header. */
  sheet?: string[][]
}

export interface Story {
  title: string
  seconds: number
  scenes: Scene[]
  colour: number
  /** The video has half the height, for slow connections. */
  small?: boolean
}

/** How many seconds of a free lesson can be watched without buying the course. */
export const previewSeconds = 180

/** A lesson counts as watched once this share of it was played. */
export const watchedShare = 0.85

const roundToTenth = (seconds: number) => Math.round(seconds * 10) / 10

/** How many seconds it takes to read a text aloud calmly. */
function secondsFor(text: string) {
  const latin = text.match(/[a-z\d][\w'.=(),:"]*/gi) ?? []
  const signs = text.match(/\p{Script=Han}/gu) ?? []
  const pauses = text.match(/[，、；：,;:]/g) ?? []
  const ends = text.match(/[。！？?!]/g) ?? []
  return roundToTenth(signs.length * 0.24 + latin.length * 0.42 + pauses.length * 0.25 + Math.max(ends.length, 1) * 0.6)
}

const opening = '“（《('
const closing = '”）》)'

/** Splits a text after each character for which `isEnd` is true, but not inside quotes or brackets. */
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

/** The width of a text in Chinese characters. A Latin letter counts as half of one. */
const widthOf = (text: string) => [...text].reduce((sum, sign) => sum + (sign > '\u2E7F' || '“”—'.includes(sign) ? 1 : 0.5), 0)

/** The maximum width of a sentence on screen, see `widthOf`. Longer sentences are split. */
const maxSentenceWidth = 42
const isCode = (text: string) => /^(?:SELECT |UPDATE |while \(|if \(|[a-z.]+ = )/.test(text)

/** Splits a long sentence near its middle, at a semicolon, colon or comma. */
function splitLong(sentence: string): string[] {
  if (widthOf(sentence) <= maxSentenceWidth || isCode(sentence))
    return [sentence]
  for (const signs of ['；：', '，,']) {
    const parts = cut(sentence, before => signs.includes(before.at(-1)!))
    if (parts.length < 2)
      continue
    const lengths = parts.map((_, index) => Math.abs(parts.slice(0, index).join('').length - sentence.length / 2))
    const middle = lengths.indexOf(Math.min(...lengths.slice(1)), 1)
    return [parts.slice(0, middle).join(''), parts.slice(middle).join('')].flatMap(splitLong)
  }
  return [sentence]
}

/** Groups sentences into scenes. Several short sentences share a scene. */
function groupSentences(text: string) {
  const groups: string[][] = []
  for (const part of sentencesOf(text).flatMap(splitLong)) {
    const last = groups.at(-1)
    if (last && !isCode(part) && widthOf(last.join('') + part) <= 32)
      last.push(part)
    else
      groups.push([part])
  }
  return groups
}

/** Splits "半天：去亲戚的店里帮忙" into name and rest. A formula or an English sentence can also be the name. */
function splitEntry(entry: string) {
  const [, name = '', rest = entry]
    = /^([^，。：“]{1,14})：(.+)$/.exec(entry)
      ?? /^(=\S+)\s(.+)$/.exec(entry)
      ?? /^([a-z]\P{Script=Han}{3,70}[.?!]) (.+)$/iu.exec(entry)
      ?? []
  return { name, rest }
}

/** Finds icons for words of a text. `after` is the number of characters before the word. */
export type FindIcons = (text: string) => (Omit<Drawing, 'at'> & { after: number })[]

/** The lines that the speaker reads, each with the table on screen. A table ends at a heading or an empty row. */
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
 * Creates the video's scenes from a lesson. In `text`, "## " begins a heading, "- " a list entry, and "| " a table row,
 * whose cells have "|" between them.
 */
export function createStory(title: string, text: string, findIcons: FindIcons = () => [], colour = 0): Story {
  const scenes: Scene[] = []
  let now = 0

  function add(kind: Scene['kind'], parts: string[], more: Partial<Scene> & { spokenHead?: string } = {}) {
    const { spokenHead = '', ...rest } = more
    const from = now
    const sentences = parts.map((part, index) => {
      const begin = now
      now = roundToTenth(now + secondsFor(index ? part : spokenHead + part))
      return { text: part, from: begin, to: now }
    })
    const joined = parts.join('')
    // The icon for the last word must stay visible for a moment.
    const latest = Math.max(from, now - 1.5)
    const drawings = findIcons(spokenHead + joined).map(({ after, ...drawn }) =>
      ({ ...drawn, at: roundToTenth(Math.min(from + (now - from) * after / (spokenHead + joined).length, latest)) }))
    scenes.push({ kind, from, to: now, sentences, drawings, ...rest })
  }

  add('title', [title])
  const content = linesOf(text)
  const lines = content.map(({ line }) => line)
  let isTask = false
  content.forEach(({ line, sheet }, index) => {
    if (line.startsWith('## ')) {
      isTask = true
      return
    }
    if (line.startsWith('- ')) {
      const first = lines.slice(0, index).findLastIndex(before => !before.startsWith('- ')) + 1
      const after = lines.slice(index).findIndex(next => !next.startsWith('- '))
      const entries = lines.slice(first, after < 0 ? undefined : index + after).map(entry => splitEntry(entry.slice(2)))
      const { name, rest } = entries[index - first]
      const steps = entries.map(entry => entry.name)
      return groupSentences(rest).forEach((parts, place) =>
        add('step', parts, {
          head: name,
          steps,
          step: index - first,
          sheet,
          spokenHead: place ? '' : name && `${name}：`,
        }),
      )
    }
    groupSentences(line).forEach((parts) => {
      const [, lead = '', words = ''] = parts.length === 1 && !isTask ? /^([^“”]{0,24})“([^”]{8,})”[。！？]?$/.exec(parts[0]) ?? [] : []
      if (words)
        add('talk', [words], { head: lead, spokenHead: lead, sheet })
      else
        add(isCode(parts[0]) ? 'code' : isTask ? 'task' : 'say', parts, { sheet })
    })
  })
  const last = scenes.at(-1)!
  now = last.to = roundToTenth(now + 1.5)
  return { title, seconds: now, scenes, colour }
}

const timestamp = (seconds: number) => {
  const two = (value: number) => String(Math.floor(value)).padStart(2, '0')
  return `${two(seconds / 3600)}:${two(seconds / 60 % 60)}:${two(seconds % 60)}.${Math.round(seconds * 10 % 10) % 10}00`
}

/** The captions of a video in the format WebVTT. Text-to-speech also reads these captions. */
export function captions({ scenes }: Story) {
  const cues = scenes.flatMap(({ head = '', step, kind, sentences }, place) => sentences.map(({ text, from, to }, index) => {
    const isNew = !index && (scenes[place - 1]?.step !== step || kind === 'talk')
    const lead = isNew && head ? `${head}${kind === 'step' && /\p{Script=Han}$/u.test(head) ? '：' : ' '}` : ''
    return `${timestamp(from)} --> ${timestamp(to)}\n${lead.trimStart()}${text.replace(/&/g, '&amp;').replace(/</g, '&lt;')}`
  }))
  return `WEBVTT\n\n${cues.join('\n\n')}\n`
}
