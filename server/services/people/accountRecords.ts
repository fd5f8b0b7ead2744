import type { Provides } from '..'
import type { Kinds, Records, Store, Where } from '../../store'
import { answerStates, articleStates, questionStates } from '@domain/community/states'
import { bankAnswerStates as interviewAnswerStates, bankQuestionStates as interviewQuestionStates } from '@domain/questions/bank'
import { notEmpty } from '../../store'

declare module '..' {
  interface Services { accountRecords: AccountRecords }
}

export const provides: Provides = { accountRecords: ({ store }) => new AccountRecords(store) }

type Kind = keyof Kinds
type Conditions = { [K in Kind]?: Where<Kinds[K]> }

/** Accounting records. They are kept because money was moved. */
const accounting: Conditions = {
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
  // The fee may still have to be refunded.
  appliedProject: { ifPaid: 1 },
}

/** The records that are kept when an account is closed, or the conditions for that. All others are deleted. */
const kept: Conditions = {
  ...accounting,
  // `ProjectApplications.erase` has deleted the unpaid applications, and most fields of the paid ones.
  projectApplication: {},
  // Other users can read published articles.
  articleInfo: { status: articleStates.published },
  // Deleted questions still appear above their answers.
  questionInfo: { status: [questionStates.open, questionStates.deleted] },
  questionReply: { ifReply: answerStates.published },
  interviewInfo: { status: interviewQuestionStates.submitted },
  interviewReply: { status: interviewAnswerStates.published },
  post: {},
  comment: {},
  evaluation: {},
  userHomepage: {},
  tutorInfo: {},
  serviceItem: {},
  schoolStudent: {},
  // Mails that were sent.
  message: {},
  // Prevents users from getting the same gift again with a new account.
  giftReceipt: {},
  invitation: {},
  right: { person: notEmpty },
  // The reason why the account was closed.
  cancellationRecord: {},
  // `Files.erase` deletes the files that aren't needed any more.
  file: {},
}

/** Records that every account gets automatically or for free. Their owner wouldn't miss them. */
const automaticRecords: Kind[] = [
  'session',
  'repeat',
  'messageInfo',
  'schoolStudent',
  'userHomepage',
  'userHomepagePrivacy',
  'userJobInfo',
  'entrances',
  // Created with the first job preference.
  'subscriber',
  'coupon',
  'givenTerm',
  'pointsMovement',
  'aiPointMovement',
  // Prepaid uses of a service. Any that were bought also have an order, which counts instead.
  'right',
  'taskUserFinish',
  'shownPopup',
]

/** Finds all records that belong to an account, which are those with its `userId`. */
export class AccountRecords {
  constructor(private store: Store) {}

  /** Deletes all records of a closed account that needn't be kept. */
  remove({ id: userId }: { id: number }) {
    for (const kind of this.store.kinds()) {
      const records: Records<any> = this.store.records(kind)
      const keptIds = kept[kind] && records.find({ ...kept[kind] as object, userId }).map(({ id }) => id)
      if (!keptIds)
        records.remove({ userId })
      else if (keptIds.length < records.count({ userId }))
        records.remove({ id: records.find({ userId }).map(({ id }) => id).filter(id => !keptIds.includes(id)) })
    }
    // The account's student numbers are linked to another account that claims them, or to none.
    this.store.records('schoolStudent').find({ userId }).forEach(({ id, claimedBy = 0 }) =>
      this.store.records('schoolStudent').update(id, { userId: claimedBy, byName: false, claimedBy: 0 }))
  }

  /** The paths of an account's files that are used in records which are kept. */
  shownFiles({ id: userId }: { id: number }) {
    const kinds = (Object.keys(kept) as Kind[]).filter(kind => kind !== 'file')
    const tutorId = this.store.records('tutorInfo').find({ userId }).map(({ id }) => id)
    const keptText = JSON.stringify([
      ...kinds.flatMap(kind => (this.store.records(kind) as Records<any>).find({ userId })),
      ...this.store.records('serviceMessage').find({ sendUserId: userId }),
      ...this.store.records('supportMessage').find({ askerId: userId }),
      // Pictures in answers that the user gave as a tutor.
      ...this.store.records('serviceItem').find({ tutorId }).map(({ answerImages }) => answerImages),
    ])
    return this.store.records('file').find({ userId }).map(({ url }) => url).filter(url => keptText.includes(url))
  }

  /** Names what the owner would lose with the account, such as '简历'. '' if there is nothing of their own. */
  describe({ id: userId }: { id: number }) {
    const count = (kind: Kind) => (this.store.records(kind) as Records<any>).count({ userId })
    const ownKinds = this.store.kinds().filter(kind => !automaticRecords.includes(kind) && count(kind))
    if (!ownKinds.length)
      return ''
    return ownKinds.includes('resume') ? '简历' : ownKinds.some(kind => kind in accounting) ? '订单' : '自己的内容'
  }
}
