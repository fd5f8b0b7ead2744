import { oneDay, parseLongDate, present } from '../dates'
import { byTutor } from '../resumes/fileName'
import { letters } from './letters'

/** Why employers decline. Each stands at the place of its code; 0 is any other reason. */
export const feedbackTypes = ['其他原因', '城市不匹配', '时间不合适', '技能不合适', '学历不匹配', '经验不符合', '专业不符合', '岗位已招满', '年龄不符合']

export const feedbackText = (type?: number) => feedbackTypes[type ?? 0] ?? feedbackTypes[0]

/** Why users call an interview off, at the places of their codes. */
export const cancelReasons = ['其他原因', '时间有冲突', '已接受其他工作', '地点太远', '职位不太合适', '想先了解更多']

/** Far more than an employer reads. */
export const mostEnclosures = 20
export const tooManyEnclosures = `最多附上${mostEnclosures}个附件，请先移除一些`

/** Mails grow by more than a third on their way, and many servers take 20 MB. */
const mostMegabytes = 13
export const largestEnclosures = mostMegabytes * 1024 ** 2
export const tooLargeEnclosures = `附件一共不能超过${mostMegabytes}MB，请先移除一些`

/** What somebody applies for, in Chinese and in English. */
const begunFor = [
  (jobName: string) => jobName ? `应聘${jobName}` : '求职',
  (jobName: string) => jobName ? `Application for ${jobName}` : 'Job application',
]

/** 产品经理（应届） is called 产品经理 in most letters. */
export const shortJobName = (jobName: string) => jobName.split(/[（(]/)[0] || jobName

/** Behind the name of a job it makes another one of it: 会计助理, 厨师长. 平面设计师 is who does 平面设计. */
const otherJob = /^(?:助理|实习|主管|经理|总监|组长|长)/

/**
 * The subject of an application names its position and its sender, whatever the letter is called. 意向岗位 puts what is
 * `wanted` into its name: no employer reads that.
 */
export function applicationTitle(called: string, jobName: string, names: string[], lang = 0, wanted?: string) {
  const job = shortJobName(jobName)
  // The name of a ready letter says nothing to an employer, and who has helped with one is its sender's own business.
  const isForSender = letters.some(({ title }) => title === called) || called.includes(byTutor)
  const own = isForSender ? '' : called.split('_').filter(part => part !== wanted).join('_')
  // 应聘产品运营实习 is for 产品运营（实习）, too.
  const isForIt = own.split(job).slice(1).some(rest => jobName.includes(otherJob.exec(rest)?.[0] ?? ''))
  // A letter for another position says the wrong thing.
  const said = !isForIt && /应聘|申请|application for/i.test(own) ? '' : own
  const known = names.filter(Boolean)
  // 应聘安全员 doesn't name somebody called 安全, nor Marketing Mark.
  const isSigned = known.some(name =>
    said.replace(job, '').split(name).slice(1).some(rest => !/^[A-Za-z][a-z]/.test(name.slice(-1) + rest)))
  return [!isForIt && begunFor[lang](jobName), said, !isSigned && known[0]].filter(Boolean).join('-')
}

/** The day of the calendar in Beijing, counted from 1970. */
const dayOf = (time: number) => Math.floor((time + 8 * 3_600_000) / oneDay)

const weekdays = ['星期四', '星期五', '星期六', '星期日', '星期一', '星期二', '星期三']
export const weekday = (date: string) => weekdays[dayOf(parseLongDate(date)) % 7]

/** A phone's clock may be behind the server's: what has just happened isn't "tomorrow". */
function labelled(today: string, past: (days: number) => string, future?: (days: number) => string) {
  return (date: string, now?: Date) => {
    const days = dayOf((now ?? present()).getTime()) - dayOf(parseLongDate(date))
    // Also where there is no date.
    if (Number.isNaN(days) || (!future && days < -1))
      return '未知'
    return days > 0 ? past(days) : days < 0 && future ? future(-days) : today
  }
}

/** How long ago something happened to an application, or how soon it will. */
export const dayLabels = {
  sent: labelled('于今天投递', days => `投递于${days}天前`),
  viewed: labelled('今天查看', days => `查看于${days}天前`),
  interview: labelled('今天面试', days => `${days}天前面试`, days => `${days}天后面试`),
  cancelled: labelled('今天取消', days => `${days}天前取消`),
  feedback: (date: string, now = present()) => `${Math.max(Math.floor((now.getTime() - parseLongDate(date)) / oneDay), 0)}天前反馈`,
}

/** The size of a file as "1.50KB". */
export function sizeText(size?: number) {
  if (!size)
    return '0kb'
  const unit = Math.min(Math.floor(Math.log(size) / Math.log(1024)), 2)
  return (size / 1024 ** unit).toFixed(2) + ['byte', 'KB', 'MB'][unit]
}

/** "简历.2026.pdf" as its name and "pdf". */
export function nameParts(file: string) {
  const dot = file.lastIndexOf('.')
  return dot > 0 ? { name: file.slice(0, dot), suffix: file.slice(dot + 1).toLowerCase() } : { name: file, suffix: '' }
}
