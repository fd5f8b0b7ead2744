import type { Step } from '.'
import { correct } from './correct'

/**
 * Sample projects required documents that applicants can't submit, as the form only takes a resume. They also promised
 * details that the certificate doesn't contain.
 */
export const change: Step = services => correct(services, 'veltoProject', {
  '其他专业请先读一篇指定的短文': '其他专业会算平均分就能跟上',
  '附一个自己写过的小项目': '附上的简历里写一个自己做过的小项目',
  '需提交一份做过的实验报告': '附上的简历里写清自己做过的实验',
  '没有实验报告能申请吗？': '没做过实验能申请吗？',
  '课程实验的报告也算，要是你自己写的。': '课程实验也算，要是你自己动手做的。',
  '报名需要无犯罪记录证明，并同意儿童保护守则': '出发前要把无犯罪记录证明交给领队，并同意儿童保护守则',
  '志愿服务证书，写明时长，中英文各一份': '志愿服务证书，写明起止日期',
  '志愿服务证书，写明时长和字数，封底署名': '志愿服务证书，写明起止日期，封底署名',
  '志愿服务证书，中英文各一份': '志愿服务证书，写明起止日期',
  '志愿服务证书，写明天数和内容，': '志愿服务证书，写明起止日期，',
})
