import { Readable } from 'node:stream'
import JSZip from 'jszip'
import { reading } from '../../../limits'
import { Refusal } from '../../../refusals'

const tooLong = () => new Refusal('这个文件的内容太多，请只保留简历后再试')

/**
 * Refuses a file with more text than any resume before it is read whole: a Word document unpacks to a multiple of its
 * size.
 */
export async function checkSize(bytes: Buffer, type: string) {
  if (type === '.txt' && bytes.length > reading.text)
    throw tooLong()
  if (type !== '.docx')
    return
  const { files } = await JSZip.loadAsync(bytes)
  let left = reading.unpacked
  // Counted while unpacking: what a document tells of its own size may be wrong.
  for (const part of Object.values(files).filter(({ name }) => /\.(?:xml|rels)$/.test(name))) {
    for await (const { length } of new Readable().wrap(part.nodeStream())) {
      left -= length
      if (left < 0)
        throw tooLong()
    }
  }
}
