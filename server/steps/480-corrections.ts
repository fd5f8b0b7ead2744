/*
 * Hands `correct` one map per kind of record, with the wording to be replaced as key and the new
 * wording as value.
 */
import type { Step } from '.'
import { correct } from './correct'

/** Corrects wrong and outdated facts in sample texts. */
export const change: Step = (services) => {
  correct(services, 'position', {
    术前术后各清点一次: '开刀前、关闭体腔前、关闭体腔后、缝完皮肤各清点一次',
    加班按小时调休: '周末加班可以调休',
    结账周加班调休: '结账周加班有加班费',
    月初结账加班可以调休: '月初结账有加班费，周末加班也可以调休',
  })
  correct(services, 'campusRecruitment', { 两年后考技师证: '两年后考中级工证' })
  correct(services, 'jobTrainingCamp', { 第二周起不退: '第二周起，按没上的课退' })
  correct(services, 'giftPack', { '把暗号发给在线客服，晚上十点以前都有人。': '把暗号发给在线客服，工作人员看到后会回复你。' })
  // The new tax example holds with its numbers: 3% of 1112.5 is 33.375, hence 33.
  correct(services, 'articleInfo', {
    '秋季学期一开始就陆续开放，早投早排队': '八月起就陆续开放，早投早排队',
    '剩下1112块5，交3%。在外租房的，去个税申报里填上': '剩下1112块5，交3%。毕业当年头一回领工资的，一月起每月5000都能减，这33块多半不用交，扣了就请财务改。第二年起，在外租房的去个税申报里填上',
  })
}
