import { Readable } from 'node:stream'
import JSZip from 'jszip'
import { importLimits } from '../../../../limits'
import { Refusal } from '../../../../refusals'

const tooLong = () => new Refusal('这个文件的内容太多，请只保留简历后再试')

/** Refuses files with too much text. Word documents are zip files, so that their unpacked size counts. */
export async function checkSize(bytes: Buffer, type: string) {
  if (type === '.txt' && bytes.length > importLimits.text)
    throw tooLong()
  if (type !== '.docx')
    return
  const { files } = await JSZip.loadAsync(bytes)
  let remaining = importLimits.unpacked
  // Counted while unpacking, because the size that a document states may be wrong.
  for (const part of Object.values(files).filter(({ name }) => /\.(?:xml|rels)$/.test(name))) {
    for await (const { length } of new Readable().wrap(part.nodeStream())) {
      remaining -= length
      if (remaining < 0)
        throw tooLong()
    }
  }
}
