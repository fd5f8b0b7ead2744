/*
 * Picks up to two line drawings for a piece of text and says where in the text each belongs. Every
 * pattern in the table is searched for, and the first two that match in table order win, so the
 * order of the rows is their priority. Only then are the winners sorted by position: 我看书，喝咖啡
 * selects the cup before the book, but returns the book (position 2) ahead of the cup (position
 * 5). The icon data is looked up for the winners alone, so a text without a match gives an empty
 * list and doesn't touch the package.
 */
import type { FindIcons } from '@domain/courses/story'
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { lazy } from '../../utils/lazy'

/** The icons that are drawn when one of these words is spoken. Special words come before general ones. */
const iconsByWord: [words: RegExp, icon: string][] = [
  [/简历/, 'file-cv'],
  [/求职信|邮件|邮箱|回信/, 'mail'],
  [/面试官|考官|HR|招聘的人|人事/, 'user-search'],
  [/合同|协议|录用通知/, 'file-certificate'],
  [/签字|签名|签约/, 'signature'],
  [/工资|起薪|薪资|税|到手/, 'cash'],
  [/花钱|付款|金额|价格|成本|预算|学费|[几多]少钱/, 'coins'],
  [/面包/, 'bread'],
  [/奶茶|咖啡|饮料/, 'cup'],
  [/表格|一张表|Excel|单元格|一列|这列/, 'table'],
  [/数据库|索引|查询/, 'database'],
  [/图表|柱子|折线|竖线/, 'chart-bar'],
  [/增长|涨|上升/, 'trending-up'],
  [/下降|跌|变少/, 'trending-down'],
  [/公式|函数/, 'math-function'],
  [/程序|代码|后端|前端/, 'code'],
  [/服务器|缓存|系统/, 'server'],
  [/断网|网络|网线|线上/, 'wifi'],
  [/电脑|屏幕|窗口|键盘/, 'device-laptop'],
  [/手机|截图/, 'device-mobile'],
  [/打电话|电话|来电/, 'phone'],
  [/相册|照片|拍/, 'photo'],
  [/录音|录下|麦克风|话筒/, 'microphone'],
  [/声音|出声|念[一出]?|语速|停顿/, 'volume'],
  [/听/, 'ear'],
  [/英语|英文|翻译/, 'language'],
  [/日历|日期|周[一二三四五六日]|星期/, 'calendar'],
  [/闹钟|睡|熬夜|凌晨/, 'moon'],
  [/分钟|小时|秒|时间|准时|迟到/, 'clock'],
  [/老板|经理|领导|主管|上级/, 'user-star'],
  [/同事|大家|小组|组里|三个人|团队|同学/, 'users-group'],
  [/客户|客人|顾客|用户/, 'user-heart'],
  [/爸妈|家里|家人/, 'home-heart'],
  [/老师|讲课|上课|课堂/, 'school'],
  [/学校|大学|毕业|应届/, 'building-bank'],
  [/图书馆|借书|图书/, 'books'],
  [/书(?!面)|资料|读/, 'book'],
  [/公司|写字楼|办公室/, 'building-skyscraper'],
  [/门店|店里|商店|超市|货架/, 'building-store'],
  [/工厂|车间|仓库|仓储/, 'building-factory-2'],
  [/医院|护士|病人|扎针/, 'heartbeat'],
  [/孩子|小朋友/, 'horse-toy'],
  [/打牌|游戏|打球/, 'device-gamepad-2'],
  [/画[图稿一]?|设计|草图|颜色|配色/, 'palette'],
  [/字号|版式|排版|字体/, 'typography'],
  [/作品集|作品/, 'layout-grid'],
  [/搜索|搜一搜|查一[查下]|查完|查[，。]/, 'search'],
  [/清单|检查单|逐条|打勾|打一?遍勾/, 'checklist'],
  [/便签|纸条|小纸/, 'note'],
  [/写下|写[一三四两]?[行句个]?|抄|笔/, 'pencil'],
  [/划掉|删掉|删[，。]?|去掉/, 'eraser'],
  [/地图|方向|迷路|探路/, 'compass'],
  [/走路|小步|一步|台阶/, 'stairs-up'],
  [/高铁|地铁|坐车|通勤|公交/, 'train'],
  [/目标|靶/, 'target'],
  [/问题|问一?[句下]?|疑问|为什么/, 'help-circle'],
  [/回答|答案|开口|[聊谈说]/, 'message-circle'],
  [/吵|争论|反对|不同意/, 'messages'],
  [/主意|想到|想一?想|灵感/, 'bulb'],
  [/错|小心|当心|坑/, 'alert-triangle'],
  [/难受|紧张|害怕|心慌/, 'mood-nervous'],
  [/高兴|喜欢|笑/, 'mood-smile'],
  [/成功|做成|通过|录取/, 'trophy'],
  [/比较|对比|重量|主次/, 'scale'],
  [/钥匙|密码|身份证/, 'key'],
  [/文件|报告|原文|材料/, 'file-text'],
  [/工作|岗位|上班|实习/, 'briefcase'],
]

/** The icon package is large, so it is only read when a video is made. */
const icons = lazy(() => {
  // An ES module has no `require` of its own, so one is created here to find the package's JSON
  // file on disk. It throws if the package isn't installed.
  const file = createRequire(import.meta.url).resolve('@iconify-json/tabler/icons.json')
  // The cast isn't checked at run time. Each `body` is the icon's SVG markup as a string, without
  // the outer element.
  return JSON.parse(readFileSync(file, 'utf8')).icons as Record<string, { body: string }>
})

/**
 * Keeps just the path data, in drawing order: a body with the paths "M3 5h4" and "M7 9v2" gives
 * those two strings. The blank before `d` stops attributes that merely end in d, such as `id`,
 * from matching. Shapes other than paths are dropped, and a name in the table that the package
 * lacks throws here, when a text first selects it.
 */
const linesOf = (icon: string) => [...icons()[icon].body.matchAll(/ d="([^"]+)"/g)].map(([, line]) => line)

/** The first two drawings that fit a text, in the order of their words. */
export const findIcons: FindIcons = text => iconsByWord
  .map(([words, icon]) => ({ after: text.search(words), icon }))
  .filter(({ after }) => after >= 0)
  .slice(0, 2)
  .map(({ after, icon }) => ({ after, lines: linesOf(icon) }))
  .sort((a, b) => a.after - b.after)
