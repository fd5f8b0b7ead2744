import type { Area } from '../api'
import { nameParts } from '@domain/jobs/applications'
import { enclosable } from '../services/files'

/**
 * One way in for every file: the pages name different paths, the checks are the same. What goes with a mail may be of
 * more types. Some callers read the file's record, others its fields beside the code, or as a text in `id`.
 */
export const uploads: Area = ({ waiting }, { files }) => {
  for (const path of ['app/upload/:kind', 'app/upload/:kind/:id'] as const) {
    waiting.post(path, async ({ user, params: { kind }, files: { file } }) => {
      const { url, name, size } = await files.accept(file, user, kind.startsWith('email') ? enclosable : undefined)
      const fileInfo = { url, name, size, suffix: nameParts(name).suffix }
      const whole = { ...fileInfo, fileUrl: url, fileName: name }
      return { ...whole, fileInfo, id: JSON.stringify(whole) }
    })
  }
}
