import { httpNoToken } from '../service'

/** The user behind an invitation link, with the name that others see. Returns `undefined` if there is no such user. */
export async function findInviter(shareUserId: string) {
  const { user: { id, userName, nickName } } = await httpNoToken.get('wx/login/getUserInfoById', { shareUserId })
  return id ? { id, name: userName || nickName || '好友' } : undefined
}
