import type { SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import type { Line } from '../document/line'
import type { Period } from '../words/dates'
import { endOf } from '@domain/resumes/newestFirst'
import { sections } from '@domain/resumes/sections'
import { isPeriodWithin } from '../words/dates'
import { readEntry } from './entry'
import { linesToHtml } from './html'
import { datedLines, datedStarts, undatedStarts, withoutEntryBullets } from './starts'

/**
 * Adds an employer to the positions that are listed below the employer's name, if the employer's period covers those of
 * the positions: "海尔集团 2012.07-至今".
 */
function withEmployers(jobs: Partial<SectionEntry>[]) {
  const positions = jobs.filter(({ companyName, jobName }) => jobName && !companyName)
  const isEmployer = (job: Partial<SectionEntry>) => !!job.companyName && !job.jobName && !job.jobDescription
    && positions.some(({ startTime }) => startTime === job.startTime)
    && positions.some(post => endOf(post) === endOf(job))
  const employers = jobs.map((job, index) => positions.includes(job)
    ? jobs.slice(0, index).findLast(above => isEmployer(above) && isPeriodWithin(job as Period, above as Period))
    : undefined)
  return jobs
    .map((job, index) => employers[index] ? { ...job, companyName: employers[index].companyName } : job)
    .filter(job => !employers.includes(job))
}

/**
 * Reads the lines of a section into its entries: first it finds where each entry begins, by the dates or by known
 * names, and then reads one after the other. Without any entries, the lines become a single description.
 */
export function readEntries(section: SectionKey, allLines: Line[]): Partial<SectionEntry>[] {
  const lines = withoutEntryBullets(allLines)
  const dated = datedLines(section, lines)
  const starts = dated.length ? datedStarts(lines, dated) : undatedStarts(section, lines)
  if (!starts.length)
    return [{ [sections[section].text]: linesToHtml(lines) }]
  const entries = starts
    .map((start, index) => lines.slice(start, starts[index + 1]))
    .map(entryLines => readEntry(section, entryLines, entryLines.findIndex(line => dated.includes(line))))
  if (!dated.length)
    return entries
  const filled = entries.filter(entry => Object.values(entry).some(Boolean))
  return section === 'practice' ? withEmployers(filled) : filled
}
