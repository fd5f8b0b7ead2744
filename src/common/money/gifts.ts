import { invitation as card } from '@domain/promotion/invitation'
import { useNavigation } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { FILE_URL, WEIXIN_SHARE_HOST } from '../config'
import { rememberOrigin } from '../login'
import { http, httpNoToken } from '../service'
import { loadSession } from '../session'

declare module '@/platform/storage' {
  interface Keys {
    /** The public id of the user whose invitation was followed last. */
    friendId: string
  }
}

/**
 * Whoever follows the link of a gift that they have already sees at once what it has brought, on the page `result` in
 * place of the offer.
 */
export function useReceived(result: string) {
  const { replacePage } = useNavigation()
  return async (id: number | string) => {
    const tel = (await loadSession()).user?.tel
    if (!tel)
      return false
    const { ifReceiveActivity } = await http.load(
      'app/activity/activitymember/checkIfReceiveActivity/:id/:tel/:type',
      { id, tel, type: 2 },
    )
    if (ifReceiveActivity)
      await replacePage(result, { id, tel, ifReceive: 1 })
    return !!ifReceiveActivity
  }
}

/**
 * Somebody has come by this user's link, and counts for them also where they register elsewhere. Answers the user's
 * name, as those who follow the link may know it.
 */
export async function followInvitation(userId: string) {
  storage.set('friendId', userId)
  const { user } = await httpNoToken.get('wx/login/getUserInfoById', { shareUserId: userId })
  if (user.id)
    rememberOrigin({ shareLinkId: String(user.id) })
  return user.userName || user.nickName || '好友'
}

/** What friends get who are invited to register. */
export const invitation = { ...card, picture: FILE_URL + card.picture }

/** The same with the link that credits whoever invites them. */
export const invitationBy = (userId: string) =>
  ({ ...invitation, url: `${WEIXIN_SHARE_HOST}/pages/school-friend/shareFriend?userId=${userId}` })
