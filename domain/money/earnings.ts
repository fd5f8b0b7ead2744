/** What is earned here waits so long for refunds. */
export const frozenDays = 15

/** The smallest balance in yuan with which money can be taken out, by a tutor's grade. */
const minimums: Record<number, number> = { 1: 100, 2: 200, 3: 300, 4: 500 }
export const withdrawalLimit = (grade?: number) => minimums[grade ?? 1] ?? 100

/** Why there is less than nothing: a buyer got back what was taken out already. */
export const overdrawn = (balance: number) =>
  balance < 0 ? `有买家退款，多提现的¥${-balance}会从以后的收入里扣回` : ''

/** Where earnings come from, by `serviceType`. A tutor's service has its own name behind it. */
export const incomeKinds: Record<number, string> = {
  '-4': '靠造假得来的注册奖励',
  '-3': '稿费-面经精选',
  '-2': '放弃余额',
  '-1': '提现退返',
  '0': '导师服务',
  '1': '注册奖励-邀请用户注册奖励',
  '2': '分佣收益-受邀用户购买会员所得分佣',
  '3': '分佣收益-受邀用户购买导师辅导服务所得分佣',
  '4': '分佣收益-受邀用户购买在线课程所得分佣',
  '5': '分佣收益-受邀用户购买证书服务所得分佣',
  '6': '分佣收益-受邀用户购买环球实训服务所得分佣',
  '7': '分佣收益-受邀用户购买训练营所得分佣',
}

/** What friends bring who came by the user's links. */
export const rewards = Object.keys(incomeKinds).filter(serviceType => Number(serviceType) > 0)

export const withdrawalStates: Record<number, string> = { '0': '审核中', '1': '已到账', '2': '打款失败', '-1': '信息异常' }

/** What a bank needs to know, in the order of the form. */
export const accountFields = [
  { field: 'accountName', label: '开户人姓名', hint: '请输入姓名' },
  { field: 'accountIdCard', label: '开户人身份证号', hint: '请输入身份证号' },
  { field: 'accountBank', label: '开户银行(支行)', hint: '完整支行名称，如：XX银行XX支行' },
  { field: 'bankCity', label: '开户银行所在地', hint: '请选择所在地' },
  { field: 'bankCardNumber', label: '银行账号', hint: '务必确认银行账户和开户人姓名对应无误' },
] as const

type Account = Record<typeof accountFields[number]['field'], string>
export const blankAccount = Object.fromEntries(accountFields.map(({ field }) => [field, ''])) as Account

/** What is still missing for a payout. */
export const missingInAccount = (account?: Partial<Account> | null) =>
  accountFields.find(({ field }) => !account?.[field])
