import { drawing } from '../limits'
import { Apart } from './apart'

/** Draws puzzles and codes to scan, which takes long enough to keep others waiting. */
export const painter = new Apart(drawing, '图片生成失败，请稍后再试')
