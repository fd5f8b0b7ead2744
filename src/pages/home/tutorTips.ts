import type { CallReply } from '@domain/calls'

/** Statistics about a tutor's work. */
type TutorRateInfo = NonNullable<CallReply<'app/tutor/tutorinfo/getTutorRateInfo'>['tutorRateInfo']>

interface TutorTip { title: string, text: string }

export const firstTip: TutorTip = { title: '创作高质量的回答和文章', text: '超过800字、图文搭配将获得更多曝光' }

/** Functions that return a tip, or false if the tip doesn't apply to the tutor. */
const tips: ((rate: TutorRateInfo) => TutorTip | false)[] = [
  ({ noEvaluationServiceNum }) => noEvaluationServiceNum > 0 && { title: '提升用户评分', text: `当前有${noEvaluationServiceNum}个已完成订单未收到用户评价` },
  () => ({ title: '分享个人服务主页', text: '你带来的学员，服务标价全部归你' }),
  ({ viewNum, likeCollectNum }) => ({ title: '分享个人作品，提升内容影响力', text: `上月累计阅读${viewNum}·${likeCollectNum}赞藏` }),
  () => firstTip,
  ({ answerNum }) => ({ title: '回答用户提问', text: `上月累计回答${answerNum}个问题` }),
  ({ createArticleNum }) => ({ title: '撰写文章', text: `上月累计撰写${createArticleNum}篇文章` }),
  ({ ifKol }) => !ifKol && { title: '开通推广大使', text: '利用自身传播渠道赚取课程分销佣金' },
  ({ ifKol, accumulatedIncome }) => !ifKol && { title: '分销平台课程', text: `当前分销已获得奖励金额：${accumulatedIncome}元` },
  ({ ifKol, inviteUserNum }) => !ifKol && { title: '邀请用户注册', text: `当前累计邀请注册的新用户：${inviteUserNum}个` },
  ({ ifChatService }) => !ifChatService && { title: '上架图文咨询服务', text: '用户可付费与你进行图文聊天咨询' },
  ({ onlineCourseNum }) => ({ title: '上架在线课程', text: `当前已上架课程：${onlineCourseNum}门` }),
  ({ overCourseNum }) => overCourseNum < 2 && { title: '培训课程学习', text: `已学习${overCourseNum}/2节` },
  ({ ifPerfectHomepage }) => !ifPerfectHomepage && { title: '完善个人主页信息', text: '完善信息更易获得用户的喜爱和关注' },
]

/** Returns a random tip, or the current one if the new one doesn't apply. `random` is a number from 0 to 1. */
export function drawTip(current: TutorTip, rate: TutorRateInfo | null, random = Math.random()) {
  return (rate && tips[Math.floor(random * tips.length)](rate)) || current
}
