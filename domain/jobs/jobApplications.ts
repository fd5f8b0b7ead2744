import { currentTime, oneDay, parseLongDate } from '../dates'
import { tutorNote } from '../resumes/fileName'
import { letters } from './coverLetters'

/** Why employers decline applications. Records store the index of the reason. */
export const declineReasons = ['其他原因', '城市不匹配', '时间不合适', '技能不合适', '学历不匹配', '经验不符合', '专业不符合', '岗位已招满', '年龄不符合']

export const feedbackText = (type?: number) => declineReasons[type ?? 0] ?? declineReasons[0]

/** Why users cancel interviews. Records store the index of the reason. */
export const cancelReasons = ['其他原因', '时间有冲突', '已接受其他工作', '地点太远', '职位不太合适', '想先了解更多']

/** The maximum number of attachments of a mail or an application: far more than any employer would read. */
export const maxAttachments = 20
export const tooManyAttachments = `最多附上${maxAttachments}个附件，请先移除一些`

/** Many mail servers accept 20 MB, and encoding makes attachments a third larger. */
const maxMegabytes = 13
export const maxAttachmentBytes = maxMegabytes * 1024 ** 2
export const tooLargeAttachments = `附件一共不能超过${maxMegabytes}MB，请先移除一些`

/** How the subject of an application begins, in Chinese and English. */
const subjectFor = [
  (jobName: string) => jobName ? `应聘${jobName}` : '求职',
  (jobName: string) => jobName ? `Application for ${jobName}` : 'Job application',
]

/** The name of a position without additions: 产品经理 for 产品经理（应届）. */
export const shortJobName = (jobName: string) => jobName.split(/[（(]/)[0] || jobName

/** Endings that turn a job into another one: 会计 and 会计助理 differ, but 平面设计 and 平面设计师 are the same. */
const otherJobEnding = /^(?:助理|实习|主管|经理|总监|组长|长)/

/**
 * The subject of an application: the position, the name of the letter if that tells employers anything, and the
 * applicant. `wanted` is the preferred job, which an online resume has in its name and employers shouldn't see.
 */
export function applicationTitle(letterName: string, jobName: string, names: string[], lang = 0, wanted?: string) {
  const job = shortJobName(jobName)
  // The names of the app's own letters are too general, and employers needn't know that a tutor has revised a letter.
  const isInternalName = letters.some(({ title }) => title === letterName) || letterName.includes(tutorNote)
  const usefulName = isInternalName ? '' : letterName.split('_').filter(part => part !== wanted).join('_')
  // For the position 产品运营（实习）, both 应聘产品运营 and 应聘产品运营实习 name the right job.
  const namesThisJob = usefulName.split(job).slice(1).some(rest => jobName.includes(otherJobEnding.exec(rest)?.[0] ?? ''))
  // The subject leaves out the name of a letter that was written for another job.
  const title = !namesThisJob && /应聘|申请|application for/i.test(usefulName) ? '' : usefulName
  const knownNames = names.filter(Boolean)
  // The applicant's name may also occur as part of a word: 安全 in 应聘安全员, or Mark in Marketing.
  const isSigned = knownNames.some(name =>
    title.replace(job, '').split(name).slice(1).some(rest => !/^[A-Za-z][a-z]/.test(name.slice(-1) + rest)))
  return [!namesThisJob && subjectFor[lang](jobName), title, !isSigned && knownNames[0]].filter(Boolean).join('-')
}

/** How many days have passed in Beijing since 1 January 1970. */
const dayOf = (time: number) => Math.floor((time + 8 * 3_600_000) / oneDay)

const weekdays = ['星期四', '星期五', '星期六', '星期日', '星期一', '星期二', '星期三']
export const weekday = (date: string) => weekdays[dayOf(parseLongDate(date)) % 7]

/** Describes a date relative to today. Without `future`, tomorrow counts as today, as a phone's clock may be slow. */
function relativeDate(today: string, past: (days: number) => string, future?: (days: number) => string) {
  return (date: string, now?: Date) => {
    const days = dayOf((now ?? currentTime()).getTime()) - dayOf(parseLongDate(date))
    if (Number.isNaN(days) || (!future && days < -1))
      return '未知'
    return days > 0 ? past(days) : days < 0 && future ? future(-days) : today
  }
}

/** How long ago something happened to an application, or how soon an interview is. */
export const dayLabels = {
  sent: relativeDate('于今天投递', days => `投递于${days}天前`),
  viewed: relativeDate('今天查看', days => `查看于${days}天前`),
  interview: relativeDate('今天面试', days => `${days}天前面试`, days => `${days}天后面试`),
  cancelled: relativeDate('今天取消', days => `${days}天前取消`),
  feedback: (date: string, now = currentTime()) => `${Math.max(Math.floor((now.getTime() - parseLongDate(date)) / oneDay), 0)}天前反馈`,
}

/** The size of a file, such as "1.50KB". */
export function sizeText(size?: number) {
  if (!size)
    return '0kb'
  const unit = Math.min(Math.floor(Math.log(size) / Math.log(1024)), 2)
  return (size / 1024 ** unit).toFixed(2) + ['byte', 'KB', 'MB'][unit]
}

/** Splits "简历.2026.pdf" into "简历.2026" and "pdf". */
export function nameParts(file: string) {
  const dot = file.lastIndexOf('.')
  return dot > 0 ? { name: file.slice(0, dot), suffix: file.slice(dot + 1).toLowerCase() } : { name: file, suffix: '' }
}
