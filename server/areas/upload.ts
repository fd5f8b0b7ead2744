import type { Area } from '../api'

/** One way in for every file: the pages name different paths, the checks are the same. */
export const uploads: Area = ({ waiting }, { files }) => {
  waiting.post('app/upload/:kind', async ({ user, files: { file } }) => ({ fileInfo: await files.accept(file, user) }))
}
