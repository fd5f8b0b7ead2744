import type { AdRule, CompanyEntity, JobInfo, Member } from '@domain/records'
import { promiseTimeout, until } from '@vueuse/core'
import { shallowRef } from 'vue'
import { API_GETJOBINFOBYID } from '@/common/config'
import { http, httpNoToken } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { reportError } from '@/platform/faults'
import { openPage, usePage } from '@/platform/pages'
import { top } from '@/platform/stack'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The way to the interview questions was shown on this device. */
    showIndexAiInterviewGuide: boolean
    /** The next look at the job intention offers no gift. */
    skipSetPostPreference: boolean
  }
}

/** 1 a question, 2 an article, 3 an interview experience. */
export type PostKind = 1 | 2 | 3

export type Popup
  = | { kind: 'ad', rule: AdRule, job?: JobInfo, company?: CompanyEntity }
    | { kind: 'communityTip' | 'publishGuide', post: PostKind }
    | { kind: 'follow', users: Member[] }
    | { kind: 'promoter' | 'interviewGuide' | 'gift' }

/** Whether the job intention is complete. */
const knowsAim = () => !!session.userJobInfo?.preferenceJob && !!session.userJobInfo.identityType

/** What comes over the home tab by itself: one at a time, and only while the tab is in sight. */
export function useHomePopups() {
  const page = usePage()
  const popup = shallowRef<Popup>()
  let closed = () => {}
  const waiting: (() => unknown)[] = []
  let isBusy = false

  const isInSight = () => page === top.value && !page.covers.size

  /** The tab is back with nothing over it, and nothing is about to open. */
  async function inSight() {
    await until(isInSight).toBe(true)
    await promiseTimeout(300)
    if (!isInSight())
      await inSight()
  }

  async function work() {
    if (isBusy)
      return
    isBusy = true
    while (waiting.length) {
      await inSight()
      await Promise.resolve(waiting.shift()!()).catch(reportError)
    }
    isBusy = false
  }

  const open = (next: Popup) => () => new Promise<void>((done) => {
    closed = done
    popup.value = next
  })

  function show(next: Popup) {
    waiting.push(open(next))
    void work()
  }

  /** Goes before all that waits: it belongs to what the user has just done. */
  function showFirst(next: Popup) {
    waiting.unshift(open(next))
    void work()
  }

  function close() {
    popup.value = undefined
    closed()
  }

  /**
   * An advertisement, if there is one, else the first invitation that applies. Answers the rule of the advertisement.
   */
  async function getAdInfo() {
    const { adRuleVOApp: rule } = await http.get('app/activity/adrule/getMyAdRuleListV2', { location: 301 })
    await (rule ? showAd(rule) : invite())
    return rule?.id ?? 0
  }

  async function showAd(rule: AdRule) {
    if (rule.from === 1) {
      const { jobInfo } = await httpNoToken.get(API_GETJOBINFOBYID, { id: rule.positionId })
      return show({ kind: 'ad', rule, job: jobInfo })
    }
    if (rule.from === 2) {
      const { companyEntity } = await httpNoToken.get('app/recruitment/recruitmentcompany/getCompanyDetailAd/:id', { id: rule.companyId })
      return show({ kind: 'ad', rule, company: companyEntity })
    }
    show({ kind: 'ad', rule })
  }

  async function invite() {
    const tip = await http.get('app/article/articleinfo/getCommunityPopup')
    if (tip.ifShowCommunityPopup)
      return show({ kind: 'communityTip', post: tip.communityTipType as PostKind })

    if ((await http.get('app/kol/kolapply/infoByUserIdAndShowDialog')).showDialog)
      return show({ kind: 'promoter' })

    const [{ ifPerfectHomePage }] = await Promise.all([http.get('app/user/userhomepage/judgeIfPerfectHomePage'), session.user ?? loadSession()])
    if (!ifPerfectHomePage || !knowsAim())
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
  /** Promoters whose application was approved choose how they are paid, and are reminded until they have. */
  async function getKolApplyInfo() {
    const { entity } = await http.get('app/kol/kolapply/infoByUserId')
    if (!entity || [1, 2].includes(Number(entity.chareModel)) || isReminding)
      return
    const [title, text, yes] = Number(entity.chareModel) === 3
      ? ['提醒', '推广大使分佣模式更新，请重新选择分佣模式。', '立即前往']
      : ['审核通过', '恭喜您已成为Velto简历推广大使', '立即赚钱']
    isReminding = true
    waiting.push(async () => {
      const goes = await ask(text, { title, yes, no: '' })
      isReminding = false
      if (goes)
        void openPage('/pages/kol/chooseModel')
    })
    void work()
  }

  /** Newcomers who haven't said what they look for learn of the gift that waits for them. */
  async function offerGift() {
    session.user ?? await loadSession()
    if (!session.user || knowsAim() || session.userJobInfo?.ifReceiveGift)
      return
    if (storage.get('skipSetPostPreference'))
      storage.set('skipSetPostPreference', false)
    else
      show({ kind: 'gift' })
  }

  return { popup, showFirst, close, getAdInfo, getKolApplyInfo, offerGift }
}
