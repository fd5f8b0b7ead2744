import type { Provider } from './people/wechat'
import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { Store } from '../store'
import { Articles } from './community/articles'
import { Reactions } from './community/reactions'
import { Desk } from './desk'
import { Files } from './files'
import { Jobs } from './jobs/jobs'
import { Coupons } from './money/coupons'
import { Orders } from './money/orders'
import { Tasks } from './money/tasks'
import { Outbox } from './outbox'
import { Attempts } from './people/attempts'
import { Captcha } from './people/captcha'
import { Codes } from './people/codes'
import { Invitations } from './people/invitations'
import { Profiles } from './people/profiles'
import { Sessions } from './people/sessions'
import { Users } from './people/users'
import { Wechat } from './people/wechat'
import { Advice } from './resumes/advice'
import { Catalogue } from './resumes/catalogue'
import { Printer } from './resumes/printer'
import { Resumes } from './resumes/resumes'
import { TemplatePictures } from './resumes/templatePictures'
import { Tally } from './tally'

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
  const tally = new Tally(now)
  const attempts = new Attempts(tally)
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
    codes: new Codes(store, outbox, users, tally, attempts),
    captcha: new Captcha(now, tally),
    attempts,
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
