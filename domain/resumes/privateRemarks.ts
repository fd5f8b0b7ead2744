/** Who and when, which may stand before a remark. */
const opening = /^(?:我(?![们爸妈])|本人|自己|因为|由于|但是?|不过|而且|所以|其实|后来|之前|以前|现在|一直|已经|当时|中间|[去前今]年|\d{4}年|.{1,2}月份?|[又也还就刚，\s])+/
const illness = '高血[压脂糖]|糖尿病|[心肝肾胃]脏?病|间盘突出|[腰颈]椎病|关节炎|乙肝|哮喘|贫血|癫痫|癌症|肿瘤|抑郁症?|焦虑症?|[肢听视]?[力体]?残疾|[听视]障|聋哑?|色[盲弱]|口吃|身?孕'

/**
 * What surely belongs in no resume: somebody's health, their family, and that they were sent away. Each pattern reads a
 * whole remark: the same words within a longer one are mostly somebody's work, as in 护理高血压病人 and 代理离婚案件.
 */
const remarks = [
  new RegExp(`^(?:[是有得患怀]|查出来?|确诊)[了过有]*(?:[点些]|轻[微度]|重度|先天性?|腰椎|颈椎)?(?:${illness})(?:[了人士]|患者|[一二三四]级)*$`),
  /^(?:身体|[腰腿脚手肩背眼胃]|膝盖|颈椎|腰椎|听力|视力|血[压糖脂])(?:一直|有点|比较)*(?:不太?好|不行|[高差疼]|受过?伤)了?$/,
  /^(?:休[息养]|住院)了.{1,3}[天周月年]$/,
  /^(?:不能|没法)(?:熬夜|上?夜班|久站|久坐|弯腰|干?重活)$/,
  /^(?:离了?婚|离过婚|离异|丧偶|单亲|单身|[未已二再]婚|[已未]育|没?结了?婚|生完?[二三]胎|流产|坐月子)了?(?:的?(?:妈妈|爸爸|家庭))?$/,
  /^(?:被|(?:上家)?(?:公司|单位|老板|学校)把我)(?:公司|单位|老板|学校)?(?:辞退|开除|裁员?|劝退|处分)[了过]*$/,
]

/** 有糖尿病 behind them is said of them, 我有糖尿病 isn't. */
const others = /老人|病人|患者|客人|会员|学[员生]|[爷奶爸妈]|阿姨|大爷/
const stops = /([，。；！？;!?\n]+)/

/** A text from stop to stop. */
function remarksIn(text: string) {
  const parts = text.split(stops)
  return parts.flatMap((said, place) => {
    const own = said.trim().replace(/[的吧啊呢嘛]$/, '').replace(opening, '')
    const isTheirs = !said.includes('我') && others.test(parts[place - 2] ?? '')
    const isPrivate = !isTheirs && remarks.some(search => search.test(own))
    return place % 2 ? [] : [{ said, stop: parts[place + 1] ?? '', isPrivate }]
  })
}

export const privateRemarks = (text: string) =>
  remarksIn(text).flatMap(({ said, isPrivate }) => isPrivate ? [said] : [])

/** A text without them. Whatever now ends a sentence also ends with its stop. */
export function withoutPrivate(text: string) {
  let kept = ''
  for (const { said, stop, isPrivate } of remarksIn(text)) {
    if (!isPrivate)
      kept += said + stop
    else if (!/^[，；;]/.test(stop))
      kept = kept.replace(/[，；;]$/, stop)
  }
  return kept
}
