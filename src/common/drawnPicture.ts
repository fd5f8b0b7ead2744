import { thumbnailOf } from '@domain/thumbnail'
import { FILE_URL } from './config'

/** A picture as other apps draw it: no SVG, as samples have. */
export const drawnPicture = (picture = '') =>
  picture.endsWith('.svg') ? FILE_URL + thumbnailOf(picture.split('/images/')[1]) : picture
