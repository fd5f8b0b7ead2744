import type { Step } from '.'
import { extname } from 'node:path'
import { pictures } from '../services/files'

/** Pictures were stored with all that their files tell: whoever saved one could read where it was taken. */
export const change: Step = ({ store }) => {
  const files = store.records('file')
  files.find()
    .filter(({ url }) => pictures.includes(extname(url)))
    .forEach(file => files.updateQuietly(file, { isWhole: true }))
}
