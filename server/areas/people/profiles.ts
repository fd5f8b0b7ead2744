/*
 * Reads and changes the signed-in user's community profile, whose contacts are handled separately
 * from its other fields. An update checks the pictures, the contents and the name before it writes
 * anything, so a refusal by these checks leaves profile and contacts as they were.
 */
import type { Area } from '../../api'
import { profileFault } from '@domain/people/communityProfile'
import { Refusal, refuseIf } from '../../refusals'
import { shownUser } from '../../services/people/users'

/**
 * The keys are the fields that an update checks for a stored file, and the values name them in the
 * refusal.
 */
const pictures = { headImg: '头像', backgroundUrlApp: '背景图' } as const

/** The signed-in user's profile in the community. */
export const profiles: Area = ({ get, post }, { profiles, files }) => {
  get('app/user/userhomepage/judgeIfPerfectHomePage', ({ user }) => ({ ifPerfectHomePage: profiles.isComplete(user) }))

  get('app/user/userhomepage/getUserHomepageInfo', ({ user }) => ({ userHomepage: { ...profiles.of(user), userHomepagePrivacy: profiles.contactsOf(user) } }))

  get('app/user/userhomepage/getUserInfoAndHomepage', ({ user }) => ({ user: shownUser(user), userHomepageVo: profiles.of(user) }))

  post('app/user/userhomepage/update', ({ user, body: { userHomepagePrivacy: contacts = {}, ...changes } }) => {
    const before = profiles.of(user)
    // Empty and unchanged pictures pass. A new one must be a file that `files.find` returns for
    // this user.
    for (const [field, name] of Object.entries(pictures) as [keyof typeof pictures, string][]) {
      if (changes[field] && changes[field] !== before[field] && !files.find(changes[field], user))
        throw new Refusal(`${name}不存在，请重新上传`)
    }
    refuseIf(profileFault({ ...changes, ...contacts }))
    // A name can be changed but not removed, as it appears next to the member's posts.
    if (changes.name === '' && before.name)
      throw new Refusal('请输入昵称')
    profiles.records.update(before.id, changes)
    profiles.changeContacts(user, contacts)
  })
}
