import type { Stored } from '@domain/records'
import type { Services } from '../services'

declare module '../store' {
  interface Kinds {
    /** The migrations that have already run in this database. */
    seeded: Stored & { name: string }
  }
}

export type Step = (services: Services) => void

/**
 * A numbered file in this folder. Each runs once per database, which stores its name without the number. It exports
 * `fill`, `change` or both:
 * - `fill` adds sample data in the current format. If the format changes, `fill` must be adapted.
 * - `change` is a migration: it converts stored records to a new format. A new database skips it.
 */
export interface StepFile { fill?: Step, change?: Step }

const steps = import.meta.glob<StepFile>('./*-*.ts', { eager: true })
/** The operator's own data, see `docs/data.md`. */
export const ownSteps = import.meta.glob<StepFile>('./own/*.ts', { eager: true })

export function runSteps(services: Services, files: Record<string, StepFile>) {
  const { store } = services
  const applied = store.records('seeded')
  const migrations = Object.entries(files).map(([file, { fill, change }]) => ({ file, name: file.replace(/\d+-/, ''), fill, change }))
  for (const { file, name, fill, change } of migrations) {
    const duplicate = migrations.find(other => other.name === name && other.file !== file)
    if (duplicate)
      throw new Error(`${file} and ${duplicate.file} have the same name, so only one of them would run: rename the newer one`)
    if (!fill && !change)
      throw new Error(`${file} exports neither "fill" nor "change"`)
  }

  // In one transaction: a new database with only half of the data would be treated as an existing one the next time.
  store.transaction(() => {
    const isNew = !applied.count()
    const pending = migrations.filter(({ name }) => !applied.count({ name }))
    // `fill` adds records in the current format, so it runs after the conversion of the old ones.
    if (!isNew)
      pending.forEach(({ change }) => change?.(services))
    pending.forEach(({ fill }) => fill?.(services))
    applied.insertAll(pending.map(({ name }) => ({ name })))
  })
}

/** An error in the operator's own files doesn't stop an existing server. They are tried again at the next start. */
export function runMigrations(services: Services, own: Record<string, StepFile>) {
  const isNew = !services.store.records('seeded').count()
  try {
    runSteps(services, { ...steps, ...own })
  }
  catch (fault) {
    if (isNew)
      throw fault
    runSteps(services, steps)
    console.error('The new files in server/steps/own weren\'t imported.', fault)
  }
}
