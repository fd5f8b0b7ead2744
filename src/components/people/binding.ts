import { ask, message } from '@/platform/dialogs'
import { Refused } from '@/platform/errors'
import { useNavigation } from '@/platform/pages'

/**
 * Binds a phone number or mail address to the account. If it belongs to another account, the user can contact support.
 */
export function useBinding() {
  const { replacePage } = useNavigation()
  return async (name: string, send: () => Promise<unknown>) => {
    try {
      await send()
    }
    catch (fault) {
      if (!(fault instanceof Refused) || fault.code !== 409)
        throw fault
      if (await ask(`该${name}已绑定其他账号，如仍需绑定请联系在线客服`, { title: '温馨提示', yes: '联系客服' }))
        await replacePage('/pages/index/kfWebview')
      return false
    }
    message(`${name}绑定成功`, 'success')
    return true
  }
}
