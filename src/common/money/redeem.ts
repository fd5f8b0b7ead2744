import { ref } from 'vue'
import { message } from '@/platform/dialogs'
import { http } from '../service'
import { loadSession } from '../session'

/** A field for a code, which becomes a coupon, a membership or AI points. */
export function useRedeemCode(done: () => unknown) {
  const redeemCode = ref('')

  async function exchangeCoupon() {
    if (!redeemCode.value.trim())
      return message('请输入兑换码!')
    const { msg } = await http.post('app/memberRedeemCode/checkRedeemCodeAndExchange', { redeemCode: redeemCode.value.trim() })
    redeemCode.value = ''
    message(msg, 'success')
    void loadSession()
    done()
  }

  return { redeemCode, exchangeCoupon }
}
