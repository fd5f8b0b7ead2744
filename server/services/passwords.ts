import type { BinaryLike, ScryptOptions } from 'node:crypto'
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

const derive = promisify<BinaryLike, BinaryLike, number, ScryptOptions, Buffer>(scrypt)
const cost = { N: 2 ** 15, r: 8, p: 1, maxmem: 64 * 1024 * 1024 }

/** What is stored of a password: a salt and a slow hash. */
export async function hashed(password: string) {
  const salt = randomBytes(16)
  return `${salt.toString('hex')}:${(await derive(password, salt, 32, cost)).toString('hex')}`
}

/** Takes as long where no password is stored: the time doesn't tell who has an account. */
export async function matches(password: unknown, stored = '') {
  const [salt, key] = stored.split(':').map(part => Buffer.from(part, 'hex'))
  const given = await derive(String(password), salt, 32, cost)
  return !!key && timingSafeEqual(key, given)
}
