import type { Stored } from '@domain/records'
import type { Services } from '../services'

declare module '../store' {
  interface Kinds {
    /** Which steps this database has taken. */
    seeded: Stored & { name: string }
  }
}

export type Step = (services: Services) => void

/**
 * Each numbered file of this folder is known by its name without the number, and taken once in the life of a database.
 * It exports `fill`, `change` or both:
 * - `fill` puts sample records in, in the form of today. Whoever changes that form changes it there, too.
 * - `change` brings old records into a new form (a migration). A new database has none, and never takes it.
 */
export interface StepFile { fill?: Step, change?: Step }

const steps = import.meta.glob<StepFile>('./*-*.ts', { eager: true })
/** Those of whoever runs this server. */
export const ownSteps = import.meta.glob<StepFile>('./own/*.ts', { eager: true })

export function takeSteps(services: Services, files: Record<string, StepFile>) {
  const { store } = services
  const taken = store.records('seeded')
  const known = Object.entries(files).map(([file, { fill, change }]) => ({ file, name: file.replace(/\d+-/, ''), fill, change }))
  for (const { file, name, fill, change } of known) {
    const twin = known.find(other => other.name === name && other.file !== file)
    if (twin)
      throw new Error(`${file} and ${twin.file} have the same name, and only one would be taken: rename the newer one`)
    if (!fill && !change)
      throw new Error(`${file} exports neither "fill" nor "change"`)
  }

  // All or nothing: a new database that was filled by half would pass for an old one.
  store.transaction(() => {
    const isNew = !taken.count()
    const coming = known.filter(({ name }) => !taken.count({ name }))
    // Samples come in the form of today, so the old records change before them.
    if (!isNew)
      coming.forEach(({ change }) => change?.(services))
    coming.forEach(({ fill }) => fill?.(services))
    taken.insertAll(coming.map(({ name }) => ({ name })))
  })
}

/** Once people use the server, a wrong line in the files of whoever runs it keeps nobody out: these files wait. */
export function takeAllSteps(services: Services, own: Record<string, StepFile>) {
  const isNew = !services.store.records('seeded').count()
  try {
    takeSteps(services, { ...steps, ...own })
  }
  catch (fault) {
    if (isNew)
      throw fault
    takeSteps(services, steps)
    console.error('Nothing new was taken from server/steps/own.', fault)
  }
}
