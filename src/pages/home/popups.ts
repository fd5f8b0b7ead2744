import type { PostKind } from '@domain/community/states'
import type { AdRule, CompanyEntity, JobInfo, Member } from '@domain/records'
import { adLocations, adSubjects } from '@domain/advertisements'
import { http, httpNoToken } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { usePopupQueue } from './popupQueue'

declare module '@/platform/storage' {
  interface Keys {
    /** The invitation to the interview questions was already shown on this device. */
    showIndexAiInterviewGuide: boolean
    /** Whether the user has just declined the gift for entering job preferences, so that the next offer is skipped. */
    skipSetPostPreference: boolean
  }
}

export type Popup
  = | { kind: 'ad', rule: AdRule, job?: JobInfo, company?: CompanyEntity }
    | { kind: 'communityTip' | 'publishGuide', post: PostKind }
    | { kind: 'follow', users: Member[] }
    | { kind: 'promoter' | 'interviewGuide' | 'gift' }

/** Whether the user has entered their job preferences. */
const hasJobIntention = () => !!session.userJobInfo?.preferenceJob && !!session.userJobInfo.identityType

/** The popups that open on the home tab by themselves: one after the other, and only while the tab is visible. */
export function useHomePopups() {
  const { popup, enqueue, show, showFirst, close } = usePopupQueue<Popup>()

  /** Shows an advertisement, or else an invitation. Returns the id of the advertisement, or 0. */
  async function showAdOrInvitation() {
    const { adRuleVOApp: rule } = await http.get('app/activity/adrule/getMyAdRuleListV2', { location: adLocations.homePopup })
    await (rule ? showAd(rule) : invite())
    return rule?.id ?? 0
  }

  async function showAd(rule: AdRule) {
    if (rule.from === adSubjects.position) {
      const { jobInfo } = await httpNoToken.get('app/job/getJobInfoByIdNew', { id: rule.positionId })
      return show({ kind: 'ad', rule, job: jobInfo })
    }
    if (rule.from === adSubjects.company) {
      const { companyEntity } = await httpNoToken.get('app/recruitment/recruitmentcompany/getCompanyDetailAd/:id', { id: rule.companyId })
      return show({ kind: 'ad', rule, company: companyEntity })
    }
    show({ kind: 'ad', rule })
  }

  /** Shows the first invitation that applies to the user. */
  async function invite() {
    const tip = await http.get('app/article/articleinfo/getCommunityPopup')
    if (tip.ifShowCommunityPopup)
      return show({ kind: 'communityTip', post: tip.communityTipType as PostKind })

    if ((await http.get('app/kol/kolapply/infoByUserIdAndShowDialog')).showDialog)
      return show({ kind: 'promoter' })

    const [{ ifPerfectHomePage }] = await Promise.all([http.get('app/user/userhomepage/judgeIfPerfectHomePage'), session.user ?? loadSession()])
    if (!ifPerfectHomePage || !hasJobIntention())
      return
    const follow = await http.get('app/article/articleinfo/getFollowUserListIndex')
    if (follow.ifShowFollowDialog)
      return show({ kind: 'follow', users: follow.userHomepageVoList })

    if (!storage.get('showIndexAiInterviewGuide')) {
      storage.set('showIndexAiInterviewGuide', true)
      show({ kind: 'interviewGuide' })
    }
  }

  let isReminding = false
  /** Reminds approved promoters to choose their commission model, until they have done so. */
  async function remindPromoter() {
    const { entity } = await http.get('app/kol/kolapply/infoByUserId')
    // 1 and 2 are the current commission models (`modelIds`). 3 is a former one, which must be replaced.
    if (!entity || [1, 2].includes(Number(entity.chareModel)) || isReminding)
      return
    const [title, text, yes] = Number(entity.chareModel) === 3
      ? ['提醒', '推广大使分佣模式更新，请重新选择分佣模式。', '立即前往']
      : ['审核通过', '恭喜您已成为Velto简历推广大使', '立即赚钱']
    isReminding = true
    enqueue(async () => {
      const isAccepted = await ask(text, { title, yes, no: '' })
      isReminding = false
      if (isAccepted)
        void openPage('/pages/kol/chooseModel')
    })
  }

  /** Offers new users a gift for entering their job preferences. */
  async function offerGift() {
    session.user ?? await loadSession()
    if (!session.user || hasJobIntention() || session.userJobInfo?.ifReceiveGift)
      return
    if (storage.get('skipSetPostPreference'))
      storage.set('skipSetPostPreference', false)
    else
      show({ kind: 'gift' })
  }

  return { popup, showFirst, close, showAdOrInvitation, remindPromoter, offerGift }
}
