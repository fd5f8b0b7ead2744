import type { Draft, GiftPack } from '@domain/records'

/** What points are good for. Partners are samples, as their packs say. */
export const gifts: Omit<Draft<GiftPack>, 'exchangeNum'>[] = [
  { type: 3, giftName: '简历会员7天', integral: 240, grants: { resumeMember: { days: 7 } }, mallDesc: '面试前一周临时抱佛脚，刚好够把简历改完、翻译好、下载齐。', response: '马上到账，已经是会员的接着往后延。' },
  { type: 3, giftName: '简历会员1个月', integral: 900, grants: { resumeMember: { days: 30 } }, mallDesc: '简历份数不限，全部模板随便换。勤快一点，三个星期左右能攒到。', response: '马上到账，已经是会员的接着往后延。' },
  { type: 3, giftName: '简历会员3个月', integral: 1900, grants: { resumeMember: { days: 90 } }, mallDesc: '够用完一整个招聘季，比一个月一个月地换省八百分。', response: '马上到账，已经是会员的接着往后延。' },
  { type: 3, giftName: '简历终身会员', integral: 4800, stock: 50, grants: { resumeMember: {} }, mallDesc: '给真正的任务狂人。换到它的人，多半已经在社区里帮过不少忙了。', response: '包含Word下载。已经是终身会员的，请换点别的。' },
  { type: 3, giftName: '求职会员7天', integral: 1000, stock: 200, grants: { jobMember: { days: 7 } }, mallDesc: '一周看完想看的微课。先列好单子再兑换，别用它来囤。', response: '马上到账，已经是求职会员的接着往后延。' },
  { type: 5, giftName: '10点AI点数', integral: 120, grants: { aiPoints: 10 }, mallDesc: '够练一场模拟面试，或者押两套题。', response: '不过期，用的时候自动扣。' },
  { type: 5, giftName: '50点AI点数', integral: 550, grants: { aiPoints: 50 }, mallDesc: '五场模拟面试。练到第三场，你会听见自己不再说“然后”。', response: '不过期，用的时候自动扣。' },
  { type: 5, giftName: '150点AI点数', integral: 1400, stock: 300, grants: { aiPoints: 150 }, mallDesc: '一个宿舍的人轮流练都够，不过点数只能在你的账号里用。', response: '不过期，用的时候自动扣。' },
  { type: 4, giftName: '导师辅导10元代金券', integral: 200, stock: 500, grants: { coupon: { name: '导师辅导10元代金券', couponsType: 2, coupons: 10, fullAmount: 0, maxAmount: 0, applianceType: 2 } }, mallDesc: '没有最低消费，问一个问题也能用。', response: '30天内有效，下单时自动选上。' },
  { type: 4, giftName: '在线课程8折券', integral: 160, stock: 500, grants: { coupon: { name: '在线课程8折券', couponsType: 1, coupons: 8, fullAmount: 0, maxAmount: 30, applianceType: 3 } }, mallDesc: '最多减30元，买贵一点的那门课更划算。', response: '30天内有效，每个订单用一张。' },
  { type: 4, giftName: '性格测评5元代金券', integral: 100, stock: 500, grants: { coupon: { name: '性格测评5元代金券', couponsType: 2, coupons: 5, fullAmount: 0, maxAmount: 0, applianceType: 5 } }, mallDesc: '解锁报告时直接减。测评先免费做，看不看报告，做完再决定。', response: '30天内有效。' },
  { type: 4, giftName: '简历会员满30减10券', integral: 180, stock: 500, grants: { coupon: { name: '简历会员满30减10券', couponsType: 0, coupons: 10, fullAmount: 30, maxAmount: 0, applianceType: 1 } }, mallDesc: '买季度会员正好用得上，38元变28元。', response: '30天内有效，每个订单用一张。' },
  { type: 0, giftName: '买书满60减20', picture: 'book', integral: 150, stock: 120, companyName: '拾光书局', companySlogan: '书比人先到宿舍', mallDesc: '求职书架上的书都能用，菜谱也能用。', response: '在书局的网店结账时填写券码，60天内有效，一个码用一次。' },
  { type: 0, giftName: '热豆浆一杯', picture: 'cup', integral: 80, stock: 300, companyName: '麦穗便利', companySlogan: '天没亮，灯先亮', mallDesc: '给赶早场面试的人。配什么早点，自己挑。', response: '早上六点到十点，在门店出示券码，30天内有效。' },
  { type: 0, giftName: '面试前一晚，住宿减50元', picture: 'bed', integral: 260, stock: 60, companyName: '屿见酒店', companySlogan: '睡好了再去见人', mallDesc: '去外地面试住一晚。前台有熨斗，也有备用的黑袜子。', response: '订房时填写券码，90天内有效，节假日也能用。' },
  { type: 1, giftName: '面试当天早上的清单', picture: 'list', integral: 30, mallDesc: '贴在门后，出门前从上往下看一遍。', response: '兑换后马上能看，以后在“兑换记录”里随时打开。', content: ['手机充满了吗？对方的电话存了吗？简历带三份，用文件夹装着，别卷成筒。', '去的路线看两遍，提前二十分钟到，先在楼下找洗手间。', '早饭吃平时吃的，今天别试新口味。喝水，小口喝。', '想好第一句话怎么打招呼，再想好最后一个问题问什么。', '手会抖的人，把手表摘下来放进口袋，省得自己盯着看。', '出门前照一下镜子，笑一下。牙上没有菜，就可以走了。'] },
  { type: 1, giftName: '租房签字以前，看这十二处', picture: 'home', integral: 30, mallDesc: '第一份工作定下来，接着就是找房子。带着这张单子去看房。', response: '兑换后马上能看，看房时对着一条条检查。', content: ['门锁能不能换，窗户关不关得严，热水要放多久才热。', '墙角有没有霉斑，马桶冲一次，水池放满再放空。', '插座挨个试，空调开冷风，也开热风。', '手机在床头有没有信号，晚上九点再来听听隔壁。', '房东的身份证和房产证，名字要对得上。二房东要拿得出房东同意的字据。', '押金退还的日期写进合同，原来就坏的地方，当场拍照发给房东。'] },
  { type: 2, giftName: '投递搭子群', picture: 'friends', integral: 50, stock: 100, mallDesc: '八个人一组，每晚九点报一个数：今天投了几份。零也可以报。', response: '扫码联系客服，说出想进的群，八个人凑齐就开。', content: ['进群先说想找什么工作。不发广告，不晒录用刺激人，有人难过时先听他说完。两周后群自动解散，想继续的人自己再建。'] },
  { type: 2, giftName: '周三晚上的线上自习室', picture: 'lamp', integral: 40, mallDesc: '打开摄像头，只拍手和桌面，两个小时各干各的。', response: '扫码联系客服，领取这周三的房间号。', content: ['八点开始，十点结束，中间休息十分钟。进来先写下今晚要做完的一件事，走的时候划掉它，没做完就改成明天的。全程不用说话。'] },
  { type: -1, giftName: '《把经历写成一页纸》', picture: 'book', integral: 2200, stock: 80, mallDesc: '一本讲写简历的书，有四十个改前改后的例子，空白很多，可以直接在上面写。', response: '包邮，七个工作日内寄出。' },
  { type: -1, giftName: '硬面文件夹和一支黑笔', picture: 'folder', integral: 1300, stock: 60, mallDesc: '简历放进去不会折角。笔是普通的黑笔，签合同那天也用得上。', response: '包邮，七个工作日内寄出，颜色随机。' },
  { type: -1, giftName: '搪瓷杯“再投一家”', picture: 'cup', integral: 1500, stock: 40, mallDesc: '摔不碎，会掉漆，掉了更好看。找到工作以后，可以传给下一位。', response: '包邮，七个工作日内寄出。不能放进微波炉。' },
  { type: 6, giftName: '借一套面试西装，三天', picture: 'suit', integral: 700, stock: 30, companyName: '素枝服饰', companySlogan: '合身，比名牌要紧', mallDesc: '男女都有，长短可以当场改。面试完记得还，口袋里的好运可以留下。', response: '到门店报出暗号，出示学生证，付押金200元，归还时退。45天内有效。' },
  { type: 6, giftName: '请客服说一句真心话', picture: 'heart', integral: 60, mallDesc: '面试前一天心里没底的时候用。他会先看看你在准备什么，再回你一句，绝不复制粘贴。', response: '把暗号发给在线客服，工作人员看到后会回复你。' },
]
