import type { Flag, Lang, ResumeRecord, User } from '../records'
import { formatDate, parseLongDate } from '../dates'
import { isMemberTemplate, memberBackgrounds } from '../resumes/paper/templates'

/** How many resumes the user has in each language. */
export interface ResumeCounts { langChn: number, langEng: number }

type Member = Pick<User, 'ifMember' | 'ifLifeMember' | 'importNum'>

const oneEach = '普通用户可免费创建1份中文和1份英文简历,请升级会员'

/**
 * What a membership opens. Each answers the reason of a refusal, or nothing: pages show it, and the server
 * decides by it.
 */
export const refusals = {
  create: ({ ifMember }: Member, counts: ResumeCounts, lang: Lang) =>
    !ifMember && (lang ? counts.langEng : counts.langChn) >= 1 ? oneEach : undefined,
  copy: ({ ifMember }: Member) => ifMember ? undefined : oneEach,
  /** For the resumes that weren't chosen to be kept after the end of a membership. */
  edit: ({ ifUsable }: { ifUsable: Flag }) => ifUsable ? undefined : '会员已到期，此简历已锁定，升级会员可继续编辑',
  jobEmail: ({ ifMember }: Member, inThisLanguage: number) => !ifMember && inThisLanguage >= 1 ? '普通用户可创建1份中文和1份英文邮件,请升级会员' : undefined,
  copyJobEmail: ({ ifMember }: Member) => ifMember ? undefined : '求职邮件数量已达上限,升级会员可创建更多求职邮件',
  translate: ({ ifMember }: Member) => ifMember ? undefined : '升级优享会员可一键翻译简历',
  import: ({ ifMember, importNum }: Member) => ifMember || importNum > 0 ? undefined : '简历导入次数已用尽，开通会员可无限导入!',
  memberTemplate: ({ ifMember }: Member) => ifMember ? undefined : '此模板为会员专属模板,升级会员可使用',
  /** Anyone may try on what is for members; taking it along is refused. */
  look: ({ ifMember }: Pick<User, 'ifMember'>, { styleId, cvBgId }: Pick<ResumeRecord, 'styleId' | 'cvBgId'>) => {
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

/** When a membership ends that is given now. It begins where a running one ends. */
export function prolonged(end: string, now: Date, add: (from: Date) => Date) {
  const from = new Date(Math.max(now.getTime(), end ? parseLongDate(end) : 0))
  return `${formatDate(add(from))} 23:59:59`
}

type Lockable = Pick<ResumeRecord, 'lang' | 'keptAfter' | 'gmtCreate'>

/**
 * Of the resumes that a membership leaves behind, one of each language stays usable. Its owner chooses which: until
 * then none of several is. What they make later closes none of them, as for whoever never was a member.
 */
export function resumeLock({ ifMember, gmtEnd }: Pick<User, 'ifMember' | 'gmtEnd'>, resumes: Lockable[]) {
  const applies = !ifMember && !!gmtEnd
  const isLater = ({ gmtCreate }: Lockable) => gmtCreate > gmtEnd
  const isChosen = ({ keptAfter }: Lockable) => keptAfter === gmtEnd
  const of = (lang: Lang) => resumes.filter(resume => resume.lang === lang)
  const isAlone = (lang: Lang) => !applies || of(lang).filter(resume => !isLater(resume)).length <= 1
  const settled = (lang: Lang) => isAlone(lang) || of(lang).some(isChosen)
  const kept = (resume: Lockable) => isAlone(resume.lang) || isChosen(resume) || isLater(resume)
  return {
    /** 0 both languages are settled, 1 none, 2 Chinese only, 3 English only. */
    ifSetDefaultCv: (settled(0) ? settled(1) ? 0 : 2 : settled(1) ? 3 : 1) as 0 | 1 | 2 | 3,
    ifUsable: (resume: Lockable): Flag => kept(resume) ? 1 : 0,
  }
}

/** Whether anything is left to choose in a language, as `ifSetDefaultCv` tells it. */
export const isSettled = ({ lang }: { lang: Lang }, state: 0 | 1 | 2 | 3) => state === 0 || state === (lang ? 3 : 2)
