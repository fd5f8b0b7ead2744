import type { Provides } from '.'
import process from 'node:process'

declare module '.' {
  interface Services { address: Address }
}

export const provides: Provides = { address: (_, { address }) => new Address(address) }

/** Where others reach this server: the address that its operator has named, or else whichever they use. */
export class Address {
  readonly isSecure: boolean
  /** Whether it is known that others come, too. */
  isPublic: boolean

  constructor(readonly named = '') {
    this.isSecure = named.startsWith('https:')
    this.isPublic = !!named
  }

  /** For links that whoever asks for `url` hands on. */
  of = (url: string) => this.named || new URL(url).origin

  /** For links in messages. */
  link = (page: string) => `${this.named || `http://localhost:${process.env.PORT ?? 8080}`}${page}`
}
