import type { BinaryLike, ScryptOptions } from 'node:crypto'
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { password, passwordRule } from '@domain/validators'
import { Refusal } from '../../api'

const derive = promisify<BinaryLike, BinaryLike, number, ScryptOptions, Buffer>(scrypt)
const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }

/** What is stored of a password: a salt and a slow hash. */
export async function hashed(password: string) {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${(await derive(password, salt, 32, cost)).toString('hex')}`
}

/** What is stored of a password that the user has just chosen. One that is easily guessed is refused. */
export function newPassword(text: unknown) {
  if (!password(String(text)))
    throw new Refusal(passwordRule)
  return hashed(String(text))
}

/** Takes as long where no password is stored: the time doesn't tell who has an account. */
export async function matches(password: unknown, stored = '') {
  const [salt, key] = stored.split(':').map(part => Buffer.from(part, 'hex'))
  const given = await derive(String(password), salt, 32, cost)
  return !!key && timingSafeEqual(key, given)
}
