import type { Area } from '../api'
import { nameParts } from '@domain/jobs/jobApplications'
import { attachable } from '../services/files'

/**
 * The endpoints for all uploads. Clients use different paths, but the checks are the same; mail attachments may have
 * more types. Clients read the result in different places of the reply: in `fileInfo`, at the top level, or as JSON in
 * `id`.
 */
export const uploads: Area = ({ waiting }, { files }) => {
  for (const path of ['app/upload/:kind', 'app/upload/:kind/:id'] as const) {
    waiting.post(path, async ({ user, params: { kind }, files: { file } }) => {
      const { url, name, size } = await files.accept(file, user, kind.startsWith('email') ? attachable : undefined)
      const fileInfo = { url, name, size, suffix: nameParts(name).suffix }
      const details = { ...fileInfo, fileUrl: url, fileName: name }
      return { ...details, fileInfo, id: JSON.stringify(details) }
    })
  }
}
