import { expect, it } from 'vitest'
import { privateRemarks, withoutPrivate } from './privateRemarks'

/** Private remarks are in brackets. */
it.each([
  '[我是听障]，会手语，打字每分钟90个',
  '在超市理货，[离婚了]，[有高血压]，[不能熬夜]',
  '做了六年月嫂，[中间膝盖受过伤]，[休息了两个月]',
  '在厂里装配，[三月份被裁了]',
  '[上家公司把我裁了]，现在自学Python',
  '做客服三年，[腰不好]，[血压有点高]，[不能上夜班]',
  '[去年查出糖尿病]，[得过抑郁症]，今年读完了大专',
  '[本人患有高血压]，[有胃病]，[有颈椎间盘突出]，[查出有糖尿病]，会开叉车',
  '[结了婚]，[已育]，[单身妈妈]，[离异了]，[生二胎]，做过收银',
  '[已婚已育]，[单亲妈妈]，[生完二胎]，以前做会计',
  '[2023年得了乳腺癌]，[手术休养了三年]，[因为生病做了手术]，[后来又生病了]，[在家休养]，[腿不方便]，做过财务分析',
  '护理胃癌病人，配合乳腺癌手术，病人已康复，康复，理疗',
  '给客户做推拿，两个月就康复了，医生说可以上班；一只狗手术后住院了两周，每天换药；筛查2000人，查出胃癌',
  '照顾的老人85岁，有糖尿病，不能久站；[我有糖尿病]',
  '护理高血压病人，陪护住院的老人，主治颈椎病，腰椎间盘突出',
  '给听障儿童上课，服务残疾人，有残疾证',
  '代理离婚案件，管理单身公寓，谈过三次裁员',
  '照顾瘫痪的奶奶两年，做四天休息两天',
  '我爸有高血压，每天给他量',
])('%s', (marked) => {
  const text = marked.replace(/[[\]]/g, '')
  expect(privateRemarks(text)).toEqual([...marked.matchAll(/\[(.*?)\]/g)].map(([, remark]) => remark))
})

it('the rest of a sentence keeps its punctuation mark', () => {
  expect(withoutPrivate('在超市理货，有高血压。离婚了，会收银；不能熬夜')).toBe('在超市理货。会收银')
})

it('private remarks are told apart from descriptions of work with the same words', () => {
  const own = '我是听障，血压高，腰不好，不能上夜班；离婚了，单亲妈妈，上家公司把我裁了'
  const work = `护理高血压病人，给听障儿童上课，照顾瘫痪的奶奶两年，病人住院期间陪护，做了三百台手术；晚上关店，店里关门后盘点，
    处理公司破产案件；代理离婚案件；考过了中级会计，面试了100多人，处理客户投诉；六年没出过事故，从没被投诉过，没少过一分钱，
    没让病人摔过跤，没出过事，三年没换过人，从来没有丢过件，没用过外包；负责人事，
    带的孩子3岁到6岁，主治颈椎病，腰椎间盘突出，休息两天`
  const remarks = (text: string) => text.split(/[，；\s]+/)
  expect(remarks(own).filter(remark => !privateRemarks(remark).length)).toEqual([])
  expect(remarks(work).flatMap(privateRemarks)).toEqual([])
})
