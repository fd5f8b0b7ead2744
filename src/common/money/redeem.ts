import { ref } from 'vue'
import { message } from '@/platform/dialogs'
import { Refused } from '@/platform/faults'
import { http } from '../service'
import { loadSession } from '../session'

/** A field for a code, which becomes a coupon, a membership or AI points. `texts` are for none, and for a wrong one. */
export function useRedeemCode(done: () => unknown, texts = ['请输入兑换码!', '无效兑换码!']) {
  const redeemCode = ref('')

  async function exchangeCoupon() {
    if (!redeemCode.value.trim())
      return message(texts[0])
    const sent = { redeemCode: redeemCode.value.trim() }
    const { msg } = await http.post('app/memberRedeemCode/checkRedeemCodeAndExchange', sent).catch((fault) => {
      throw fault instanceof Refused && fault.code === 404 ? new Refused(texts[1]) : fault
    })
    redeemCode.value = ''
    message(msg, 'success')
    void loadSession()
    done()
  }

  return { redeemCode, exchangeCoupon }
}
