/*
 * Keeps an ordered list of shortcut ids for each user and answers with the shortcuts that belong
 * to them. Users without a stored list get the defaults, and whether a list is stored is what
 * `ifSetCustomFE` tells.
 */
import type { Stored, User } from '@domain/records'
import type { Area } from '../../api'
import { defaultShortcuts, fixedShortcuts, shortcutsWithIds } from '@domain/homeShortcuts'

/** The shortcuts that a user has arranged, by their ids. */
interface OwnShortcuts extends Stored { userId: number, ids: number[] }

const defaults = defaultShortcuts.map(({ id }) => id)

declare module '../../store' {
  interface Kinds {
    entrances: OwnShortcuts
  }
}

export const shortcuts: Area = ({ get, post, guest }, { store }) => {
  const arrangements = store.records('entrances')

  // Undefined means that the user never arranged anything. An empty list would count as an
  // arrangement.
  const idsOf = (user: User) => arrangements.first({ userId: user.id })?.ids

  const keep = (user: User, ids: number[]) => void arrangements.put({ userId: user.id }, { ids })

  guest.get('app/functionentranceinfo/homeDefaultFEList', () => ({ userAddFEList: shortcutsWithIds(defaults), ifSetCustomFE: false }))

  get('app/functionentranceinfo/homeDefaultFEListLogin', ({ user }) => {
    const ids = idsOf(user)
    return { userAddFEList: shortcutsWithIds(ids ?? defaults), ifSetCustomFE: !!ids }
  })

  get('app/functionentranceinfo/setDefaultFEFirst', ({ user }) => {
    // An existing arrangement is left alone, so calling this again changes nothing.
    if (!idsOf(user))
      keep(user, defaults)
  })

  get('app/functionentranceinfo/getFEListFromCustom', ({ user }) => {
    const ids = idsOf(user) ?? defaults
    return {
      userAddFEList: shortcutsWithIds(ids),
      userNotAddFEList: shortcutsWithIds(defaults.filter(id => !ids.includes(id))).map(shortcut => ({
        ...shortcut,
        isShow: 0,
      })),
    }
  })

  post('app/functionentranceinfo/updateMoveEFSort', ({ user, body: { functionEntranceInfoList } }) => {
    // The order comes from `sortNumber`, not from the position in the request.
    const sent = functionEntranceInfoList.sort((a, b) => a.sortNumber - b.sortNumber)
    // Drops repeated ids and those that aren't among the defaults.
    const ids = [...new Set(sent.map(({ id }) => id))].filter(id => defaults.includes(id))
    // Fixed shortcuts can't be removed: if 1 and 2 are fixed and 5, 2 is sent, then 1, 5, 2 is
    // stored.
    keep(user, [...fixedShortcuts.filter(id => !ids.includes(id)), ...ids])
  })
}
