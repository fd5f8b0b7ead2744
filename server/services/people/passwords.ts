import type { BinaryLike, ScryptOptions } from 'node:crypto'
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { password, passwordRule } from '@domain/validators'
import { hashing } from '../../limits'
import { Refusal } from '../../refusals'
import { WorkQueue } from '../workQueue'

const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }
const scrypted = promisify<BinaryLike, BinaryLike, number, ScryptOptions, Buffer>(scrypt)

/** Slow on purpose. In a line, so that it leaves room to read files for others. */
export const hashingLine = new WorkQueue(hashing)
const derive = (password: string, salt: Buffer, caller: string) =>
  hashingLine.run(caller, () => scrypted(password, salt, 32, cost))

/** What is stored of a password: a salt and a slow hash. */
export async function hashed(password: string, caller = '') {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${(await derive(password, salt, caller)).toString('hex')}`
}

/** By this a number is known again that isn't kept: too slow to try them all. */
export const fingerprint = async (text: string, caller: string) => (await derive(text, Buffer.from('fingerprint'), caller)).toString('hex')

/** What is stored of a password that the user has just chosen. One that is easily guessed is refused. */
export function newPassword(text: string, caller: string) {
  if (!password(text))
    throw new Refusal(passwordRule)
  return hashed(text, caller)
}

/** For `attempts.isPassword`. Takes as long where nothing is stored: the time doesn't tell who has an account. */
export async function matches(password: string, stored = '') {
  const [salt, key] = stored.split(':').map(part => Buffer.from(part, 'hex'))
  const given = await scrypted(password, salt, 32, cost)
  return !!key && timingSafeEqual(key, given)
}
