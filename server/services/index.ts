import type { Provider } from './wechat'
import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { Store } from '../store'
import { Advice } from './advice'
import { Articles } from './articles'
import { Attempts } from './attempts'
import { Captcha } from './captcha'
import { Catalogue } from './catalogue'
import { Codes } from './codes'
import { Coupons } from './coupons'
import { Desk } from './desk'
import { Files } from './files'
import { Invitations } from './invitations'
import { Jobs } from './jobs'
import { Orders } from './orders'
import { Outbox } from './outbox'
import { Printer } from './printer'
import { Profiles } from './profiles'
import { Reactions } from './reactions'
import { Resumes } from './resumes'
import { Sessions } from './sessions'
import { Tasks } from './tasks'
import { TemplatePictures } from './templatePictures'
import { Users } from './users'
import { Wechat } from './wechat'

export interface Settings {
  /** Folder of the database and the files. Without one the records live in memory. */
  data?: string
  now?: () => Date
  /** Where the live pages are while one develops; they are printed in place of the built ones. */
  site?: string
  /** A real provider of the WeChat sign-in. Without it a local page stands in. */
  wechatProvider?: Provider
}

export type Services = ReturnType<typeof createServices>

/** What the endpoints build on. `now` is the only clock: whatever becomes ready or overdue is worked out from it. */
export function createServices({ data, now = () => new Date(), site, wechatProvider }: Settings = {}) {
  if (data)
    mkdirSync(data, { recursive: true })
  const store = new Store(data && resolve(data, 'velto.db'), now)
  const coupons = new Coupons(store)
  const users = new Users(store, coupons)
  const resumes = new Resumes(store)
  const tasks = new Tasks(store, resumes)
  const outbox = new Outbox(store)
  const files = new Files(store, data && resolve(data, 'files'))
  const printer = new Printer(site)
  const pictures = new TemplatePictures(printer, files)
  const profiles = new Profiles(store)
  const reactions = new Reactions(store, profiles)
  return {
    now,
    store,
    users,
    sessions: new Sessions(store, users),
    files,
    outbox,
    codes: new Codes(store, outbox),
    captcha: new Captcha(now),
    attempts: new Attempts(now),
    wechat: new Wechat(store, users, wechatProvider),
    desk: new Desk(),
    printer,
    pictures,
    catalogue: new Catalogue(store, resumes, pictures),
    resumes,
    advice: new Advice(store, resumes),
    coupons,
    orders: new Orders(store, users, coupons, tasks),
    jobs: new Jobs(store, users),
    profiles,
    reactions,
    articles: new Articles(store, profiles, reactions),
    tasks,
    invitations: new Invitations(store, users),
  }
}
