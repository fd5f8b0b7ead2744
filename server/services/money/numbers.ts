import type { Stored } from '@domain/records'

/** By this people name an order or a payout: when it came, and its id. */
export const numberOf = ({ gmtCreate, id }: Stored) => gmtCreate.replace(/\D/g, '') + String(id).padStart(6, '0')
