import type { PostKind } from '@domain/community/states'
import type { AdRule, CompanyEntity, JobInfo, Member } from '@domain/records'
import { promiseTimeout, until } from '@vueuse/core'
import { shallowRef } from 'vue'
import { http, httpNoToken } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { reportError } from '@/platform/errors'
import { openPage, usePage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The invitation to the interview questions was already shown on this device. */
    showIndexAiInterviewGuide: boolean
    /** The user has declined the gift, so it isn't offered the next time. */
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
  const page = usePage()
  const popup = shallowRef<Popup>()
  let onClosed = () => {}
  const queue: (() => unknown)[] = []
  let isRunning = false

  const isVisible = () => page === visiblePage.value && !page.popups.size

  /** Waits until the tab has been visible for a moment, without other popups. */
  async function untilVisible() {
    await until(isVisible).toBe(true)
    await promiseTimeout(300)
    if (!isVisible())
      await untilVisible()
  }

  async function runQueue() {
    if (isRunning)
      return
    isRunning = true
    while (queue.length) {
      await untilVisible()
      await Promise.resolve(queue.shift()!()).catch(reportError)
    }
    isRunning = false
  }

  const open = (next: Popup) => () => new Promise<void>((closed) => {
    onClosed = closed
    popup.value = next
  })

  function show(next: Popup) {
    queue.push(open(next))
    void runQueue()
  }

  /** Shows a popup before all others in the queue, because it refers to what the user has just done. */
  function showFirst(next: Popup) {
    queue.unshift(open(next))
    void runQueue()
  }

  function close() {
    popup.value = undefined
    onClosed()
  }

  /** Shows an advertisement, or else an invitation. Returns the id of the advertisement's rule, or 0. */
  async function showAdOrInvitation() {
    const { adRuleVOApp: rule } = await http.get('app/activity/adrule/getMyAdRuleListV2', { location: 301 })
    await (rule ? showAd(rule) : invite())
    return rule?.id ?? 0
  }

  async function showAd(rule: AdRule) {
    if (rule.from === 1) {
      const { jobInfo } = await httpNoToken.get('app/job/getJobInfoByIdNew', { id: rule.positionId })
      return show({ kind: 'ad', rule, job: jobInfo })
    }
    if (rule.from === 2) {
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
    queue.push(async () => {
      const isAccepted = await ask(text, { title, yes, no: '' })
      isReminding = false
      if (isAccepted)
        void openPage('/pages/kol/chooseModel')
    })
    void runQueue()
  }

  /** Offers new users a gift for telling which job they look for. */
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
