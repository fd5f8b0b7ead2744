import { loadSession } from '../session'

/** Name, phone number and school from the account, for prefilling forms. */
export async function personFromAccount() {
  const { user } = await loadSession()
  return { name: user?.userName ?? '', phone: user?.tel ?? '', school: user?.schoolName ?? '' }
}
