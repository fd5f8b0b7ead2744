import type { Area } from '../api'
import { uploadPaths } from '@domain/answers/tables'

/** One way in for every file: the pages name different paths, the checks are the same. */
export const uploads: Area = ({ waiting }, { files }) => {
  for (const path of uploadPaths)
    waiting.post(path, async ({ user, files: { file } }) => ({ fileInfo: await files.accept(file, user) }))
}
