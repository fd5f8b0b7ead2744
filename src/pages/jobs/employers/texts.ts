/** The services for employers, for the overview and the details. */
export const services = [
  { name: '校招发布', icon: 'i-tabler-calendar-event', text: '进入校招日历，按行业和城市被看见', points: ['发布校招批次和职位', '学生可以按截止时间筛选', '网申链接或邮箱，两种方式都支持'] },
  { name: '简历投递', icon: 'i-tabler-file-text', text: '收到的每份简历都完整、可读', points: ['在线简历资料齐全才能投递', '求职信和作品一起送达', '直接发到你们的招聘邮箱，回信学生就能收到'] },
  { name: '面试邀约', icon: 'i-tabler-messages', text: '约时间不用来回发消息', points: ['邀请带日期和说明', '学生接受或取消都会通知你', '取消时附上原因'] },
]

export const steps = ['联系客户经理', '核验企业资料', '发布职位', '在邮箱里看简历、回信']
