import type { SectionItem } from '../records'
import { isBreak } from './breaks'

/** Work that one does beside something else, or to learn it. */
export const isSideJob = (title = '') => /实习|见习|兼职/.test(title)

/** Whether somebody worked before, during and after their studies: these say nothing of when they began to work. */
export const isBesideWork = ({ startTime, endTime, ifNow }: SectionItem, practice: SectionItem[] = []) =>
  !!startTime && (!!endTime || !!ifNow) && practice.some(job =>
    !!job.startTime
    && job.startTime < startTime
    && (!!job.ifNow || (!ifNow && !!job.endTime && job.endTime >= endTime!))
    && !isBreak(job)
    && !isSideJob(job.jobName))
