import type { Stored } from '@domain/records'

/** The number by which people refer to an order or payout: the time of creation, and the id. */
export const referenceNumber = ({ gmtCreate, id }: Stored) => gmtCreate.replace(/\D/g, '') + String(id).padStart(6, '0')
