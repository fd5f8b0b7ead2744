import type { ReceivedFile } from '../../requests'
import { readFile, writeFile } from 'node:fs/promises'

/** A clip without a sound: it lasts as long as somebody speaks. */
export function silence(seconds: number) {
  const rate = 8000
  const length = seconds * rate
  const head = Buffer.alloc(44)
  head.write('RIFF')
  head.writeUInt32LE(36 + length, 4)
  head.write('WAVEfmt ', 8)
  head.writeUInt32LE(16, 16)
  // Plain samples on one channel, of a byte each.
  head.writeUInt16LE(1, 20)
  head.writeUInt16LE(1, 22)
  head.writeUInt32LE(rate, 24)
  head.writeUInt32LE(rate, 28)
  head.writeUInt16LE(1, 32)
  head.writeUInt16LE(8, 34)
  head.write('data', 36)
  head.writeUInt32LE(length, 40)
  return Buffer.concat([head, Buffer.alloc(length, 128)])
}

/**
 * Browsers write recordings without their length, so that no player could say how long one is. It is written in here.
 * Older iPhones record MPEG-4, all others WebM.
 */
export async function withLength(file: ReceivedFile): Promise<ReceivedFile> {
  const { ALL_FORMATS, BufferSource, BufferTarget, Conversion, Input, MP4, Mp4OutputFormat, Output, WebMOutputFormat } = await import('mediabunny')
  const input = new Input({ source: new BufferSource(await readFile(file.path)), formats: ALL_FORMATS })
  const format = await input.getFormat() === MP4 ? new Mp4OutputFormat() : new WebMOutputFormat()
  const output = new Output({ format, target: new BufferTarget() })
  // Those of Firefox begin a moment before their first second.
  const conversion = await Conversion.init({ input, output, copy: { shiftTolerance: Infinity } })
  if (!conversion.isValid || conversion.discardedTracks.length)
    return file
  await conversion.execute()
  const bytes = new Uint8Array(output.target.buffer!)
  // What takes too long is ended, also while it writes: the recording itself stays as it came.
  const path = `${file.path}-timed`
  await writeFile(path, bytes, { flush: true })
  return { ...file, path, size: bytes.length }
}
