/** The value of `deleteFlag` and `ifLogOff` in the records of a closed account. */
export const closedFlag = -2

// Tells users what happens when they close their account. `accounts.close` on the server must do what this text says.

export const lostWithAccount = [
  '所有简历、附件和分享链接',
  '个人资料、照片、收货地址和提现账户',
  '求职意向、收藏和投递记录',
  '会员权益、优惠券和积分',
  '职币和AI点数，包括花钱买的',
  '买过的课程和报告，参加的训练营和项目',
]

export const keptOfAccount = [
  '订单和提现记录，包括下单时填写的联系方式',
  '交过费的项目合同，上面有姓名和签名',
  '反馈和注销原因',
  '项目结业证书上的姓名，凭编号仍能查到',
  '学校名单上的姓名、学号和班级',
  '领过的礼物和受邀注册的记录，用来避免重复领取',
  '发布过的文章、面试经验、提问、回答、评论和评价，作者显示为“已注销用户”',
]
