import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { Store } from '../store'

export interface Settings {
  /** The folder of the database and the files. Without it, records are only in memory. */
  data?: string
  now?: () => Date
  /** The public address of this server, as `https://velto.example`. */
  address?: string
  /** The address of the development server, whose pages are then printed instead of the built ones. */
  site?: string
  /**
   * The WeChat official account, as `https://<app id>:<secret>@api.weixin.qq.com`. Without it, a local page simulates
   * WeChat.
   */
  wechat?: string
  /** The mail server, as `smtps://user:password@host`. Without it, mails are only shown at /desk. */
  smtp?: string
  /** The SMS service, as `https://user:password@host`. Without it, SMS are only shown at /desk. */
  sms?: string
}

/**
 * All services by name. Each service is added here in its own file, which also exports `provides` with a function that
 * creates the service.
 */
export interface Services {
  /** The only clock, which tests can set. Whatever depends on time must use it. */
  now: () => Date
  store: Store
}

/** Functions that create the services of a file. They can use all other services. */
export type Provides = { [Name in keyof Services]?: (services: Services, settings: Settings) => Services[Name] }

type Files = Record<string, { provides?: Provides }>
/** The excluded files load slowly, and are imported when they are first needed. */
const serviceFiles: Files = import.meta.glob(['./{*,*/*}.ts', '!./{index,browser,resumes/importer}.ts', '!./**/*.test.ts'], { eager: true })

export function createServices(settings: Settings = {}, files = serviceFiles) {
  const { data, now = () => new Date() } = settings
  if (data)
    mkdirSync(data, { recursive: true })
  const services = { now, store: new Store(data && resolve(data, 'velto.db'), now) } as Services

  // Each service is created when it is first accessed, so their order doesn't matter.
  const creating: string[] = []
  for (const [name, create] of Object.values(files).flatMap(({ provides = {} }) => Object.entries(provides))) {
    if (name in services)
      throw new Error(`The service "${name}" is provided twice`)
    const get = () => {
      if (creating.includes(name))
        throw new Error(`These services need each other: ${[...creating.slice(creating.indexOf(name)), name].join(' → ')}`)
      creating.push(name)
      const value = create(services, settings)
      creating.pop()
      Object.defineProperty(services, name, { value })
      return value
    }
    Object.defineProperty(services, name, { get, enumerable: true, configurable: true })
  }
  // Creates all services now, so that a circular dependency is reported at the start.
  return { ...services }
}
