import type { Contacts, UserHomepage } from '@domain/records'
import type { Area } from '../../api'
import { profileEducations, profileFault } from '@domain/people/communityProfile'
import { textOf } from '../../reading'
import { check, Refusal } from '../../refusals'
import { shownUser } from '../../services/people/users'

const texts = ['name', 'introduction', 'nowCityName', 'nowCompany', 'nowJob', 'schoolName'] as const
const contacts = ['tel', 'email', 'wechat'] as const
const switches = ['ifShowTel', 'ifShowEmail', 'ifShowWechat'] as const
const pictures = { headImg: '头像', backgroundUrlApp: '背景图' } as const

/** The fields of a partial change that were sent, each made by `make`. */
const sent = <K extends string, V>(body: Record<string, any>, fields: readonly K[], make: (value: unknown) => V) =>
  Object.fromEntries(fields.filter(field => body[field] !== undefined).map(field => [field, make(body[field])])) as Partial<Record<K, V>>

/** How the signed-in user appears in the community. */
export const profiles: Area = ({ get, post }, { profiles, files }) => {
  get('app/user/userhomepage/judgeIfPerfectHomePage', ({ user }) => ({ ifPerfectHomePage: profiles.isComplete(user) }))

  get('app/user/userhomepage/getUserHomepageInfo', ({ user }) => ({ userHomepage: { ...profiles.of(user), userHomepagePrivacy: profiles.contactsOf(user) } }))

  get('app/user/userhomepage/getUserInfoAndHomepage', ({ user }) => ({ user: shownUser(user), userHomepageVo: profiles.of(user) }))

  post('app/user/userhomepage/update', ({ user, body }) => {
    const before = profiles.of(user)
    const changes: Partial<UserHomepage> = sent(body, [...texts, ...Object.keys(pictures) as (keyof typeof pictures)[]], textOf)
    if (body.gender !== undefined)
      changes.gender = ([1, 2] as const).find(gender => gender === Number(body.gender)) ?? ''
    if (body.educationBackground !== undefined)
      changes.educationBackground = String(body.educationBackground) in profileEducations ? String(body.educationBackground) : ''
    const reachable: Partial<Contacts> = { ...sent(body.userHomepagePrivacy ?? {}, contacts, textOf), ...sent(body.userHomepagePrivacy ?? {}, switches, value => Number(value) === 1 ? 1 : 0) }

    for (const [field, name] of Object.entries(pictures) as [keyof typeof pictures, string][]) {
      if (changes[field] && changes[field] !== before[field] && !files.find(changes[field], user))
        throw new Refusal(`${name}不存在，请重新上传`)
    }
    check(profileFault({ ...changes, ...reachable }))
    // Whoever has a name in the community keeps one: it stands beside what they have written.
    if (changes.name === '' && before.name)
      throw new Refusal('请输入昵称')
    profiles.records.update(before.id, changes)
    profiles.changeContacts(user, reachable)
  })
}
