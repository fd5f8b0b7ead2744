import type { Flag, Lang, ResumeRecord, User } from '../records'
import { formatDate, parseLongDate } from '../dates'
import { isMemberTemplate, memberBackgrounds } from '../resumes/paper/templates'

/** How many resumes the user has in each language. */
export interface ResumeCounts { langChn: number, langEng: number }

type Member = Pick<User, 'ifMember' | 'ifLifeMember' | 'importNum'>

const oneResumePerLanguage = '普通用户可免费创建1份中文和1份英文简历,请升级会员'

/**
 * Actions that may need a membership. Each function returns the reason why the user can't do the action, or undefined.
 * Pages show this reason, and the server enforces the rule.
 */
export const refusals = {
  create: ({ ifMember }: Member, counts: ResumeCounts, lang: Lang) =>
    !ifMember && (lang ? counts.langEng : counts.langChn) >= 1 ? oneResumePerLanguage : undefined,
  copy: ({ ifMember }: Member) => ifMember ? undefined : oneResumePerLanguage,
  /** Once a membership has ended, only the resumes that the user chose to keep can be edited. */
  edit: ({ ifUsable }: { ifUsable: Flag }) => ifUsable ? undefined : '会员已到期，此简历已锁定，升级会员可继续编辑',
  coverLetter: ({ ifMember }: Member, countInLanguage: number) => !ifMember && countInLanguage >= 1 ? '普通用户可创建1份中文和1份英文邮件,请升级会员' : undefined,
  copyCoverLetter: ({ ifMember }: Member) => ifMember ? undefined : '求职邮件数量已达上限,升级会员可创建更多求职邮件',
  translate: ({ ifMember }: Member) => ifMember ? undefined : '升级优享会员可一键翻译简历',
  import: ({ ifMember, importNum }: Member) => ifMember || importNum > 0 ? undefined : '简历导入次数已用尽，开通会员可无限导入!',
  memberTemplate: ({ ifMember }: Member) => ifMember ? undefined : '此模板为会员专属模板,升级会员可使用',
  /** Anyone can preview the templates and backgrounds for members, but only members can download them. */
  downloadDesign: ({ ifMember }: Pick<User, 'ifMember'>, { styleId, cvBgId }: Pick<ResumeRecord, 'styleId' | 'cvBgId'>) => {
    if (ifMember)
      return undefined
    if (isMemberTemplate(styleId))
      return '升级优享会员可使用此模板'
    return memberBackgrounds.includes(cvBgId) ? '升级优享会员可使用此背景' : undefined
  },
  download: ({ ifMember }: Member, downloadedToday: number) =>
    !ifMember && downloadedToday >= 5 ? '非会员用户每日仅限下载5份简历!' : undefined,
  word: ({ ifLifeMember }: Member) => ifLifeMember ? undefined : '终身会员可将简历下载为Word文档',
}

/**
 * The end date of a membership that is granted now. If the user still has a membership, the new one begins when the old
 * one ends.
 */
export function extendedEnd(end: string, now: Date, add: (from: Date) => Date) {
  const from = new Date(Math.max(now.getTime(), end ? parseLongDate(end) : 0))
  return `${formatDate(add(from))} 23:59:59`
}

type Lockable = Pick<ResumeRecord, 'lang' | 'keptAfter' | 'gmtCreate'>

/**
 * After a membership has ended, users can edit only one of their old resumes per language. Until they choose one, all
 * are locked, unless there is only one. Resumes created after the end are never locked, and don't count.
 */
export function resumeLock({ ifMember, gmtEnd }: Pick<User, 'ifMember' | 'gmtEnd'>, resumes: Lockable[]) {
  const isLocking = !ifMember && !!gmtEnd
  const isLater = ({ gmtCreate }: Lockable) => gmtCreate > gmtEnd
  const isChosen = ({ keptAfter }: Lockable) => keptAfter === gmtEnd
  const inLanguage = (lang: Lang) => resumes.filter(resume => resume.lang === lang)
  const needsNoChoice = (lang: Lang) => !isLocking || inLanguage(lang).filter(resume => !isLater(resume)).length <= 1
  const isDone = (lang: Lang) => needsNoChoice(lang) || inLanguage(lang).some(isChosen)
  const isUsable = (resume: Lockable) => needsNoChoice(resume.lang) || isChosen(resume) || isLater(resume)
  return {
    /**
     * For which language the user must still choose a resume to keep editable. 0: none, 1: both, 2: English, 3:
     * Chinese.
     */
    ifSetDefaultCv: (isDone(0) ? isDone(1) ? 0 : 2 : isDone(1) ? 3 : 1) as 0 | 1 | 2 | 3,
    ifUsable: (resume: Lockable): Flag => isUsable(resume) ? 1 : 0,
  }
}

/** False while the user has to choose which resume in this language stays editable. `state` is `ifSetDefaultCv`. */
export const isSettled = ({ lang }: { lang: Lang }, state: 0 | 1 | 2 | 3) => state === 0 || state === (lang ? 3 : 2)
