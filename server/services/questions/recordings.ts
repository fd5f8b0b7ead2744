import type { ReceivedFile } from '../../requests'
import { readFile, writeFile } from 'node:fs/promises'

/**
 * Browsers write recordings without their length, so that no player could say how long one is. It is written in here.
 */
export async function withLength(file: ReceivedFile): Promise<ReceivedFile> {
  try {
    const { ALL_FORMATS, BufferSource, BufferTarget, Conversion, Input, Output, WebMOutputFormat } = await import('mediabunny')
    const input = new Input({ source: new BufferSource(await readFile(file.path)), formats: ALL_FORMATS })
    const output = new Output({ format: new WebMOutputFormat(), target: new BufferTarget() })
    const conversion = await Conversion.init({ input, output })
    if (!conversion.isValid || conversion.discardedTracks.length)
      return file
    await conversion.execute()
    const bytes = new Uint8Array(output.target.buffer!)
    await writeFile(file.path, bytes)
    return { ...file, size: bytes.length }
  }
  catch (fault) {
    // It can be heard all the same.
    console.warn('a recording stays without its length', fault)
    return file
  }
}
