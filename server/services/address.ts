import type { Provides } from '.'
import process from 'node:process'

declare module '.' {
  interface Services { address: Address }
}

export const provides: Provides = { address: (_, { address }) => new Address(address) }

/** The public address of this server: the configured one, or else the address that a request was sent to. */
export class Address {
  readonly isSecure: boolean
  /** Whether the server is known to be used from other machines. */
  isPublic: boolean

  constructor(readonly configured = '') {
    this.isSecure = configured.startsWith('https:')
    this.isPublic = !!configured
  }

  /** The address for links in the reply to a request for `url`. */
  baseUrlFor = (url: string) => this.configured || new URL(url).origin

  /** The full address of a page, for messages. */
  link = (page: string) => `${this.configured || `http://localhost:${process.env.PORT ?? 8080}`}${page}`
}
