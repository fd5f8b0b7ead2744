/*
 * Turns a story, a list of timed scenes, into a silent MP4 file. A painter draws the slide for one
 * moment: it picks the scene by time, breaks and sizes its text to fit, and works out from the
 * time how far each element has appeared. No animation state is kept between frames, so a picture
 * depends on the story and the time alone. The export paints the moments around each start, plus
 * one a second, and gives each frame to the encoder with the duration until the next. Layout is in
 * units of a 1280 by 720 picture, whatever the size of the canvas.
 */
import type { Drawing, Scene, Story } from '@domain/courses/story'
import { BufferTarget, CanvasSource, Mp4OutputFormat, Output, QUALITY_MEDIUM } from 'mediabunny'
import { fontFamily, lessonLook, secondaryTextColour, textColour } from './lessonLook'
import { drawTable } from './lessonTable'

/** The video is watched on phones: letters are big, and each slide has only one thought. */
const width = 1280
const height = 720
const edge = 88

const words = new Intl.Segmenter('zh', { granularity: 'word' })
/**
 * Fast at first, then slower: half of the time gives 0.875. Values outside 0 to 1 are clamped, so
 * an element is invisible before its time and stays complete after it.
 */
const eased = (share: number) => 1 - (1 - Math.min(Math.max(share, 0), 1)) ** 3

/** Parts that can't begin a line, and parts that can't end one: punctuation, and small words that belong together. */
const noLineStart = /^(?:[，。！？；：、”）》%,.!?;:)"]|[了的着过地得吗呢吧们里]$)/
const noLineEnd = /[“（《(]$|^[把被给在从向和跟对再就才也都还不没很最更这那每第别]$/
const namedColours: Record<string, string> = { 红色: '#D0342C', 蓝色: '#2C5BD4', 灰色: '#757D88', 绿色: '#14804F' }

/** How long elements take to appear, in seconds. */
const appearing = 0.45

interface Line { text: string, from: number }

class Painter {
  private context: CanvasRenderingContext2D
  private look

  constructor(
    readonly canvas: HTMLCanvasElement,
    private story: Story,
  ) {
    this.context = canvas.getContext('2d', { alpha: false })!
    // Lets all methods draw in the same coordinates on a canvas of another size: one 640 pixels
    // wide is scaled by 0.5.
    this.context.scale(canvas.width / width, canvas.height / height)
    this.look = lessonLook(story.colour)
  }

  private font(size: number, weight = 700, family = fontFamily) {
    this.context.font = `${weight} ${size}px ${family}`
  }

  /** Breaks a text between words, into lines of about the same length. */
  private breakLines(text: string, maxWidth: number) {
    const parts: string[] = []
    for (const { segment } of words.segment(text)) {
      const before = parts.at(-1) ?? ''
      // Formulas and short quotations stay in one part: "=SUM(" and "A1" are joined, and so is
      // what follows an opening “ within eight characters. An odd number of straight quotes gives
      // an even number of pieces, and means that one is still open.
      const isFormula = /[\w:!$(="<>&+]$/.test(before) && /^[\w:!$(="<>&+]/.test(segment)
      const isQuoted = /“[^”]{0,8}$/.test(before) || before.split('"').length % 2 === 0
      if (parts.length && (isFormula || isQuoted || noLineStart.test(segment) || noLineEnd.test(before)))
        parts[parts.length - 1] += segment
      else parts.push(segment)
    }
    // Fills one line after another up to a limit. A part wider than the limit gets its own line
    // and sticks out, and if it is the first part, an empty line stays before it.
    const fill = (limit: number) =>
      parts.reduce(
        (lines, part) => {
          if (this.context.measureText(lines.at(-1)! + part.trimEnd()).width > limit)
            lines.push(part.trimStart())
          else lines[lines.length - 1] += part
          return lines
        },
        [''],
      )
    const widest = fill(maxWidth)
    // The text is broken at 16 limits, from the full width down to 17/32 of it, and only results
    // without extra lines are kept. The first one has the full width and always passes, so the
    // list is never empty.
    const options = Array.from({ length: 16 }, (_, step) => fill(maxWidth - (step * maxWidth) / 32)).filter(
      lines => lines.length === widest.length,
    )
    // Lines should end at punctuation if possible, and then have about the same length.
    const pauses = (lines: string[]) => lines.slice(0, -1).filter(line => /[，、；：。！？,]$/.test(line)).length
    const best = Math.max(...options.map(pauses))
    // The last of the equally good options has the narrowest limit, which leaves more text for the
    // last line. Empty lines are dropped.
    return options.findLast(lines => pauses(lines) === best)!.filter(Boolean)
  }

  /** Finds the largest font size at which the text fits. */
  private fitText(sentences: Scene['sentences'], maxWidth: number, maxHeight: number, largest: number, smallest = 34) {
    // The size drops in steps of 4 and ends at the first one that isn't above the smallest, even
    // if the text doesn't fit: from 44 with a smallest size of 34, it can go down to 32.
    for (let size = largest; ; size -= 4) {
      this.font(size)
      const lines = sentences.flatMap(({ text, from }) =>
        this.breakLines(text, maxWidth).map((line): Line => ({ text: line, from })),
      )
      // A part that can't be broken may be wider than the line, so checking the height alone isn't
      // enough.
      const fits = lines.every(line => this.context.measureText(line.text).width <= maxWidth)
      const height = lines.length * size * 1.42
      if (size <= smallest || (fits && height <= maxHeight))
        return { size, lines, textHeight: height }
    }
  }

  /** Writes lines. Quotations and numbers have the accent colour, and names of colours their own. */
  private write(
    lines: Line[],
    size: number,
    x: number,
    y: number,
    now: number,
    colour = textColour,
    highlight = this.look.accent,
  ) {
    // Kept across lines, so that a broken quotation has its colour on the next line, too.
    let quoted = false
    lines.forEach(({ text, from }, index) => {
      const share = eased((now - from - index * 0.06) / appearing)
      this.context.globalAlpha = share
      this.font(size)
      // The quotation mark is moved to the left, so that the letters of all lines are aligned.
      let at = text.startsWith('“') ? x - size * 0.45 : x
      // The group in the pattern keeps the separators as parts. A cell name such as B2 is one part
      // that begins with a letter, so its digit isn't highlighted as a number.
      for (const part of text.split(/(“|”|[A-Z$]?\d+(?:[.,]\d+)*%?|[红蓝灰绿]色)/)) {
        quoted ||= part === '“'
        const own = colour === textColour ? namedColours[part] : undefined
        this.context.fillStyle = own ?? (quoted || /^\d/.test(part) ? highlight : colour)
        quoted &&= part !== '”'
        this.context.fillText(part, at, y + (index + 0.78) * size * 1.42 + (1 - share) * 26)
        at += this.context.measureText(part).width
      }
    })
    this.context.globalAlpha = 1
  }

  private box(x: number, y: number, boxWidth: number, boxHeight: number, radius: number, colour: string) {
    this.context.fillStyle = colour
    this.context.beginPath()
    this.context.roundRect(x, y, boxWidth, boxHeight, radius)
    this.context.fill()
  }

  private disc(x: number, y: number, radius: number, colour: string) {
    this.context.fillStyle = colour
    this.context.beginPath()
    this.context.arc(x, y, radius, 0, 7)
    this.context.fill()
  }

  /** Draws an icon line by line, like a pen. */
  private draw(
    { at, lines }: Drawing,
    x: number,
    y: number,
    size: number,
    now: number,
    onAccent = false,
  ) {
    const share = (now - at) / (appearing * 1.8)
    if (share <= 0)
      return
    const { context, look } = this
    this.disc(x + size * 0.56, y + size * 0.54, size * 0.46 * eased(share * 2), onAccent ? '#FFFFFF26' : look.shape)
    context.save()
    context.translate(x + size * 0.08, y + size * 0.06)
    context.scale((size * 0.84) / 24, (size * 0.84) / 24)
    Object.assign(context, {
      strokeStyle: onAccent ? '#fff' : textColour,
      lineWidth: 1.35,
      lineCap: 'round',
      lineJoin: 'round',
    })
    // A single dash grows from 0 to 75 units and uncovers each line from its start. A line longer
    // than 75 units would show a gap.
    context.setLineDash([eased(share) * 75, 75])
    lines.forEach(line => context.stroke(new Path2D(line)))
    context.restore()
  }

  private drawings(scene: Scene, y: number, size: number, now: number, onAccent = false) {
    scene.drawings.forEach((drawing, index) =>
      this.draw(drawing, edge - size * 0.1 + index * size * 1.25, y, size, now, onAccent),
    )
  }

  private title({ sentences, from }: Scene, now: number) {
    const { context, look } = this
    context.fillStyle = look.accent
    context.fillRect(0, 0, width, height)
    // The 0.2 gives a head start: at the beginning of the scene, the shapes already have about 42
    // percent of their size.
    const grown = eased((now - from + 0.2) / 1.2)
    this.disc(width - 120, 120, 300 * grown, look.deep)
    this.disc(width - 330, height + 40, 190 * grown, '#FFFFFF1F')
    const { size, lines, textHeight } = this.fitText(sentences, width - edge * 2 - 140, 380, 104, 60)
    this.box(edge, (height - textHeight) / 2 - 46, 96 * grown, 12, 6, '#fff')
    // The title is visible at once, because the first frame is the cover.
    this.write(
      lines.map(line => ({ ...line, from: -9 })),
      size,
      edge,
      (height - textHeight) / 2,
      now,
      '#fff',
      '#fff',
    )
  }

  /**
   * Draws a slide with its drawings above the text. It also serves kinds that have no method of
   * their own, of which a task gets an accent ground and a label.
   */
  private say(scene: Scene, now: number) {
    const isTask = scene.kind === 'task'
    const { context, look } = this
    if (isTask) {
      context.fillStyle = look.accent
      context.fillRect(0, 0, width, height)
      this.disc(width - 40, height - 10, 260, look.deep)
      this.font(38)
      this.box(width - edge - 176, 76, 176, 68, 34, '#fff')
      context.fillStyle = look.accent
      context.fillText('练一练', width - edge - 145, 123)
    }
    const size = 230
    const drawn = scene.drawings.length > 0
    const text = this.fitText(scene.sentences, width - edge * 2, drawn ? 300 : 480, drawn ? 72 : 88, 40)
    const total = text.textHeight + (drawn ? size + 36 : 0)
    const top = Math.max((height - total) / 2 + 12, 76)
    this.drawings(scene, top, size, now, isTask)
    this.write(
      text.lines,
      text.size,
      edge,
      top + (drawn ? size + 36 : 0),
      now,
      isTask ? '#fff' : textColour,
      isTask ? '#FFE9A8' : look.accent,
    )
  }

  private talk(scene: Scene, now: number) {
    const share = eased((now - scene.from) / appearing)
    const { context, look } = this
    const text = this.fitText(scene.sentences, width - edge * 2 - 300, 380, 76, 40)
    const bubbleHeight = text.textHeight + 88
    const { head = '', from, to } = scene
    const lead = this.fitText([{ text: head, from, to }], width - edge * 2 - 190, 130, 44)
    const top = (height - bubbleHeight + (head ? lead.textHeight : 0)) / 2
    if (head)
      this.write(lead.lines, lead.size, edge + 190, top - lead.textHeight - 24, now, secondaryTextColour)
    // Draws a person with a speech bubble.
    this.disc(edge + 70, top + bubbleHeight - 96, 46, look.accent)
    context.fillStyle = look.accent
    context.beginPath()
    context.ellipse(edge + 70, top + bubbleHeight + 32, 78, 72, 0, Math.PI, 0)
    context.fill()
    context.globalAlpha = share
    this.box(edge + 190, top + (1 - share) * 20, width - edge * 2 - 190, bubbleHeight, 40, '#fff')
    context.beginPath()
    context.moveTo(edge + 196, top + bubbleHeight - 120)
    context.lineTo(edge + 150, top + bubbleHeight - 76)
    context.lineTo(edge + 196, top + bubbleHeight - 64)
    context.fill()
    this.write(text.lines, text.size, edge + 240, top + 44, now)
  }

  /**
   * Draws code in a dark box, with the lines appearing half a second apart. Only the first
   * sentence is used, and line breaks are put after semicolons and before SQL clauses.
   */
  private code(scene: Scene, now: number) {
    const lines = scene.sentences[0].text
      .replace(/; /g, ';\n')
      .replace(/ (?=FROM|JOIN|LEFT|SET|WHERE|GROUP|ORDER|LIMIT|HAVING)/g, '\n')
      .replace(/LEFT\nJOIN/, 'LEFT JOIN')
      .split('\n')
    // Takes a letter as 0.6 font sizes wide and fits the longest line into 1000: 40 letters give a
    // size of about 41.7, while 20 letters are held at 54.
    const size = Math.min(54, 1000 / Math.max(...lines.map(line => line.length)) / 0.6)
    const top = (height - lines.length * size * 1.6) / 2
    this.box(edge - 20, top - 44, width - edge * 2 + 40, lines.length * size * 1.6 + 88, 32, textColour)
    lines.forEach((line, index) => {
      this.context.globalAlpha = eased((now - scene.from - index * 0.5) / appearing)
      let at = edge + 24
      for (const part of line.split(/\b([A-Z]{2,})\b/)) {
        this.font(size, 700, 'monospace')
        this.context.fillStyle = /^[A-Z]{2,}$/.test(part) ? '#FFB59E' : '#fff'
        this.context.fillText(part, at, top + (index + 0.72) * size * 1.6)
        at += this.context.measureText(part).width
      }
    })
    this.context.globalAlpha = 1
  }

  /** Draws a slide with one entry of a list, and the progress in the list above it. */
  private step(scene: Scene, now: number) {
    const { context, look } = this
    const { steps = [], step = 0, head = '', sentences, from } = scene
    // An entry can span several scenes, and only the first of them animates the bar and the
    // heading. The first scene of the story has none before it, which counts as new.
    const isNew = this.story.scenes[this.story.scenes.indexOf(scene) - 1]?.step !== step
    if (steps.length > 1) {
      // The circles are 150 apart, or closer if they wouldn't fit: nine entries are 129 apart.
      const gap = Math.min(150, (width - edge * 2 - 72) / (steps.length - 1))
      this.box(edge + 36, 130, gap * (steps.length - 1), 8, 4, look.shape)
      // The bar runs on from the previous entry: for the third one it grows from 1 gap to 2. The
      // first entry has nothing to grow from.
      const reached = step - (isNew && step ? 1 - eased((now - from) / appearing) : 0)
      this.box(edge + 36, 130, gap * reached, 8, 4, look.accent)
      steps.forEach((_, index) => {
        const isHere = index === step
        this.disc(edge + 36 + index * gap, 134, isHere ? 44 : 34, index <= step ? look.accent : look.shape)
        context.textAlign = 'center'
        context.fillStyle = index <= step ? '#fff' : secondaryTextColour
        this.font(isHere ? 48 : 36)
        context.fillText(String(index + 1), edge + 36 + index * gap, isHere ? 152 : 147)
        context.textAlign = 'left'
      })
    }
    const picture = scene.drawings[0]
    const maxWidth = width - edge * 2 - (picture ? 290 : 0)
    let top = 236
    if (head) {
      const name = this.fitText([{ text: head, from: isNew ? from : -9, to: 0 }], maxWidth, 170, 92, 44)
      this.write(name.lines, name.size, edge, top, now, look.accent)
      top += name.textHeight + 14
    }
    const text = this.fitText(sentences, maxWidth, height - top - 60, head ? 64 : 80, 36)
    this.write(text.lines, text.size, edge, head ? top : top + (height - top - 60 - text.textHeight) / 3, now)
    if (picture)
      this.draw(picture, width - edge - 250, 300, 250, now)
  }

  /** Draws a slide with a table, and the spoken text below it. */
  private sheet(scene: Scene, rows: string[][], now: number) {
    const { context, look } = this
    const { steps = [], step, head = '', kind, from, sentences: [first, ...others] } = scene
    const before = this.story.scenes[this.story.scenes.indexOf(scene) - 1]
    const isNew = before?.step !== step
    // The heading goes in front of the first sentence when an entry begins, followed by a
    // full-width colon after a Chinese character and by a space otherwise.
    const lead = head && isNew ? `${head}${/\p{Script=Han}$/u.test(head) ? '：' : ' '}` : ''
    // This name hides the module's segmenter in this method only; breakLines() still uses that
    // one.
    const words = [{ ...first, text: kind === 'talk' ? `${head}“${first.text}”` : lead + first.text }, ...others]
    const begin = edge + (steps.length > 1 ? 96 : 0)
    // The text is fitted first, because the table gets the height that is left: with a text 200
    // high, the table has the space from 70 to 414, and the text begins at 456.
    const text = this.fitText(words, width - edge - begin, rows.length > 4 ? 190 : 256, 60, 38)
    drawTable(context, rows, {
      x: edge,
      y: 70,
      maxWidth: width - edge * 2,
      maxHeight: height - text.textHeight - 176,
      look,
      // Only cells that have changed appear with an animation, row by row.
      share: (line, place) =>
        before?.sheet?.[line]?.[place] === rows[line][place] ? 1 : eased((now - from - line * 0.06) / appearing),
    })
    const below = height - text.textHeight - 64
    if (step !== undefined && steps.length > 1) {
      this.disc(edge + 34, below + text.size * 0.71, 34, look.accent)
      context.textAlign = 'center'
      context.fillStyle = '#fff'
      this.font(38)
      context.fillText(String(step + 1), edge + 34, below + text.size * 0.71 + 14)
      context.textAlign = 'left'
    }
    this.write(text.lines, text.size, begin, below, now)
  }

  paint(now: number) {
    const { context, look, story } = this
    // Takes the last scene that has begun, so the scenes must be in order of time. The 0.001
    // absorbs rounding errors, since frame times are fifteenths of a second.
    const scene = story.scenes.findLast(({ from }) => from <= now + 0.001) ?? story.scenes[0]
    const place = story.scenes.indexOf(scene)
    context.globalAlpha = 1
    context.fillStyle = look.ground
    context.fillRect(0, 0, width, height)
    if (['say', 'talk', 'step'].includes(scene.kind))
      this.disc(width - 60 - (place % 3) * 40, height - 20 + (place % 2) * 60, 210, `${look.shape}99`)
    // A table counts before the kind: a talk or a task that has one is drawn by sheet(), and only
    // code keeps its own layout.
    if (scene.sheet && scene.kind !== 'code')
      this.sheet(scene, scene.sheet, now)
    else if (scene.kind === 'title')
      this.title(scene, now)
    else if (scene.kind === 'talk')
      this.talk(scene, now)
    else if (scene.kind === 'code')
      this.code(scene, now)
    else if (scene.kind === 'step')
      this.step(scene, now)
    else this.say(scene, now)
    const isFull = scene.kind === 'title' || scene.kind === 'task'
    context.globalAlpha = 1
    // Draws the progress bar: its background, then the part for the time that has passed.
    this.box(0, 0, width, 10, 0, isFull ? '#FFFFFF33' : look.shape)
    this.box(0, 0, (width * now) / story.seconds, 10, 0, isFull ? '#fff' : look.accent)
  }
}

/** The times of all frames: 15 a second while something appears, otherwise one a second. */
function frameTimes({ scenes, seconds }: Story) {
  const starts = scenes.flatMap(({ from, sentences, drawings }) => [
    from,
    ...sentences.map(sentence => sentence.from),
    ...drawings.map(({ at }) => at),
  ])
  const frames = new Set(Array.from({ length: Math.ceil(seconds) }, (_, second) => second * 15))
  // Thirteen frames span 0.8 seconds, about as long as an icon takes to appear: a start at 2
  // seconds gives the frames 30 to 42.
  starts.forEach(start => Array.from({ length: 13 }, (_, frame) => frames.add(Math.round(start * 15) + frame)))
  // Starts near the end can give frames beyond it, which are dropped. The set keeps the order of
  // insertion, so it has to be sorted.
  return [...frames].filter(frame => frame < seconds * 15).sort((a, b) => a - b).map(frame => frame / 15)
}

/** Makes the video of a lesson. Returns an MP4 file as base64. */
export async function lessonVideo(story: Story) {
  const scale = story.small ? 0.5 : 1
  const canvas = Object.assign(document.createElement('canvas'), { width: width * scale, height: height * scale })
  // The painter measures text to break it into lines, so the font is loaded before the first
  // frame.
  await document.fonts.load(`700 60px ${fontFamily}`, story.title)
  const painter = new Painter(canvas, story)
  const target = new BufferTarget()
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target })
  const source = new CanvasSource(canvas, { codec: 'avc', bitrate: QUALITY_MEDIUM, keyFrameInterval: 4 })
  output.addVideoTrack(source, { frameRate: 15 })
  await output.start()
  const times = frameTimes(story)
  for (const [index, time] of times.entries()) {
    painter.paint(time)
    // A picture stays until the next one: a frame at 2.8 seconds followed by one at 3 lasts 0.2
    // seconds. The last one stays until the story ends.
    await source.add(time, (times[index + 1] ?? story.seconds) - time)
  }
  await output.finalize()
  const bytes = new Uint8Array(target.buffer!)
  let text = ''
  // The bytes are passed in pieces, because a call with one argument for each byte of a whole file
  // can exceed the engine's limit.
  for (let start = 0; start < bytes.length; start += 32_768)
    text += String.fromCharCode(...bytes.subarray(start, start + 32_768))
  return btoa(text)
}
