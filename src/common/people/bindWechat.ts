import { API_USER_BINDAPPUNIONID } from '@/common/config'
import { askWechat } from '@/common/login'
import { http } from '@/common/service'
import { loadSession } from '@/common/session'
import { ask, toast } from '@/platform/dialogs'

/** Ties the account to the user's WeChat, if they want to. Answers whether it is. */
export async function bindWechat() {
  if (!await ask('系统监测到您的账号尚未绑定微信，请先进行绑定', { yes: '立即绑定', no: '暂不申请' }))
    return false
  const code = await askWechat()
  if (!code)
    return false
  await http.post(API_USER_BINDAPPUNIONID, { code })
  await loadSession()
  toast('微信绑定成功')
  return true
}
