import { escapeHtml } from '@domain/richText'
import finding from '@letters/ch_PP-OCRv4_det_infer.onnx?url'
import reading from '@letters/ch_PP-OCRv4_rec_infer.onnx?url'
import letters from '@letters/ppocr_keys_v1.txt?raw'
import wasm from 'onnxruntime-web/ort-wasm-simd-threaded.wasm?url'
import { env, InferenceSession, Tensor } from 'onnxruntime-web/wasm'

/** A part of a picture. */
interface Part { left: number, top: number, width: number, height: number }

/** So much is looked at at once: more takes more memory, and tells no more. */
const widest = { upright: 896, lying: 1280 }
const highest = 640
/** Lines are read at this height. */
const lineHeight = 48
/** The first one stands for nothing. */
const signs = ['', ...letters.split('\n'), ' ']

/** The colours that each model was made with: what is usual, and how far others are from that. */
const usual = { lines: [[0.485, 0.456, 0.406], [0.229, 0.224, 0.225]], letters: [[0.5, 0.5, 0.5], [0.5, 0.5, 0.5]] }

/** What a model says of a part of the picture, which it gets in a size of its own. */
async function ask(
  model: InferenceSession,
  picture: ImageBitmap,
  part: Part,
  [width, height]: number[],
  [mean, deviation]: number[][],
) {
  const pen = new OffscreenCanvas(width, height).getContext('2d')!
  // What one sees through is read on white.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(picture, part.left, part.top, part.width, part.height, 0, 0, width, height)
  const { data } = pen.getImageData(0, 0, width, height)
  const size = width * height
  const values = new Float32Array(3 * size)
  for (let at = 0; at < values.length; at++) {
    const colour = Math.floor(at / size)
    values[at] = (data[at % size * 4 + colour] / 255 - mean[colour]) / deviation[colour]
  }
  const given = new Tensor('float32', values, [1, 3, height, width])
  const [answer] = Object.values(await model.run({ [model.inputNames[0]]: given }))
  return { told: answer.data as Float32Array, dims: answer.dims }
}

/** The lines of a text, in points: `told` says of each how likely it belongs to one. */
function linesOf(told: Float32Array, width: number) {
  const open = new Set([...told.keys()].filter(at => told[at] >= 0.3))
  return [...open].flatMap((start): Part[] => {
    const line = open.delete(start) ? [start] : []
    for (const at of line) {
      const beside = [at % width ? at - 1 : -1, (at + 1) % width ? at + 1 : -1, at - width, at + width]
      line.push(...beside.filter(next => open.delete(next)))
    }
    // There may be more of them than a function takes at once.
    const least = (place: (at: number) => number) => line.reduce((all, at) => Math.min(all, place(at)), Infinity)
    const [x, y] = [least(at => at % width), least(at => Math.floor(at / width))]
    const across = 1 - least(at => -(at % width)) - x
    const down = 1 - least(at => -Math.floor(at / width)) - y
    // Specks are no letters. Of those only the middle is found.
    const edge = across * down * 0.8 / (across + down)
    return Math.min(across, down) < 3
      ? []
      : [{ left: x - edge, top: y - edge, width: across + 2 * edge, height: down + 2 * edge }]
  })
}

/** Where lines stand in a picture. A long one is looked at piece by piece, and no line is cut. */
async function linesIn(picture: ImageBitmap) {
  const finder = await InferenceSession.create(finding)
  const scale = Math.min(widest[picture.width > picture.height ? 'lying' : 'upright'] / picture.width, 1)
  const found: Part[] = []
  for (let top = 0; top < picture.height;) {
    const height = Math.min(highest / scale, picture.height - top)
    // The model takes sides in steps of 32.
    const sides = [picture.width, height].map(side => Math.max(Math.round(side * scale / 32), 1) * 32)
    const { told } = await ask(finder, picture, { left: 0, top, width: picture.width, height }, sides, usual.lines)
    const [across, down] = [picture.width / sides[0], height / sides[1]]
    const bottom = (line: Part) => line.top + line.height
    const lines = linesOf(told, sides[0])
      .map(line => ({
        left: line.left * across,
        top: top + line.top * down,
        width: line.width * across,
        height: line.height * down,
      }))
      .sort((a, b) => bottom(b) - bottom(a))
    // The next piece begins above whatever reaches over the end of this one.
    const next = top + height < picture.height
      ? lines.reduce((next, line) => bottom(line) > next ? Math.min(next, line.top) : next, top + height)
      : Infinity
    found.push(...lines.filter(line => bottom(line) <= next))
    top = Math.max(next, top + height / 2)
  }
  await finder.release()
  return found
}

/** Such signs fill one half of their place. */
const endsHalfEmpty = /[，。、；：！？）”》】:;,)]/
const beginsHalfEmpty = /[（“《【(]/

/**
 * `told` says for each step along a line how likely each sign stands there. One that goes on is the same. Only between
 * Latin words does the model see a blank: elsewhere it is where letters stand much further apart than others, and the
 * model doesn't rule one out, as it does at a letter that it doesn't know.
 */
function textOf(told: Float32Array, [, steps, kinds]: readonly number[]) {
  const likeliest = Array.from({ length: steps }, (_, step) => {
    const likely = told.subarray(step * kinds, (step + 1) * kinds)
    return likely.indexOf(likely.reduce((most, one) => Math.max(most, one)))
  })
  const letters = [...likeliest.keys()].filter(step => likeliest[step] && likeliest[step] !== likeliest[step - 1])
  const gaps = letters.map(step => step - likeliest.findLastIndex((sign, before) => sign && before < step))
  const wide = Math.max(7, 1.5 * gaps.toSorted((a, b) => a - b)[gaps.length >> 1])
  const texts = letters.map(step => signs[likeliest[step]])
  const mayBeBlank = (from: number, to: number) =>
    likeliest.some((_, step) => step > from && step < to && told[(step + 1) * kinds - 1] > 0.01)
  return texts.map((text, index) => {
    const gap = gaps[index] - (endsHalfEmpty.test(texts[index - 1]) ? 3 : 0) - (beginsHalfEmpty.test(text) ? 3 : 0)
    const isBlank = index && gap >= wide && mayBeBlank(letters[index] - gaps[index], letters[index])
    return (isBlank ? ' ' : '') + text
  }).join('')
}

/** What is written in a picture, drawn anew as text (SVG), each line where it stands there. */
export async function writtenIn(address: string) {
  env.wasm.wasmPaths = { wasm }
  env.wasm.numThreads = 1
  const picture = await createImageBitmap(await (await fetch(address)).blob()).catch(() => undefined)
  // In a file that is broken nothing is written.
  if (!picture)
    return ''
  const lines = await linesIn(picture)
  const reader = await InferenceSession.create(reading)
  const texts: string[] = []
  for (const line of lines) {
    const steps = Math.max(Math.round(line.width / line.height * lineHeight), lineHeight)
    const { told, dims } = await ask(reader, picture, line, [steps, lineHeight], usual.letters)
    const place = `x="${line.left}" y="${line.top + line.height * 0.76}" textLength="${line.width}"`
    const text = escapeHtml(textOf(told, dims))
    texts.push(`<text ${place} font-size="${line.height * 0.75}" lengthAdjust="spacingAndGlyphs">${text}</text>`)
  }
  const size = `viewBox="0 0 ${picture.width} ${picture.height}" width="794" style="display:block"`
  return `<svg ${size}>${texts.join('')}</svg>`
}
