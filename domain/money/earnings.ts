import type { TutorWithdrawInfo } from '../records'

/** How many days pass before earnings can be withdrawn, as the buyer may still get a refund. */
export const frozenDays = 15

/** The minimum balance for a withdrawal, in yuan, by tutor grade. */
const minimums: Record<number, number> = { 1: 100, 2: 200, 3: 300, 4: 500 }
export const withdrawalLimit = (grade?: number) => minimums[grade ?? 1] ?? 100

/** Rounds yuan to two decimals, as sums of fractions may be inexact. */
export const roundedYuan = (yuan: number) => Math.round(yuan * 100) / 100

/** What the user can withdraw now, in yuan. Negative if a buyer got a refund after the earnings had been withdrawn. */
export const availableEarnings = ({ orderDeserveFee, withdrawMoney, freezeAllFee }: TutorWithdrawInfo) =>
  roundedYuan(orderDeserveFee - withdrawMoney - freezeAllFee)

/** Explains a negative balance: a buyer got a refund after the earnings had been withdrawn. */
export const overdraftNote = (balance: number) =>
  balance < 0 ? `有买家退款，多提现的¥${-balance}会从以后的收入里扣回` : ''

/** Values of an income's `serviceType`. */
export const incomeTypes = {
  /** Deducts the rewards that a promoter got for fake registrations. */
  fakeRegistrations: -4,
  articleFee: -3,
  /** Deducts the balance of a user who closes the account. */
  givenUp: -2,
  /** Adds the amount of a withdrawal to the balance again, because the payout failed. */
  failedPayout: -1,
  tutorService: 0,
  registration: 1,
  membership: 2,
  referredTutorService: 3,
  course: 4,
  certificate: 5,
  project: 6,
  camp: 7,
} as const

/**
 * Names of `incomeTypes`, as the list of earnings shows them. For tutor services, the list adds the name of the
 * service.
 */
export const incomeNames: Record<number, string> = {
  [incomeTypes.fakeRegistrations]: '靠造假得来的注册奖励',
  [incomeTypes.articleFee]: '稿费-面经精选',
  [incomeTypes.givenUp]: '放弃余额',
  [incomeTypes.failedPayout]: '提现退返',
  [incomeTypes.tutorService]: '导师服务',
  [incomeTypes.registration]: '注册奖励-邀请用户注册奖励',
  [incomeTypes.membership]: '分佣收益-受邀用户购买会员所得分佣',
  [incomeTypes.referredTutorService]: '分佣收益-受邀用户购买导师辅导服务所得分佣',
  [incomeTypes.course]: '分佣收益-受邀用户购买在线课程所得分佣',
  [incomeTypes.certificate]: '分佣收益-受邀用户购买证书服务所得分佣',
  [incomeTypes.project]: '分佣收益-受邀用户购买环球实训服务所得分佣',
  [incomeTypes.camp]: '分佣收益-受邀用户购买训练营所得分佣',
}

/** The `incomeTypes` that users earn through people whom they have invited. */
export const referralIncomeTypes = Object.keys(incomeNames).filter(serviceType => Number(serviceType) > 0)

/** Values of a withdrawal's `status`. */
export const withdrawalStates = { requested: 0, paid: 1, failed: 2, wrongAccount: -1 } as const
export const withdrawalStateNames: Record<number, string> = {
  [withdrawalStates.requested]: '审核中',
  [withdrawalStates.paid]: '已到账',
  [withdrawalStates.failed]: '打款失败',
  [withdrawalStates.wrongAccount]: '信息异常',
}

/** The bank account for payouts, in the order of the form. */
export const accountFields = [
  { field: 'accountName', label: '开户人姓名', hint: '请输入姓名' },
  { field: 'accountIdCard', label: '开户人身份证号', hint: '请输入身份证号' },
  { field: 'accountBank', label: '开户银行(支行)', hint: '完整支行名称，如：XX银行XX支行' },
  { field: 'bankCity', label: '开户银行所在地', hint: '请选择所在地' },
  { field: 'bankCardNumber', label: '银行账号', hint: '务必确认银行账户和开户人姓名对应无误' },
] as const

type Account = Record<typeof accountFields[number]['field'], string>
export const blankAccount = Object.fromEntries(accountFields.map(({ field }) => [field, ''])) as Account

/** The first field of the account that is still empty. */
export const missingInAccount = (account?: Partial<Account> | null) =>
  accountFields.find(({ field }) => !account?.[field])
