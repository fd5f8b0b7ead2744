import { loadSession } from '../session'

/** Who the user is, as far as the account says: forms that ask for it begin with it. */
export async function knownPerson() {
  const { user } = await loadSession()
  return { name: user?.userName ?? '', phone: user?.tel ?? '', school: user?.schoolName ?? '' }
}
