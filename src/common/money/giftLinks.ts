import { invitation as card } from '@domain/promotion/invitation'
import { useNavigation } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { FILE_URL, WEIXIN_SHARE_HOST } from '../config'
import { rememberReferral } from '../login'
import { findInviter } from '../people/inviter'
import { http } from '../service'
import { loadSession } from '../session'

declare module '@/platform/storage' {
  interface Keys {
    /** The public id of the user whose invitation link was opened last. */
    friendId: string
  }
}

/**
 * Returns a function that checks whether the user has claimed a gift already. If so, it replaces the offer with the
 * page `result`, which shows what the user got.
 */
export function useClaimedGift(result: string) {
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

/** Remembers who invited this user, so that the inviter is credited for a registration. Returns the inviter's name. */
export async function followInvitation(userId: string) {
  storage.set('friendId', userId)
  const inviter = await findInviter(userId)
  if (inviter)
    rememberReferral({ shareLinkId: String(inviter.id) })
  return inviter?.name ?? '好友'
}

/** The preview of a shared invitation. */
export const invitationPreview = { ...card, picture: FILE_URL + card.picture }

/** The preview with a link by which the given user gets the credit for registrations. */
export const invitationBy = (userId: string) =>
  ({ ...invitationPreview, url: `${WEIXIN_SHARE_HOST}/pages/school-friend/shareFriend?userId=${userId}` })
