import type { Payment } from '@domain/making'
import { isPaidBySchool, schoolLimit } from '@domain/making'
import { mockPrice } from '@domain/questions/mockInterview'
import { predictionPrice } from '@domain/questions/prediction'
import { ref } from 'vue'
import { ask } from '@/platform/dialogs'
import { onShow, useNavigation } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { isLoggedIn } from '../login'
import { http } from '../service'

declare module '@/platform/storage' {
  interface Keys {
    /** The user knows that making questions costs AI points. */
    showFirstAiPointUsePrompt: boolean
  }
}

/** What is paid for with a right or with AI points. `warning` is told before the first time that it takes points. */
const works = {
  prediction: {
    name: '面试押题',
    price: predictionPrice,
    means: 'app/user/getUserAndAiPointAndInterviewNumV2',
    warning: `“生成面试题”将消耗 ${predictionPrice} 个AI点数，是否继续？`,
  },
  mockInterview: {
    name: '模拟面试',
    price: mockPrice,
    means: 'app/user/getUserAndAiPointAndMockInterviewNumV2',
    warning: '',
  },
} as const
type Work = keyof typeof works

/** What a piece of work costs this user, to be told before it begins, and why their school doesn't pay for it. */
export function useCost(work: Work) {
  const { price, means: path } = works[work]
  const cost = ref(`${price} AI点数`)
  const limit = ref('')
  async function load() {
    const means = await http.get(path)
    const { userEquityNum, userEquityId } = means
    limit.value = schoolLimit(means)
    cost.value = isPaidBySchool(means) ? '学校付费' : userEquityNum && userEquityId ? `用权益，剩${userEquityNum}次` : `${price} AI点数`
  }
  // Without an answer the usual price stands there.
  onShow(() => isLoggedIn() && void load().catch(() => {}))
  return { cost, limit }
}

/**
 * Chooses what pays for a piece of work: the school's right, the user's own, or AI points. Nothing where the user
 * declines, or has left the page meanwhile; where nothing can pay, the page's own `offer` comes, or the store opens.
 */
export async function choosePayment(work: Work, offer?: () => unknown): Promise<Payment | undefined> {
  const { isHere, openPage } = useNavigation()
  const { name, price, means: path, warning } = works[work]
  const { user, ...means } = await http.get(path)
  if (!isHere())
    return
  if (isPaidBySchool(means))
    return { payType: 2, payLinkId: means.schoolEquityId }
  if (means.userEquityNum > 0 && means.userEquityId)
    return await ask(`当前${name}权益剩余${means.userEquityNum}次，是否继续？`) ? { payType: 1, payLinkId: means.userEquityId } : undefined
  if (user.aiRefuelNum < price) {
    void (offer ? offer() : openPage('/pages/user/member/aiPoint', { from: 'generate' }))
    return
  }
  if (warning && !storage.get('showFirstAiPointUsePrompt')) {
    if (!await ask(warning))
      return
    storage.set('showFirstAiPointUsePrompt', true)
  }
  return { payType: 0, payLinkId: 0 }
}
