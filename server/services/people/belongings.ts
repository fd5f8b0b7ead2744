import type { Provides } from '..'
import type { Kinds, Records, Store, Where } from '../../store'

declare module '..' {
  interface Services { belongings: Belongings }
}

export const provides: Provides = { belongings: ({ store }) => new Belongings(store) }

type Kind = keyof Kinds
type Which = { [K in Kind]?: Where<Kinds[K]> }

/** Money has moved, and the books say how. */
const books: Which = {
  memberOrder: {},
  charge: {},
  tutorOrder: {},
  salesProduct: {},
  income: {},
  withdrawal: {},
  pointsMovement: {},
  aiPointMovement: {},
  coinMovement: {},
  schoolRightUse: {},
  // Staff may still have to give the fee back.
  appliedProject: { ifPaid: 1 },
}

/** All that outlives an account, or the part of it that does. Whatever else names its owner goes with them. */
const lasting: Which = {
  ...books,
  // What is left of those that were paid for: see `ProjectApplications.erase`.
  projectApplication: {},
  // Others rely on it.
  articleInfo: { status: 1 },
  // Those taken back are there for whoever has answered them.
  questionInfo: { status: [1, -1] },
  questionReply: { ifReply: 1 },
  interviewInfo: { status: 1 },
  interviewReply: { status: 1 },
  post: {},
  comment: {},
  evaluation: {},
  userHomepage: {},
  tutorInfo: {},
  serviceItem: {},
  schoolStudent: {},
  // What was sent stays with whoever got it.
  message: {},
  // Nobody has the same gift with another account.
  giftReceipt: {},
  invitation: {},
  // Why they left.
  cancellationRecord: {},
  // Some belong to what stays: see `Files.erase`.
  file: {},
}

/** What every account has without its owner's doing, and what was free. */
const given: Kind[] = [
  'session',
  'repeat',
  'messageInfo',
  'schoolStudent',
  'userHomepage',
  'userHomepagePrivacy',
  'userJobInfo',
  'entrances',
  // Comes with the first word about the job that somebody looks for.
  'subscriber',
  'coupon',
  'givenTerm',
  'pointsMovement',
  'aiPointMovement',
  'taskUserFinish',
  'shownPopup',
]

/** All records that name an account as theirs by a `userId`, of whatever kind. */
export class Belongings {
  constructor(private store: Store) {}

  /** Whoever leaves takes along what is theirs alone. */
  remove({ id: userId }: { id: number }) {
    for (const kind of this.store.kinds()) {
      const records: Records<any> = this.store.records(kind)
      const staying = lasting[kind] && records.find({ ...lasting[kind] as object, userId }).map(({ id }) => id)
      if (!staying)
        records.remove({ userId })
      else if (staying.length < records.count({ userId }))
        records.remove({ id: records.find({ userId }).map(({ id }) => id).filter(id => !staying.includes(id)) })
    }
    this.store.records('schoolStudent').find({ userId }).forEach(({ id, claimedBy = 0 }) =>
      this.store.records('schoolStudent').update(id, { userId: claimedBy, byName: false, claimedBy: 0 }))
  }

  /** The files of somebody's that stand in what stays, by their paths. */
  shownFiles({ id: userId }: { id: number }) {
    const kinds = (Object.keys(lasting) as Kind[]).filter(kind => kind !== 'file')
    const tutorId = this.store.records('tutorInfo').find({ userId }).map(({ id }) => id)
    const told = JSON.stringify([
      ...kinds.flatMap(kind => (this.store.records(kind) as Records<any>).find({ userId })),
      ...this.store.records('serviceMessage').find({ sendUserId: userId }),
      ...this.store.records('supportMessage').find({ askerId: userId }),
      // As a tutor they have answered others.
      ...this.store.records('serviceItem').find({ tutorId }).map(({ answerImages }) => answerImages),
    ])
    return this.store.records('file').find({ userId }).map(({ url }) => url).filter(url => told.includes(url))
  }

  /** In a word, what somebody would lose with their account; nothing where all of it came by itself. */
  named({ id: userId }: { id: number }) {
    const count = (kind: Kind) => (this.store.records(kind) as Records<any>).count({ userId })
    const own = this.store.kinds().filter(kind => !given.includes(kind) && count(kind))
    if (!own.length)
      return ''
    return own.includes('resume') ? '简历' : own.some(kind => kind in books) ? '订单' : '自己的内容'
  }
}
