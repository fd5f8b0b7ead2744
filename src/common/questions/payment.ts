import type { Payment } from '@domain/aiPayment'
import { isPaidBySchool, payTypes, schoolRefusal } from '@domain/aiPayment'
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
    /** Whether the user has confirmed that generating questions costs AI points. */
    showFirstAiPointUsePrompt: boolean
  }
}

/** Services that cost AI points or a prepaid use. `warning` is shown before the first use that costs points. */
const services = {
  prediction: {
    name: '面试押题',
    price: predictionPrice,
    optionsPath: 'app/user/getUserAndAiPointAndInterviewNumV2',
    warning: `“生成面试题”将消耗 ${predictionPrice} 个AI点数，是否继续？`,
  },
  mockInterview: {
    name: '模拟面试',
    price: mockPrice,
    optionsPath: 'app/user/getUserAndAiPointAndMockInterviewNumV2',
    warning: '',
  },
} as const
type Service = keyof typeof services

/** The price of a service for this user, and the reason why their school doesn't pay for it. */
export function useCost(service: Service) {
  const { price, optionsPath } = services[service]
  const cost = ref(`${price} AI点数`)
  const limit = ref('')
  async function load() {
    const options = await http.get(optionsPath)
    const { userEquityNum, userEquityId } = options
    limit.value = schoolRefusal(options)
    cost.value = isPaidBySchool(options) ? '学校付费' : userEquityNum && userEquityId ? `用权益，剩${userEquityNum}次` : `${price} AI点数`
  }
  // If the price can't be loaded, the standard price is shown.
  onShow(() => isLoggedIn() && void load().catch(() => {}))
  return { cost, limit }
}

/**
 * Chooses how a service is paid: with a prepaid use of the school or of the user, or with AI points. Returns
 * `undefined` if the user declines or has left the page. Without enough points it calls `offer`, or opens the store.
 */
export async function choosePayment(service: Service, offer?: () => unknown): Promise<Payment | undefined> {
  const { isHere, openPage } = useNavigation()
  const { name, price, optionsPath, warning } = services[service]
  const { user, ...options } = await http.get(optionsPath)
  if (!isHere())
    return
  if (isPaidBySchool(options))
    return { payType: payTypes.school, payLinkId: options.schoolEquityId }
  if (options.userEquityNum > 0 && options.userEquityId)
    return await ask(`当前${name}权益剩余${options.userEquityNum}次，是否继续？`) ? { payType: payTypes.prepaid, payLinkId: options.userEquityId } : undefined
  if (user.aiRefuelNum < price) {
    void (offer ? offer() : openPage('/pages/user/member/aiPoint', { from: 'generate' }))
    return
  }
  if (warning && !storage.get('showFirstAiPointUsePrompt')) {
    if (!await ask(warning))
      return
    storage.set('showFirstAiPointUsePrompt', true)
  }
  return { payType: payTypes.points, payLinkId: 0 }
}
