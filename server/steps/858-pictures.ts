import type { Step } from '.'
import { extname } from 'node:path'
import { pictures } from '../services/files'

/** Old pictures contain metadata, such as their location. Marks them, so that it is removed on their next use. */
export const change: Step = ({ store }) => {
  const files = store.records('file')
  files.find()
    .filter(({ url }) => pictures.includes(extname(url)))
    .forEach(file => files.updateQuietly(file, { isWhole: true }))
}
