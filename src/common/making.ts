import type { Means, Payment } from '@domain/making'
import { isPaidBySchool, schoolLimit } from '@domain/making'
import { onUnmounted, ref } from 'vue'
import { ask } from '@/platform/dialogs'
import { ConnectionFault, report } from '@/platform/faults'
import { onHide, onShow, openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { isLoggedIn } from './login'
import { http } from './service'

declare module '@/platform/storage' {
  interface Keys {
    /** The user knows that making questions costs AI points. */
    showFirstAiPointUsePrompt: boolean
  }
}

/**
 * Chooses what pays for a piece of work: the school's right, the user's own, or AI points. Nothing where the user
 * declines; where nothing can pay, the store opens.
 */
export async function choosePayment({ user, ...means }: Means, { price, right, cost = '' }: {
  price: number
  /** The name of the right: "面试押题". */
  right: string
  /** Told before the first time that it takes AI points. */
  cost?: string
}): Promise<Payment | undefined> {
  if (isPaidBySchool(means))
    return { payType: 2, payLinkId: means.schoolEquityId }
  if (means.userEquityNum > 0 && means.userEquityId)
    return await ask(`当前${right}权益剩余${means.userEquityNum}次，是否继续？`) ? { payType: 1, payLinkId: means.userEquityId } : undefined
  if (user.aiRefuelNum < price)
    return void openPage('/pages/user/member/aiPoint', { from: 'generate' })
  if (cost && !storage.get('showFirstAiPointUsePrompt')) {
    if (!await ask(cost))
      return
    storage.set('showFirstAiPointUsePrompt', true)
  }
  return { payType: 0, payLinkId: 0 }
}

type Reading = 'app/user/getUserAndAiPointAndInterviewNumV2' | 'app/user/getUserAndAiPointAndMockInterviewNumV2'

/** What a piece of work costs this user, to be told before it begins, and why their school doesn't pay for it. */
export function useCost(reading: Reading, price: number) {
  const cost = ref(`${price} AI点数`)
  const limit = ref('')
  async function load() {
    const means = await http.get(reading)
    const { userEquityNum, userEquityId } = means
    limit.value = schoolLimit(means)
    cost.value = isPaidBySchool(means) ? '学校付费' : userEquityNum && userEquityId ? `用权益，剩${userEquityNum}次` : `${price} AI点数`
  }
  // Without an answer the usual price stands there.
  onShow(() => isLoggedIn() && void load().catch(() => {}))
  return { cost, limit }
}

/**
 * Asks again and again whether something is ready, as long as the page is visible. A lost connection is only a longer
 * wait; a refusal ends it, and is shown.
 */
export function useWaiting(isReady: () => Promise<boolean>, ms = 3000) {
  const waiting = ref(false)
  let next: ReturnType<typeof setTimeout> | undefined
  let asking = false
  let visible = true

  async function look() {
    if (asking || !waiting.value)
      return
    asking = true
    try {
      waiting.value = !await isReady()
    }
    catch (fault) {
      if (!(fault instanceof ConnectionFault)) {
        waiting.value = false
        report(fault)
      }
    }
    finally {
      asking = false
    }
    clearTimeout(next)
    if (waiting.value && visible)
      next = setTimeout(look, ms)
  }
  const start = () => {
    waiting.value = true
    return look()
  }
  onShow(() => {
    visible = true
    return look()
  })
  const stop = () => {
    visible = false
    clearTimeout(next)
  }
  onHide(stop)
  onUnmounted(stop)
  return { waiting, start }
}
