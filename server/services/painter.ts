import { drawing } from '../limits'
import { WorkerPool } from './workerPool'

/** Draws puzzles and codes to scan, which takes long enough to keep others waiting. */
export const painter = new WorkerPool(drawing, '图片生成失败，请稍后再试')
