import { escapeHtml } from '@domain/richText'
import detectionModel from '@letters/ch_PP-OCRv4_det_infer.onnx?url'
import recognitionModel from '@letters/ch_PP-OCRv4_rec_infer.onnx?url'
import letters from '@letters/ppocr_keys_v1.txt?raw'
import wasm from 'onnxruntime-web/ort-wasm-simd-threaded.wasm?url'
import { env, InferenceSession, Tensor } from 'onnxruntime-web/wasm'

/** An area of a picture. */
interface Area { left: number, top: number, width: number, height: number }

/** The largest size in px that is analysed at once. Larger ones need more memory, but don't give better results. */
const maxWidth = { portrait: 896, landscape: 1280 }
const maxHeight = 640
/** The pieces of a long picture overlap by this height, so that a line cut at the end of one is whole in the next. */
const overlap = 32
/** Lines of text are scaled to this height before they are read. */
const lineHeight = 48
/** The characters in the order of the model's output. Index 0 stands for no character. */
const characters = ['', ...letters.split('\n'), ' ']
const bar = characters.indexOf('|')

/** Mean and standard deviation of the colours in each model's training data. */
const normalization = {
  lines: [[0.485, 0.456, 0.406], [0.229, 0.224, 0.225]],
  letters: [[0.5, 0.5, 0.5], [0.5, 0.5, 0.5]],
}

/** Runs a model on an area of the picture, scaled to the given size. */
async function runModel(
  model: InferenceSession,
  picture: ImageBitmap,
  area: Area,
  [width, height]: number[],
  [mean, deviation]: number[][],
) {
  const pen = new OffscreenCanvas(width, height).getContext('2d')!
  // Transparent pictures get a white background.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, area.left, area.top, area.width, area.height, 0, 0, width, height)
  const { data } = pen.getImageData(0, 0, width, height)
  const size = width * height
  const values = new Float32Array(3 * size)
  for (let at = 0; at < values.length; at++) {
    const colour = Math.floor(at / size)
    values[at] = (data[at % size * 4 + colour] / 255 - mean[colour]) / deviation[colour]
  }
  const input = new Tensor('float32', values, [1, 3, height, width])
  const [output] = Object.values(await model.run({ [model.inputNames[0]]: input }))
  return { probabilities: output.data as Float32Array, dims: output.dims }
}

/** Finds lines of text: groups of connected pixels that probably belong to text. */
function linesOf(probabilities: Float32Array, width: number) {
  const pixels = new Set([...probabilities.keys()].filter(at => probabilities[at] >= 0.3))
  return [...pixels].flatMap((start): Area[] => {
    const line = pixels.delete(start) ? [start] : []
    for (const at of line) {
      const neighbours = [at % width ? at - 1 : -1, (at + 1) % width ? at + 1 : -1, at - width, at + width]
      line.push(...neighbours.filter(next => pixels.delete(next)))
    }
    // Not with Math.min(...line): there may be too many pixels for a function call.
    const minimum = (place: (at: number) => number) => line.reduce((all, at) => Math.min(all, place(at)), Infinity)
    const [x, y] = [minimum(at => at % width), minimum(at => Math.floor(at / width))]
    const across = 1 - minimum(at => -(at % width)) - x
    const down = 1 - minimum(at => -Math.floor(at / width)) - y
    // The model marks only the middle of a line, so the area is enlarged. Specks are ignored.
    const edge = across * down * 0.8 / (across + down)
    return Math.min(across, down) < 3
      ? []
      : [{ left: x - edge, top: y - edge, width: across + 2 * edge, height: down + 2 * edge }]
  })
}

/** Finds lines of text at the given scale. Long pictures are analysed in pieces, without cutting any line. */
async function findLinesAt(scale: number, picture: ImageBitmap, model: InferenceSession) {
  const found: Area[] = []
  for (let top = 0; top < picture.height;) {
    const height = Math.min(maxHeight / scale, picture.height - top)
    // The model needs sides that are multiples of 32.
    const sides = [picture.width, height].map(side => Math.max(Math.round(side * scale / 32), 1) * 32)
    const area = { left: 0, top, width: picture.width, height }
    const { probabilities } = await runModel(model, picture, area, sides, normalization.lines)
    const [across, down] = [picture.width / sides[0], height / sides[1]]
    const bottom = (line: Area) => line.top + line.height
    const lines = linesOf(probabilities, sides[0])
      .map(line => ({
        left: line.left * across,
        top: top + line.top * down,
        width: line.width * across,
        height: line.height * down,
      }))
      .sort((a, b) => bottom(b) - bottom(a))
    // The next piece starts above any line that crosses the end of this one.
    const end = top + height < picture.height ? top + height - overlap / scale : Infinity
    const next = lines.reduce((next, line) => bottom(line) > next ? Math.min(next, line.top) : next, end)
    found.push(...lines.filter(line => bottom(line) <= next))
    top = Math.max(next, top + height / 2)
  }
  return found
}

const sizeOf = ({ width, height }: Area) => width * height

/** Whether the centre of an area is inside the other one. */
const isInside = ({ left, top, width, height }: Area, other: Area) =>
  Math.abs(left + width / 2 - other.left - other.width / 2) < other.width / 2
  && Math.abs(top + height / 2 - other.top - other.height / 2) < other.height / 2

/** Finds the lines of text in a picture. Large letters, such as a name, are often found only at half the scale. */
async function findLines(picture: ImageBitmap) {
  const model = await InferenceSession.create(detectionModel)
  const scale = Math.min(maxWidth[picture.width > picture.height ? 'landscape' : 'portrait'] / picture.width, 1)
  const lines = await findLinesAt(scale, picture, model)
  const missed = (await findLinesAt(scale / 2, picture, model)).filter((line) => {
    const known = lines.filter(other => isInside(other, line) || isInside(line, other))
    return known.reduce((sum, other) => sum + sizeOf(other), 0) < sizeOf(line) / 4
  })
  await model.release()
  return [...missed, ...lines.filter(line => !missed.some(other => isInside(line, other)))]
}

/** Punctuation marks with white space after or before them. */
const marksWithSpaceAfter = /[，。、；：！？）”》】:;,)]/
const marksWithSpaceBefore = /[（“《【(]/

/**
 * The text of a line. `probabilities` contains a value for each character at each step along the line. The same
 * character at consecutive steps counts once. The model only recognizes spaces between Latin words. Other spaces are
 * added at unusually large gaps, unless the model is sure that there is no space: then an unknown character fills the
 * gap.
 */
function textOf(probabilities: Float32Array, [, steps, kinds]: readonly number[]) {
  const likeliest = Array.from({ length: steps }, (_, step) => {
    const candidates = probabilities.subarray(step * kinds, (step + 1) * kinds)
    return candidates.indexOf(candidates.reduce((max, probability) => Math.max(max, probability)))
  })
  const letters = [...likeliest.keys()].filter(step => likeliest[step] && likeliest[step] !== likeliest[step - 1])
  const gaps = letters.map(step => step - likeliest.findLastIndex((character, before) => character && before < step))
  const wide = Math.max(7, 1.5 * gaps.toSorted((a, b) => a - b)[gaps.length >> 1])
  const probabilityOf = (step: number, character = likeliest[step]) => probabilities[step * kinds + character]
  // The model is unsure about icons and other decorations, which aren't text.
  if (letters.reduce((sum, step) => sum + probabilityOf(step), 0) < letters.length * 2 / 3)
    return ''
  // Separators are read as 1 or I, but only for them the model also considers "|".
  const texts = letters.map(step => probabilityOf(step, bar) > 0.02 ? ' | ' : characters[likeliest[step]])
  const mayBeBlank = (from: number, to: number) =>
    likeliest.some((_, step) => step > from && step < to && probabilities[(step + 1) * kinds - 1] > 0.01)
  const text = texts.map((text, index) => {
    const halfSpaces = Number(marksWithSpaceAfter.test(texts[index - 1])) + Number(marksWithSpaceBefore.test(text))
    const gap = gaps[index] - halfSpaces * 3
    const isBlank = index && gap >= wide && mayBeBlank(letters[index] - gaps[index], letters[index])
    return (isBlank ? ' ' : '') + text
  }).join('')
  // The circles on a timeline are read as O or 0.
  const own = text.replace(/^[O○](?: ?(?=\p{Script=Han})| (?=[A-Z]))|^[0Oo○]\s?$/u, '')
  return /\p{Script=Han}/u.test(own) ? own.replace(/ ?[(（]/g, '（').replaceAll(')', '）') : own
}

/** Recognizes the text in a picture (OCR). Returns it as an SVG, with each line at its original position. */
export async function recognizeText(address: string) {
  env.wasm.wasmPaths = { wasm }
  env.wasm.numThreads = 1
  const picture = await createImageBitmap(await (await fetch(address)).blob()).catch(() => undefined)
  // Broken files have no text.
  if (!picture)
    return ''
  const lines = await findLines(picture)
  const model = await InferenceSession.create(recognitionModel)
  const texts: string[] = []
  const usualHeight = lines.map(line => line.height).sort((a, b) => a - b)[lines.length >> 1]
  for (const line of lines) {
    const steps = Math.max(Math.round(line.width / line.height * lineHeight), lineHeight)
    const { probabilities, dims } = await runModel(model, picture, line, [steps, lineHeight], normalization.letters)
    const position = `x="${line.left}" y="${line.top + line.height * 0.76}" textLength="${line.width}"`
    const text = escapeHtml(textOf(probabilities, dims))
    // Measured heights vary a little within one font size, and only lines of equal size are joined to paragraphs.
    const height = Math.abs(line.height / usualHeight - 1) < 0.3 ? usualHeight : line.height
    texts.push(`<text ${position} font-size="${height * 0.75}" lengthAdjust="spacingAndGlyphs">${text}</text>`)
  }
  const size = `viewBox="0 0 ${picture.width} ${picture.height}" width="794" style="display:block"`
  return `<svg ${size}>${texts.join('')}</svg>`
}
