import { drawingLimits } from '../limits'
import { WorkerPool } from './workerPool'

/** Draws CAPTCHAs and QR codes, which would block the server for too long. */
export const pictureWorkers = new WorkerPool(drawingLimits, '图片生成失败，请稍后再试')
