import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { Store } from '../store'

export interface Settings {
  /** Folder of the database and the files. Without one the records live in memory. */
  data?: string
  now?: () => Date
  /** Where others reach this server, as `https://velto.example`. */
  address?: string
  /** Where the live pages are while one develops; they are printed in place of the built ones. */
  site?: string
  /** The official account, as `https://<app id>:<secret>@api.weixin.qq.com`. Without it a local page stands in. */
  wechat?: string
  /** The mail server that takes mails, as `smtps://user:password@host`. Without it they stay at /desk. */
  smtp?: string
  /** What sends SMS, as `https://user:password@host`. Without it they stay at /desk. */
  sms?: string
}

/** What the endpoints build on. Each service declares itself here, in its own file, and says there how it is made. */
export interface Services {
  /** The only clock: whatever becomes ready or overdue is worked out from it. */
  now: () => Date
  store: Store
}

/** How the services of a file are made from others, wherever these stand. */
export type Provides = { [Name in keyof Services]?: (services: Services, settings: Settings) => Services[Name] }

type Files = Record<string, { provides?: Provides }>
/** Those left out take long to load, and wait until somebody needs them. */
const found: Files = import.meta.glob(['./{*,*/*}.ts', '!./{index,browser,resumes/importer}.ts', '!./**/*.test.ts'], { eager: true })

export function createServices(settings: Settings = {}, files = found) {
  const { data, now = () => new Date() } = settings
  if (data)
    mkdirSync(data, { recursive: true })
  const services = { now, store: new Store(data && resolve(data, 'velto.db'), now) } as Services

  // Each is made when the first other one asks for it, so that their order doesn't matter.
  const begun: string[] = []
  for (const [name, make] of Object.values(files).flatMap(({ provides = {} }) => Object.entries(provides))) {
    if (name in services)
      throw new Error(`The service "${name}" is provided twice`)
    const get = () => {
      if (begun.includes(name))
        throw new Error(`These services need each other: ${[...begun.slice(begun.indexOf(name)), name].join(' → ')}`)
      begun.push(name)
      const value = make(services, settings)
      begun.pop()
      Object.defineProperty(services, name, { value })
      return value
    }
    Object.defineProperty(services, name, { get, enumerable: true, configurable: true })
  }
  // Now all of them, so that a circle shows at the start.
  return { ...services }
}
