import type { Writers } from './making'
import type { Provider } from './people/wechat'
import { mkdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { Store } from '../store'
import { Articles } from './community/articles'
import { Follows } from './community/follows'
import { Homepages } from './community/homepages'
import { Messages } from './community/messages'
import { Posts } from './community/posts'
import { Questions } from './community/questions'
import { Reactions } from './community/reactions'
import { Topics } from './community/topics'
import { Desk } from './desk'
import { Files } from './files'
import { Applications } from './jobs/applications'
import { Campus } from './jobs/campus'
import { Enclosures } from './jobs/enclosures'
import { JobEmails } from './jobs/jobEmails'
import { Jobs } from './jobs/jobs'
import { Makings } from './making'
import { Coupons } from './money/coupons'
import { Earnings } from './money/earnings'
import { GiftActivities } from './money/giftActivities'
import { Gifts } from './money/gifts'
import { Ledger } from './money/ledger'
import { Memberships } from './money/memberships'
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
import { PersonalityTests } from './personality/tests'
import { Bank } from './questions/bank'
import { MockInterviews } from './questions/mockInterviews'
import { Advice } from './resumes/advice'
import { Catalogue } from './resumes/catalogue'
import { Printer } from './resumes/printer'
import { PublishedSamples } from './resumes/publishedSamples'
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
  /** What writes texts in place of the house's own rules, such as models. */
  writers?: Writers
}

export type Services = ReturnType<typeof createServices>

/** What the endpoints build on. `now` is the only clock: whatever becomes ready or overdue is worked out from it. */
export function createServices({ data, now = () => new Date(), site, wechatProvider, writers }: Settings = {}) {
  if (data)
    mkdirSync(data, { recursive: true })
  const store = new Store(data && resolve(data, 'velto.db'), now)
  const coupons = new Coupons(store)
  const points = new Ledger(store, 'pointsMovement', '积分不足', 12)
  const aiPoints = new Ledger(store, 'aiPointMovement', 'AI点数不足，请购买后重试!')
  const coins = new Ledger(store, 'coinMovement', '职币余额不足')
  const users = new Users(store, coupons, aiPoints)
  const memberships = new Memberships(store, users)
  const resumes = new Resumes(store)
  const makings = new Makings(store, aiPoints, writers)
  const tasks = new Tasks(store, resumes, points)
  const outbox = new Outbox(store)
  const tally = new Tally(now)
  const attempts = new Attempts(tally)
  const files = new Files(store, data && resolve(data, 'files'))
  const printer = new Printer(site)
  const published = new PublishedSamples(store, resumes)
  const pictures = new TemplatePictures(printer, files, published)
  const messages = new Messages(store)
  const follows = new Follows(store, messages)
  const profiles = new Profiles(store, follows)
  const jobs = new Jobs(store, users)
  const jobEmails = new JobEmails(store, resumes)
  const enclosures = new Enclosures(store, resumes, files, printer, outbox)
  const reactions = new Reactions(store, profiles, messages)
  const posts = new Posts(store, profiles, reactions)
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
    catalogue: new Catalogue(store, resumes, pictures, published),
    resumes,
    advice: new Advice(store, resumes),
    coupons,
    orders: new Orders(store, users, coupons, points, coins),
    memberships,
    earnings: new Earnings(store),
    giftActivities: new GiftActivities(store, users, memberships, coupons),
    gifts: new Gifts(memberships, coupons, aiPoints),
    points,
    aiPoints,
    coins,
    makings,
    personality: new PersonalityTests(store, makings, resumes),
    mockInterviews: new MockInterviews(store, profiles, aiPoints),
    bank: new Bank(store, jobs, profiles, reactions, points),
    jobs,
    campus: new Campus(store, jobs),
    jobEmails,
    enclosures,
    applications: new Applications(store, users, resumes, jobs, jobEmails, enclosures, outbox, messages),
    messages,
    follows,
    homepages: new Homepages(store, users, profiles, follows, messages, posts),
    profiles,
    reactions,
    posts,
    articles: new Articles(store, profiles, reactions, posts),
    questions: new Questions(store, users, profiles, reactions, messages, posts),
    topics: new Topics(store),
    tasks,
    invitations: new Invitations(store, users, memberships),
  }
}
