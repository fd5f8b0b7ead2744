/*
 * Sends tiny hand-made pictures through storage and through `stripMetadata` itself. They check
 * which bytes survive, and that files with very many segments take little time.
 */
import { Buffer } from 'node:buffer'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { createServices } from '.'
import { change } from '../steps/858-pictures'
import { pixelCount } from './pixelCount'
import { stripMetadata } from './stripMetadata'

/** An Exif block with two orientations. The first is a 32-bit number, which browsers ignore. */
const exif = 'II*\0\x08\0\0\0\x02\0\x12\x01\x04\0\x01\0\0\0\x03\0\0\0\x12\x01\x03\0\x01\0\0\0\x06\0\0\0Chengdu.'

// Lengths must fit the content: in the JPEG, 0x32 is 50, for 2 length bytes, 6 of `Exif` and its
// zeros, and 42 of `exif`. Its `\xFF\xC4` segment holds a false end of image, which has to be
// skipped.
it.each([
  ['jpg', `\xFF\xD8\xFF\xE1\0\x32Exif\0\0${exif}\xFF\xE2\0\x11ICC_PROFILE\0RGB\xFF\xFE\0\x09Chengdu\xFF\xDA\0\x02\xFF\xC4\0\x04\xFF\xD9image\xFF\xD9Chengdu`],
  ['png', `\x89PNG\r\n\x1A\n\0\0\0\x08IHDR\0\0\0\0\0\0\0\0....\0\0\0\x03iCCPRGB....\0\0\0\x2AeXIf${exif}....\0\0\0\x07tEXtChengdu....\0\0\0\x05IDATimage....`],
  ['webp', `RIFF....WEBPICCP\x03\0\0\0RGB\0VP8 \x05\0\0\0image\0EXIF\x2A\0\0\0${exif}XMP \x07\0\0\0Chengdu\0`],
])('a stored %s keeps its colours and orientation, but not its location', async (type, text) => {
  const services = createServices()
  const { files } = services
  const bytes = Buffer.from(text, 'latin1')
  const old = files.save(bytes, `old.${type}`, { id: 1 })
  // One file is stored before this step runs and the other comes in by `accept`; both must end up
  // alike.
  change(services)
  const path = join(files.incoming(), type)
  writeFileSync(path, bytes)
  const sent = await files.accept({ name: `new.${type}`, size: bytes.length, path }, { id: 1 })
  for (const file of [old, sent]) {
    const picture = readFileSync(files.path(file), 'latin1')
    // The orientation is looked for in big-endian order, though the input is little-endian, so
    // only a rewritten block has it.
    expect(['RGB', 'image', '\x01\x12\0\x03\0\0\0\x01\0\x06', 'Chengdu'].map(part => picture.includes(part))).toEqual([true, true, true, false])
  }
})

it('a picture with thousands of comments is processed quickly', () => {
  // The block claims 65535 entries but ends there, so the loop over entries must stop at its real
  // length.
  const note = '\xFF\xE1\0\x12Exif\0\0II*\0\x08\0\0\0\xFF\xFF'
  stripMetadata(Buffer.from(`\xFF\xD8${note.repeat(10_000)}`, 'latin1'), '.jpg')
}, 5000)

it('a picture with millions of chunks is skipped quickly', () => {
  const bytes = Buffer.from(`\xFF\xD8${'\xFF\xE1\0\x02'.repeat(200_000)}\xFF\xDA\0\x02\xFF\xD9`, 'latin1')
  // The file is readable to its end, so getting the very same buffer back shows that the limit on
  // chunks stopped the work.
  expect(stripMetadata(bytes, '.jpg')).toBe(bytes)
  expect(pixelCount(bytes, '.jpg')).toBe(Infinity)
})
