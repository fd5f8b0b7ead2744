import type { Services } from '../services'

/** Puts sample records into a new database. Each file of this folder exports one as `default` and runs once. */
export type Seed = (services: Services) => void

export function seed(services: Services) {
  const done = services.store.records<{ id: number, gmtCreate: string, gmtModify: string, name: string }>('seeded')
  const seeds = import.meta.glob<Seed>(['./*.ts', '!./index.ts', '!./*.test.ts'], { eager: true, import: 'default' })
  for (const [name, plant] of Object.entries(seeds)) {
    services.store.transaction(() => {
      if (done.count({ name }))
        return
      plant(services)
      done.insert({ name })
    })
  }
}
