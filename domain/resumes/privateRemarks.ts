/** Words that can come before a remark, such as 我去年. */
const leadingWords = /^(?:我(?![们爸妈])|本人|自己|因为|由于|但是?|不过|而且|所以|其实|后来|之前|以前|现在|一直|已经|当时|中间|[去前今]年|\d{4}年|.{1,2}月份?|[又也还就刚，\s])+/
const anyOf = (words: string) => `(?:${words.replaceAll(' ', '|')})`
const illness = anyOf('高血[压脂糖] 糖尿病 [心肝肾胃]脏?病 [腰颈]椎病 [腰颈]?椎?间盘突出 关节炎 乙肝 哮喘 贫血 癫痫 癌症 白血病 中风 肿瘤 抑郁症? 焦虑症? [肢听视]?[力体]?残疾 [听视]障 聋哑? 色[盲弱] 口吃 身?孕')

/**
 * Remarks that don't belong in a resume: about the user's health or family, or about being dismissed. Each pattern must
 * match a whole remark, as a longer text with the same words usually describes work: 护理高血压病人, 代理离婚案件.
 */
const remarks = [
  `${anyOf('[是有得患怀] 查出来? 确诊')}[了过有]*${anyOf('点 轻[微度] 重度 先天性? [一二三四]级')}?${illness}${anyOf('了 人士? 患者 [一二三四]级')}?`,
  `${anyOf('身体 [腰腿脚手肩背眼胃] 膝盖 [颈腰]椎 [听视]力 血[压糖脂]')}${anyOf('一直 有点 比较')}*${anyOf('不太?好 不行 不方?便 高 差 疼 受过?伤')}了?`,
  `(?:手术后?)?(?:在家)?休[息养]了.{1,3}[天周月年]|住院了.{1,3}[天周月年]`,
  `得[了过].{1,3}癌|生了?场?大?病了?(?:[做动]了?手术)?|在家${anyOf('休养 养病')}`,
  `${anyOf('不能 没法')}${anyOf('熬夜 上?夜班 久站 久坐 弯腰 干?重活')}`,
  `${anyOf('离[了过]?婚 离异 丧偶 单身 单亲 [未已二再]婚 [未已](?:婚[未已])?育 没?结了?婚 生完?[二三]胎 流产过?')}了?(?:的?${anyOf('妈妈 爸爸 家庭')})?`,
  `${anyOf('被 (?:上家)?公司把我 单位把我 老板把我 学校把我')}${anyOf('公司 单位 老板 学校')}?${anyOf('辞退 开除 裁员? 劝退 处分')}[了过]?`,
].map(remark => new RegExp(`^(?:${remark})$`))

/** After one of these words, 有糖尿病 refers to that person. 我有糖尿病 still refers to the user. */
const otherPeople = /老人|病人|患者|客人|会员|学[员生]|[爷奶爸妈]|阿姨|大爷/
const punctuation = /([，。；！？;!?\n]+)/

/** Splits a text at its punctuation marks, and finds the private remarks. */
function remarksIn(text: string) {
  const parts = text.split(punctuation)
  let isAboutOthers = false
  return parts.flatMap((clause, index) => {
    if (index % 2)
      return []
    const core = clause.trim().replace(/[的吧啊呢嘛]$/, '').replace(leadingWords, '')
    const isPersonal = remarks.some(pattern => pattern.test(core))
    isAboutOthers &&= isPersonal && !clause.includes('我')
    const isPrivate = isPersonal && !isAboutOthers
    isAboutOthers ||= !isPrivate && otherPeople.test(clause)
    return [{ clause, mark: parts[index + 1] ?? '', isPrivate }]
  })
}

export const privateRemarks = (text: string) =>
  remarksIn(text).flatMap(({ clause, isPrivate }) => isPrivate ? [clause] : [])

/**
 * Removes private remarks. If a remark was the end of a sentence, the rest of the sentence keeps the punctuation mark.
 */
export function withoutPrivate(text: string) {
  let result = ''
  for (const { clause, mark, isPrivate } of remarksIn(text)) {
    if (!isPrivate)
      result += clause + mark
    else if (!/^[，；;]/.test(mark))
      result = result.replace(/[，；;]$/, mark)
  }
  return result
}
