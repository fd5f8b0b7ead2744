import { randomInt } from 'node:crypto'

/** Letters and digits without those that look alike, such as O and 0. */
const characters = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
/** A random code that people read and type, such as an initial password. */
export const randomCode = (length: number) => Array.from({ length }, () => characters[randomInt(characters.length)]).join('')
