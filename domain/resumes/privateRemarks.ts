/**
 * What people tell of themselves that belongs in no resume: their health, their family, what failed, an employer that
 * closed, what they have never done. Each pattern reads a whole remark: the same words may be somebody's work, as in
 * 护理高血压病人 and 代理离婚案件.
 */

/** Who and when, which may stand before any of it. */
const opening = new RegExp(`^(?:${[
  '我(?!们?家|们?那|们?[厂店爸妈爷奶哥姐弟妹儿女老婆])们?|本人|自己|因为?|由于|但是?|可惜|不过|只是|结果|而且|所以|其实|另外|平时',
  '后来|之后|然后|以前|之前|从小|小时候|现在|目前|[去今前]年(?:[初底]|夏天|冬天)?|最近|当时|那时候?|中间|期间|一直|已经|突然',
  '\\d{2,4}年|疫情(?:那年|那几年|期间|的?时候?|以?后)?|还是|就是|[又也还就都才刚，\\s]',
].join('|')})+`)

const illness = [
  '高血[压脂糖]|糖尿病|[心肝肾胃]脏?病|(?:腰椎|颈椎|腰)?间盘突出|[腰颈]椎病|腰伤|关节炎|乙肝|哮喘|贫血|癫痫|癌症|肿瘤|抑郁症?|焦虑症?|脑梗|中风',
  '慢性病|大病|重病|[肢听视]?[力体]?残疾|[听视]障|听力障碍|聋哑?|色[盲弱]|口吃|身?孕',
].join('|')
const health = [
  new RegExp(`^(?:[是有得患生]|查出|检查出|确诊|落下)?[了过有]*(?:[点些]|一点|轻度|重度|先天性?)?(?:${illness})(?:[了人士证]|患者|[一二三四]级)*$`),
  /^(?:身体|[腰腿脚手肩背眼胃]+[部睛子]?|膝盖|颈椎|腰椎|听力|视力|耳朵|嗓子|记性)(?:[一直都也还]|现在|有点|比较)*(?:(?:不太|不怎么|不是很|不)[好行便灵]|不方便|[差疼痛]|受?过?了?伤|坏了|有(?:点|些)?[问毛伤残].{0,2}|[开动]过刀|吃不消|骨折)[过了]*$/,
  /^血[压糖脂]一?直?[偏太比较有点]*[高低]$/,
  /^(?!.*(?:[修检]|解决|处理|排查|反[映馈]|故障)).{0,6}听不(?:太|大)?[见到清]楚?(?:[人话声].{0,3}|电话|就.{1,6})?$/,
  /身体吃不消/,
  /^[手脚腿眼头].{0,6}[伤断残][过了]+$|^少了.{0,4}手指.{0,2}$|^被.{0,3}[咬抓烫砸划]伤?[过了].{0,4}$/,
  /^(?!别人|人家|机器).{0,3}干不了.{0,4}$/,
  /^(?:不能|没法|做不了).{1,8}了$/,
  /^(?:不能|没法)(?:熬夜|上?夜班|久站|久坐|弯腰|干?重活|搬重.{1,2}|提重.{1,2})$/,
  /^(?:生了?病|病了|住了?院|住过院|受[过了]?伤|[做动]了?过?一?[次个场]?[大小]?手术|怀孕|流产|坐月子|休息|休养|养病|养伤)[了过]*(?:一段时间|[\d一二两三半几]+个?[多半]?[天月年周])?$/,
]

const relatives = '[爷奶爸妈]+|老[公婆爸妈]|爱人|[父母]亲|父母|外[婆公]|妻子|丈夫|我孩子|[儿女]+[子儿]|家[里人]+|[弟妹哥姐]+'
const family = [
  /^(?:离了?婚|离过婚|离异|丧偶|单亲|单身|未婚|已婚|[已未]育|结了?婚|没结婚|没对象|生了?(?:[二三]胎|孩子|娃|小孩))了?(?:的?(?:妈妈|爸爸|家庭))?$/,
  new RegExp(`^我?(?:${relatives})(?:[也就都又]|还是?|一直|身体)*(?:去世|过世|不在了|生了?病|病了|住了?院|瘫痪|得了?.{1,6}病|不[好同支].{0,2}|欠了?.{0,4}债|条件.{0,2}[好般差]|[比较很]*[困穷].?|没人[带管照].{0,3}|有意见|抱怨)了?$`),
  /^(?:老[公婆]|妻子|丈夫|爱人|对象).{0,12}(?:[离跑走]|分手)了$/,
  /^(?:生[完了]?(?:孩子|娃|[二三]胎).{0,8}|孩子(?:还|太|还太)?小|孩子没人[带管].{0,3}|孩子(?:也|都|现在)?(?:大了|要?[上读](?:[小中大]?学|幼儿园|[初高]中)了?).{0,5})$/,
  /^[男女][性生]?$/,
  /^(?:一家人?|全家|[老小]{2}).{0,4}(?:靠|指望).{1,6}$/,
]

const failures = [
  /^(?!.*(?:学[生员]|孩子|员工)).{0,8}[考面试][了过]*(?:[\d一二两三四五几多好]+[次回年遍])?[都也还总]*(?:没过|没[考通]过?|没有通过|没考上|落榜|挂了|差.{0,4}分).{0,3}$/,
  /^.{0,6}(?:挂了?.?科|落榜|没考[上过]|考砸了?|没评上|没选上|没转正|肄业|退了?学).{0,3}$/,
  /^(?:接着|继续|再|准备再?|打算再?)考.{0,3}$/,
  /^(?:[被挨]|(?:[店厂]里?|公司|单位|老板|学校)把我)[^没未不]{0,4}(?:辞退|开除|裁员?|炒鱿鱼|劝退|处分|投诉|批评|骂|罚款?|扣钱?)[了过]*(?:[一二两三几\d]+[次回])?$/,
  /^考.{1,8}差了?.{1,3}分$|^还?差了?.{1,3}分$|没留[校任]$/,
  /^(?:老板|领导|导师|同事|公司|单位|主管|工资|待遇)人?[太很又比较特别]*(?:不好|不行|[差凶低坏少]|抠门?)了?$/,
  /(?:不好|难|找不到)找?工作$/,
  /没人(?:[找理要招用请]|录用)我$/,
  /^[^没无未]{1,5}错过一.{1,6}$/,
  /^(?:失业|下岗|[亏赔]了?(?:[本钱损]|[\d一二两三几十百千万]+[块元万]?))[了过]*$/,
  /^.{0,4}(?:创业|生意|投资|开店)[也都又]*(?:失败|[赔亏黄输]|没做起来|不好)[了过]?(?:.{1,4}[元万块])?$/,
  /^.{1,8}(?:老是?(?![客人师板家年顾乡])|总是)[^不]{1,3}(?:不[准好对上会]|错)$/,
]

/** 我妈生病以后我就在家接活: only the work is of interest, unless it was to care for her. */
const reason = new RegExp(`^(?:因为|自从)?我?(?:${relatives})(?:生了?病|病了?|住了?院|去世|过世|走了?|出事)(?:以后|之后|后|那年)(?!.*(?:[他她陪]|照[顾料看]|护理|伺候))[，我就]*`)
const ownReason = new RegExp(`^(?:因为|自从)?我?(?:${illness}|生了?病|受了?伤)了?(?:以后|之后|后)[，我就]*`)
export const withoutReason = (remark: string) => remark.replace(reason, '').replace(ownReason, '')

const closed = [
  /让我们?(?:回家|走人?|别来|待岗|下岗)了?$/,
  /^(?:那|这|原来的)?[家个]?(?:[厂店]子?|公司|单位)(?:也|就|后来|突然)?搬(?:走|[到去].{1,4})了?$/,
  /(?:公司|[厂店]|单位).{0,6}裁.{0,10}了$/,
  /^.{1,4}不[让给].{1,3}了$/,
  /老板跑路|工资没发|欠薪$/,
  /^合同.{0,4}(?:到期|没续|不续|没有续).{0,4}$/,
  /^[^把将给被的帮]{0,6}(?:[厂店行馆社园]子?|公司|单位|铺子?|工作室|超市|机构|部门|学校)里?(?:[也就都又]|后来|已经|突然|[去今前]年)*(?:倒闭|关门|关张|关停|[关黄没倒]|破产|停业|停产|解散|拆迁?|搬走|裁员)了$/,
  /^(?:倒闭|关门|关张|关停|破产|停业|解散|关|黄)了$/,
]

const misfortune = new RegExp([
  '事故|差错|失[误约]|岔子|纰漏|迟到|早退|旷工|[请缺].{0,2}[假勤课]|投诉|差评|返工|退.{0,2}[货单]|纠纷|问题|安全|质量|回扣|浪费|压疮|感染|红过脸|等过',
  '[错摔丢漏误晚违超拖断停罚扣掉卡脏烧吵伤坏欠脱拒洒翻碎倒堵乱糊]',
].join('|'))
const withoutIt = /^[让少换因掉红]/
const handled = /^(?:处理|负责|接触|[学做修教管干])过/
const never = /^([^没]{0,6})没有?(.{1,8}(?<![超通])过(?![的期敏滤夜渡程剩]).{0,6})$/

/**
 * What somebody has never done. Never to have had a complaint is a merit, and so is whatever has a length of time
 * (三年没换过人); never to have handled one isn't.
 */
function isNeverDone(remark: string) {
  const [, before = '', what = ''] = never.exec(remark) ?? []
  // 公司没有做过的, 没人做过 make it the more of a deed.
  const isOthers = /公司|部门|团队|单位|国内|行业|市场|[村县市省校院]/.test(before) || what.startsWith('人')
  return !!what && !isOthers && !/[年月天]/.test(before) && !withoutIt.test(what) && (handled.test(what) || !misfortune.test(what))
}

const lacking = /^(?:[没无]有?|缺[乏少]).{0,8}(?:经验|基础|学历|文凭|证书?)$/

const remarks = [...health, ...family, ...failures, ...closed, lacking]

/** Whether a remark, from comma to comma, is of this kind. */
export function isPrivate(remark: string) {
  const said = remark.trim().replace(/[的吧啊呢嘛]$/, '')
  const told = said.replace(opening, '')
  // Nobody says it in more words.
  return said.length < 30
    && (isNeverDone(said) || remarks.some(search => search.test(said) || search.test(told)))
}

const stops = /([，。；！？;!?\n]+)/
/** The remarks of this kind in a text. */
export const privateRemarks = (text: string) => text.split(stops).filter(isPrivate)

/** A text without them. Whatever now ends a sentence also ends with its stop. */
export function withoutPrivate(text: string) {
  const parts = text.split(stops)
  let kept = ''
  for (let place = 0; place < parts.length; place += 2) {
    const [part, stop = ''] = parts.slice(place, place + 2)
    if (!isPrivate(part))
      kept += part + stop
    else if (!/^[，；;]/.test(stop))
      kept = kept.replace(/[，；;]$/, stop)
  }
  return kept
}
