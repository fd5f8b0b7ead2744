import type { Stored } from '@domain/records'
import type { Services } from '../services'

declare module '../store' {
  interface Kinds {
    /** Which steps this database has taken. */
    seeded: Stored & { name: string }
  }
}

/**
 * Changes what is stored: puts sample records in, or brings old records into a new form (a migration). Each numbered
 * file of this folder exports one as `default`. It runs once in the life of a database, in the order of the numbers.
 */
export type Step = (services: Services) => void

export function takeSteps(services: Services) {
  const taken = services.store.records('seeded')
  const steps = import.meta.glob<Step>('./*-*.ts', { eager: true, import: 'default' })
  for (const [file, take] of Object.entries(steps)) {
    // Known by its name without the number.
    const name = file.replace(/\d+-/, '')
    services.store.transaction(() => {
      if (taken.count({ name }))
        return
      take(services)
      taken.insert({ name })
    })
  }
}
