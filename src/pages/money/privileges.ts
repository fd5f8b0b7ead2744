/*
 * Lists what the memberships and paid features offer, as texts for the user. Three functions each
 * build a list of entries and pass it through one filter, which drops those whose page the app
 * lacks. Because they are functions, the routes are looked up on each call and not on import. The
 * translation entry gets the start of its equity from translationText() at the same time. Some
 * facts stand in more than one list, such as the 10 daily uses of AI写作助手 or the 30 free days for
 * new job-seeking members, so a change to one place has to be carried to the others.
 */
import { translationText } from '@/common/resumes/translation'
import { findRoute } from '@/platform/routes'

/** A privilege of members. The texts must describe what the app really does, so change them together with it. */
export interface Privilege {
  /**
   * Name of an icon, in these lists from the Tabler set and written whole with its i-tabler-
   * prefix. An icon can recur across lists, as i-tabler-headset does for 专属客服 in the resume list
   * and in the overview of everything.
   */
  icon: string
  /**
   * Unique within a list but not across lists: AI写作助手 and 专属客服 stand both among the resume
   * privileges and in the overview, with different texts. A search by name therefore has to start
   * from the right list.
   */
  name: string
  /** What the user can do with the privilege. */
  equity: string
  /**
   * The steps quote buttons and pages by the labels the user sees, such as 一键翻译 in the resume
   * list. Renaming a label makes the step wrong without any type error. Where the user has nothing
   * to do, the text says so, as for AI点数, which arrive by themselves.
   */
  how: string
  /** The limits of the privilege, such as a number of uses. */
  limit: string
  /** What users without a membership have, followed by what members have. */
  free?: string
  /**
   * Forms a pair with free: 写作案例 goes from 每类3条 to 全部. Only the resume privileges fill in the
   * pair. The other two lists leave both out, so code that reads them must cope with undefined. In
   * the entries with ifLife, this names who has the privilege, 终身会员, and not an amount. Where an
   * amount is repeated in equity, as 每天10次 is for AI写作助手, the two have to agree.
   */
  member?: string
  /** Whether only lifetime members have the privilege. */
  ifLife?: boolean
  /** The page on which the privilege is used. If the app lacks that page, the privilege isn't shown. */
  needs?: string
}

/**
 * Keeps an entry that names no page, or whose page has a route, and leaves the order as written.
 * Three of the 14 resume privileges name a page, so an app without those three pages would still
 * show 11. The two job privileges that need pages/recruitment/campus come and go together. A
 * mistyped path in needs raises no error: the entry just vanishes from the list, so a renamed
 * route has to be renamed here too.
 */
const available = (list: Privilege[]) => list.filter(({ needs }) => !needs || !!findRoute(needs))

/** The privileges of a resume membership. */
export const resumePrivileges = () => available([
  {
    icon: 'i-tabler-language',
    name: '一键翻译',
    free: '',
    member: '不限',
    equity: `${translationText()}版式不变，次数不限。`,
    how: '在简历列表里点“一键翻译”，几秒后多出一份新简历，原来那份不动。',
    limit: '没译的地方，优化建议会逐条标出。专业名和奖项请自己核对一遍。',
  },
  {
    icon: 'i-tabler-books',
    name: '写作案例',
    free: '每类3条',
    member: '全部',
    equity: '写不出来的时候，翻翻同岗位的人怎么写，会员全部能看。',
    how: '编辑经历时点“查看案例”，按岗位挑，用上以后再改成你自己的事。',
    limit: '整段照抄，面试官一问就露馅。',
  },
  {
    icon: 'i-tabler-bulb',
    name: '优化建议',
    free: '部分',
    member: '全部',
    equity: '检查完简历，每一处能改的地方都列给你，从漏填的日期到没写结果的经历。',
    how: '打开简历，点最上面的得分，改完一条少一条，分数当场更新。',
    limit: '建议来自规则，它不知道你有多喜欢那句自我评价，留不留由你。',
  },
  {
    icon: 'i-tabler-bolt',
    name: 'AI点数',
    free: '',
    member: '每月10点',
    equity: '普通会员每月赠送10个AI点数，终身会员一次性赠送300个AI点数。',
    how: '点数自动到账，用的时候自动扣。',
    limit: '不够了可以用积分兑换，也可以购买。没有生成出来不扣点数。',
  },
  {
    icon: 'i-tabler-files',
    name: '简历份数',
    free: '中英文各1份',
    member: '不限',
    equity: '一个岗位一份，投的时候不用来回改，份数不限。',
    how: '点“新建”，或者复制一份现成的再改。给它们起个认得出的名字，“简历最终版2”不算。',
    limit: '会员到期后都还在，中英文各留一份能编辑，其余先锁上。',
  },
  {
    icon: 'i-tabler-template',
    name: '模板和背景',
    free: '基础款',
    member: '全部',
    equity: '带“会员”标记的模板和页面背景全部能用，写好的内容随时换一套衣服。',
    how: '预览简历时点下方的“风格”，点一下就换上，不喜欢再点回来。',
    limit: '到期以后，换成普通的模板和背景就能继续下载。',
  },
  {
    icon: 'i-tabler-pencil-bolt',
    name: 'AI写作助手',
    free: '试用',
    member: '每天10次',
    needs: 'pages/packageA/basic/aiOptimize',
    equity: '填上岗位和几个关键词，它替你写出一段经历的初稿，每天10次。',
    how: '编辑实习、项目、科研或校园经历时，点“AI助手”，切到“AI帮写”。关键词写得越具体，初稿越像你。',
    limit: '教育经历不支持。数字要你自己填，没做过的事请删掉。',
  },
  {
    icon: 'i-tabler-download',
    name: '简历下载',
    free: '每天5份',
    member: '不限',
    equity: 'PDF和图片想下几份下几份。',
    how: '打开简历，点“下载简历”，文件名写“姓名+岗位”，招聘的人找起来省事。',
    limit: 'Word格式只有终身会员能下。',
  },
  {
    icon: 'i-tabler-file-import',
    name: '简历导入',
    free: '1次',
    member: '不限',
    equity: '手头的旧简历传上来，自动填进各个模块，次数不限。',
    how: '在简历页点“新建”，选“导入已有简历”，等几秒，再从头到尾检查一遍。',
    limit: '照片要拍正、拍清楚，花哨的表格容易填错格。',
  },
  {
    icon: 'i-tabler-mail-star',
    name: '求职邮件',
    free: '中英文各1封',
    member: '不限',
    needs: 'pages/recruitment/emailTemplate',
    equity: '不同的公司用不同的求职信，写好存着，份数不限。',
    how: '在“求职设置”的“求职信”里点“新建求职信”，选模板，改几句，设成默认，投递时自动带上。',
    limit: '发出以前看一眼收件公司的名字，写错名字的信，对方都记得住。',
  },
  {
    icon: 'i-tabler-headset',
    name: '专属客服',
    free: '',
    member: '有',
    equity: '给你安排一位固定的客服，问过的事不用从头再讲。',
    how: '点“添加”，复制微信号，加好友时写上注册手机号。',
    limit: '工作日回复，晚上和周末会慢一些。客服不改简历，也不会要你的验证码。',
  },
  {
    icon: 'i-tabler-file-type-docx',
    name: 'Word下载',
    ifLife: true,
    free: '',
    member: '终身会员',
    equity: '把简历下载为Word文档，在电脑上接着改，学校和单位要求交Word时也用得上。',
    how: '在“简历”页点这份简历的“下载简历”，选“Word文档”。',
    limit: '通栏色带、方点虚线等几款模板下不了Word，要先换一款。换一台电脑打开，换行可能会动，交出去以前再看一眼。',
  },
  {
    icon: 'i-tabler-infinity',
    name: '永久有效',
    ifLife: true,
    free: '',
    member: '终身会员',
    equity: '不用记到期日，以后新出的会员模板和背景也归你。',
    how: '登录同一个账号就行，换手机、换电脑都一样。',
    limit: '只给本人使用，不能转让。注销账号以后，会员没法恢复。',
  },
  {
    icon: 'i-tabler-report-analytics',
    name: '性格测评报告',
    ifLife: true,
    free: '',
    member: '终身会员',
    needs: 'pages/personality/info',
    equity: '两份性格测评的完整报告免费看，平时要单独付费。',
    how: '做完题，在解锁页选择免费解锁。',
    limit: '一共两次，同一种测评做两遍也算两次。',
  },
])

/** The privileges of a job-seeking membership. */
export const jobPrivileges = () => available([
  {
    icon: 'i-tabler-player-play',
    name: '观看全部求职微课',
    needs: 'pages/course/webview',
    equity: '求职会员在会员有效期内可无限次观看平台求职微课栏目的课程，课程内容不定期更新。',
    how: '打开课程页，点进任意一门，直接播放。',
    limit: '训练营的直播课不算微课，需要另外报名。会员到期后，单独买过的课照样能看。',
  },
  {
    icon: 'i-tabler-send',
    name: '无限次校园招聘投递',
    equity: '在会员有效期内可免费查看校招资讯信息或通过邮件形式进行投递。',
    how: '在校招日历里选公司，点“邮件投递”，选好简历和附件就发出。普通用户每天能投3家。',
    limit: '有些公司只收官网申请，表格得在他们那里填。',
    needs: 'pages/recruitment/campus',
  },
  {
    icon: 'i-tabler-gift',
    name: '首开送30天简历会员',
    equity: '首次开通求职会员，赠送30天简历会员，享AI优化，一键翻译等11项权益。',
    how: '付款以后自动到账，不用领取。已经有简历会员的，到期日往后延30天。',
    limit: '只送一次，续费时没有。终身会员用不上这一项。',
  },
  {
    icon: 'i-tabler-ticket',
    name: '每月10元代金券',
    needs: 'pages/mentor-tutor/index',
    equity: '每个月可获赠10元导师辅导无门槛代金券，在导师辅导栏目使用。',
    how: '打开“优惠券”就能看到，下单时会自动选上。',
    limit: '当月有效，不能攒着一起用，每个订单用一张。首单特价的订单不能用券。',
  },
  {
    icon: 'i-tabler-discount-2',
    name: '项目金额9.8折优惠',
    needs: 'pages/project/index',
    equity: '在求职会员期间报名参加课程活动栏目下环球实训、求职训练营、国际义工、科研项目可享原价9.8折优惠。',
    how: '不用输入什么，训练营的付款页面、其他项目的缴费通知书上，写的就是折后的价钱。',
    limit: '训练营看付款时有没有会员，其他项目看申请通过时有没有，之后再开通不补差价。',
  },
  {
    icon: 'i-tabler-mail-bolt',
    name: '校招信息邮件推送',
    needs: 'pages/recruitment/campus',
    equity: '精选最新与求职目标相匹配的大厂校园招聘信息，定期发送至个人邮箱账户。为确保能够顺利接收到邮件，请提前在账号设置中完成个人邮箱绑定，该项服务仅针对未毕业的在校生。',
    how: '网申开始那天就发出。想换行业或者不想收了，去“设置-订阅管理”。',
    limit: '没开通会员，也能在“设置-订阅管理”里自己订阅。',
  },
])

/** An overview of all memberships and paid features. */
export const allPrivileges = () => available([
  {
    icon: 'i-tabler-pencil-bolt',
    name: 'AI写作助手',
    needs: 'pages/packageA/basic/aiOptimize',
    equity: '说出岗位和关键词，拿到一段经历的初稿。会员每天10次，普通用户有几次试用。',
    how: '编辑经历时点“AI助手”，切到“AI帮写”。',
    limit: '初稿只是开头，没做过的事请删掉，漏掉的数字请补上。',
  },
  {
    icon: 'i-tabler-wand',
    name: 'AI简历优化',
    needs: 'pages/packageA/basic/aiOptimize',
    equity: '把你写好的一段交给它，删废话，换动词，指出哪里缺一个数字。',
    how: '编辑经历时点“AI助手”，一次最多400字。',
    limit: '没改成不扣点数。改完念一遍，不像你说的话就改回去。',
  },
  {
    icon: 'i-tabler-sparkles',
    name: '面试押题',
    needs: 'pages/interview/aiIndex',
    equity: '按你的简历和目标岗位，列出面试官可能会问的题，附答题思路。',
    how: '首页点“面试押题”，选一份简历，粘贴岗位说明，等几秒。',
    limit: '押中了别得意，没押中别怪它。简历写得越实，题目越准。',
  },
  {
    icon: 'i-tabler-microphone',
    name: '模拟面试',
    needs: 'pages/mockInterview/index',
    equity: '像真的一样，一题一题问，答完给评语和录音。',
    how: '找个安静的房间，戴上耳机。第一场别准备，先听听自己平时怎么说话。',
    limit: '语音回答只看说了多久、停顿多不多。内容好不好，请对照参考思路自己判断。',
  },
  { icon: 'i-tabler-crown', name: '简历会员', equity: '翻译、模板、下载、导入和案例，写简历的这一路都包括在内。', how: '按月、按季、按年，或者终身，选好付一次，到期不会自动扣款。', limit: '只想改一份简历，买一个月就够。' },
  { icon: 'i-tabler-briefcase', name: '求职会员', equity: '校招投递不限次数，第一次开通还送30天简历会员。', how: '秋招和春招前开通最划算。', limit: '翻译和模板这些归简历会员管，送的30天用完后要单独开通。' },
  { icon: 'i-tabler-coins', name: '积分抵用', equity: '做任务攒积分，换会员、AI点数、优惠券和书。', how: '在积分商城挑好礼物，点“立即兑换”，虚拟的当场到账，实物填地址。', limit: '兑换以后不退，先想好再点。' },
  {
    icon: 'i-tabler-headset',
    name: '专属客服',
    equity: '会员有一位固定的客服，点一下就能复制微信号。',
    how: '加好友时写上注册手机号。还没开通会员，也可以找在线客服，只是每次接待的人不同。',
    limit: '工作日回复。催简历进度请找导师，客服看不到你的稿子。',
  },
])
