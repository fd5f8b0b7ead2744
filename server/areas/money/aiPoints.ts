import type { AiPointRecord, LedgerEntry } from '@domain/records'
import type { Area } from '../../api'
import { paginate } from '../../utils/pagination'

const show = ({ id, reason, amount, gmtCreate }: LedgerEntry): AiPointRecord =>
  ({ id, operation: reason, operationType: amount > 0 ? 0 : 1, aiPointNum: Math.abs(amount), gmtModify: gmtCreate })

/** The list of AI points that a user received and spent. */
export const aiPointRecords: Area = ({ get }, { aiPoints }) => {
  get('app/order/userzhibiinfo/getUserAiPointRecordList', ({ user, query }) => {
    const wanted = ({ gmtCreate, amount }: LedgerEntry) => gmtCreate.startsWith(query.chooseDate ?? '') && (query.operationType === 1) === (amount < 0)
    return {
      list: paginate(aiPoints.records.find({ userId: user.id }, { latestFirst: true }).filter(wanted), query, show),
    }
  })

  // Users send this keyword to the support account to get a redeem code.
  get('app/user/getReceivePack', () => ({ wechatKeywords: { ruleName: '求职', keyword: '求职大礼包' } }))
}
