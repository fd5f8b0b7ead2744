import { ref } from 'vue'
import { message } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { http } from '../service'
import { loadSession } from '../session'

/** A field for redeem codes. `texts` are the messages for an empty and for an invalid code. */
export function useRedeemCode(done: () => unknown, texts = ['请输入兑换码!', '无效兑换码!']) {
  const redeemCode = ref('')

  async function exchangeCoupon() {
    if (!redeemCode.value.trim())
      return message(texts[0])
    const fields = { redeemCode: redeemCode.value.trim() }
    const { msg } = await http.post('app/memberRedeemCode/checkRedeemCodeAndExchange', fields).catch((fault) => {
      throw fault instanceof Refused && fault.code === 404 ? new Refused(texts[1]) : fault
    })
    redeemCode.value = ''
    message(msg, 'success')
    void loadSession()
    done()
  }

  return { redeemCode, exchangeCoupon }
}
