import { randomInt } from 'node:crypto'

/** Without letters that look like digits. */
const letters = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789'
/** So many letters and digits that somebody reads in one place and types in another: a code, a first password. */
export const randomCode = (length: number) => Array.from({ length }, () => letters[randomInt(letters.length)]).join('')
