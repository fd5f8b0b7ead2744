import type { BinaryLike, ScryptOptions } from 'node:crypto'
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { isValidPassword, passwordRule } from '@domain/validators'
import { hashingLimits } from '../../limits'
import { Refusal } from '../../refusals'
import { WorkQueue } from '../workQueue'

const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }
const scrypted = promisify<BinaryLike, BinaryLike, number, ScryptOptions, Buffer>(scrypt)

/** Hashing passwords is slow on purpose. The queue leaves capacity for other work, such as reading files. */
export const hashingQueue = new WorkQueue(hashingLimits)
const derive = (password: string, salt: Buffer, caller: string) =>
  hashingQueue.run(caller, () => scrypted(password, salt, 32, cost))

/** The stored form of a password: a salt and a hash. */
export async function hashed(password: string, caller = '') {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${(await derive(password, salt, caller)).toString('hex')}`
}

/** A hash that recognizes a phone number without storing it. It is slow, so that trying all numbers takes too long. */
export const fingerprint = async (text: string, caller: string) => (await derive(text, Buffer.from('fingerprint'), caller)).toString('hex')

/** Hashes a new password. Throws if it is too weak. */
export function newPassword(text: string, caller: string) {
  if (!isValidPassword(text))
    throw new Refusal(passwordRule)
  return hashed(text, caller)
}

/**
 * Whether a password matches the stored hash. Takes as long without one, so as not to reveal who has an account. Call
 * `attempts.isRightPassword`, which limits the attempts.
 */
export async function matches(password: string, stored = '') {
  const [salt, key] = stored.split(':').map(part => Buffer.from(part, 'hex'))
  const hash = await scrypted(password, salt, 32, cost)
  return !!key && timingSafeEqual(key, hash)
}
