/*
 * Lists invited friends, makes the QR codes and posters that lead new visitors to the site, and
 * returns hiring counts. The lists belong to the signed-in user, while the other calls are open to
 * guests. Pictures are created first, then stored as temporary files, and the reply holds just
 * their URL.
 */
import type { Friend, User } from '@domain/records'
import type { Area, GuestCall } from '../../api'
import { maskedPhone } from '@domain/people/maskedPhone'
import { Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'
import { pictureWorkers } from '../../services/pictureWorkers'
import { tutorPoster } from '../../services/posters'

/** A friend for the list of invitations. The masked phone number is only shown if there is no name. */
const friend = ({ id, headImg, nickName, userName, tel }: User): Friend => ({
  id,
  headImg,
  userName: userName || nickName,
  tel: userName || nickName ? '' : maskedPhone(tel),
})

export const invitationPages: Area = (
  { get, post, guest, waiting },
  { users, files, printer, invitations, positions, tutors },
) => {
  // Inside `map`, `user` is the friend and hides the signed-in user of the outer function.
  get('wx/login/getUserListById', ({ user }) => ({
    user: shownUser(user),
    userList: invitations.friends(user).map(user => ({ ...friend(user), ifUsed: invitations.hasUsedApp(user) })),
  }))
  post('user/invitejobmember/getInviteUserListById', ({ user }) => ({
    inviteJobMemberList: invitations.recentFriends(user).map(friend),
  }))

  /** Creates a QR code for an invitation, and returns the path of the picture. */
  async function invitationCode(page: string, { site, caller, query }: GuestCall<'weapp/user/v2/getInviteRegisterWeappEwm'>) {
    const { shareUserId } = query
    // Without an inviter, the code leads to the normal registration.
    if (shareUserId && !users.by({ userDesId: shareUserId }))
      throw new Refusal('邀请人不存在', 404)
    // With the id 7 the address ends in `?userId=7`. An empty id adds nothing after the page.
    const code = await pictureWorkers.run(caller, 'qrCodePicture', `${site}/pages/${page}${shareUserId && `?userId=${shareUserId}`}`)
    return files.storeTemporary(code, 'invitation.png').url
  }
  waiting.guest.get('weapp/user/v2/getInviteRegisterWeappEwm', async call =>
    ({ shareImg: await invitationCode('user/inviteRegister', call) }))
  waiting.guest.get('wx/login/getAmbassadorShareFriendsRegEwm', async call =>
    ({ imgName: await invitationCode('school-friend/shareFriendAmbassador', call) }))

  guest.get('recruitment/campusrecruitment/queryCampusStatisticalData', () => ({ campusRecruitment: positions.hiringCounts() }))

  waiting.guest.get(
    'tutor/tutorinfo/v2/getTutorHomepagePosterV2',
    async ({ site, caller, query: { tutorId, shareId = '0', posterType = 1 } }) => {
      const tutor = tutors.get(tutorId)
      if (!tutor)
        throw new Refusal('导师不存在', 404)
      // `URLSearchParams` escapes `shareId`, which comes from the caller and so can't add
      // parameters of its own.
      const address = `${site}/pages/mentor-tutor/tutorDetailsShare?${new URLSearchParams({ tutorId: String(tutor.id), shareId })}`
      // The address is cut to 300 characters. As `shareId` comes last, an overlong one loses its
      // own end before `tutorId` is touched.
      const poster = await printer.drawing(tutorPoster(tutor, posterType, address.slice(0, 300)), caller)
      return { posterUrl: files.storeTemporary(poster, 'poster.png').url }
    },
  )
}
