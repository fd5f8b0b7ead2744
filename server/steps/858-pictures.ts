import type { Step } from '.'
import { existsSync } from 'node:fs'
import { extname } from 'node:path'
import { pictures } from '../services/files'
import { imageAlone } from '../services/imageAlone'

/** Pictures were stored with all that their files tell: whoever saved one could read where it was taken. */
export const change: Step = ({ files, store }) => {
  for (const file of store.records('file').find()) {
    const type = extname(file.url)
    if (pictures.includes(type) && existsSync(files.path(file)))
      files.write(file.url, imageAlone(files.read(file), type))
  }
}
