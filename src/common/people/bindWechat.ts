import { http } from '@/common/service'
import { loadSession } from '@/common/session'
import { useWechat } from '@/common/wechat'
import { ask, message } from '@/platform/dialogs'

/** Offers to connect the account to WeChat, and calls `then` after that. */
export function useWechatBinding(then: () => unknown = () => {}) {
  const requestCode = useWechat(async (code) => {
    await http.post('app/user/bindAppUnionidUserByApply', { code })
    await loadSession()
    message('微信绑定成功', 'success')
    await then()
  })
  return async () => {
    if (await ask('系统监测到您的账号尚未绑定微信，请先进行绑定', { yes: '立即绑定', no: '暂不申请' }))
      await requestCode()
  }
}
