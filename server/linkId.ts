import { randomBytes } from 'node:crypto'

/** What nobody guesses, and links end in. Many phones leave out a hyphen there, and open something that isn't. */
export const linkId = (bytes: number) => randomBytes(bytes).toString('base64url').replace(/[-_]$/, '0')
