import { malformed } from './refusals'

/** What was sent as a text that isn't endless and holds no halves of characters. */
export function textOf(value: unknown, longest = 2000) {
  if (typeof value === 'object' && value !== null)
    malformed()
  return String(value ?? '').trim().slice(0, longest).replace(/\p{Surrogate}/gu, '')
}

/** Fields that hold a number or a switch. All others are texts, whatever was sent: a company may be called 58. */
const coded = /^(?:if[A-Z]|(?:gender|sex|type|step|educationBackground|rankingType|jobState|identityType|jobType|followIndustry)$)/

/** What was sent as a record can keep it. */
export const plain = (field: string, value: unknown) => coded.test(field) && (Number.isFinite(value) || typeof value === 'boolean') ? value : textOf(value)

/** The fields of a partial update that may be changed, as far as they were sent. */
export function only<K extends string>(body: Record<string, any>, ...fields: K[]): Partial<Record<K, any>> {
  return Object.fromEntries(fields.filter(field => body[field] !== undefined).map(field => [field, plain(field, body[field])])) as any
}

/** The entries of a list that was sent. What is no entry is left out. */
export const listed = (sent: unknown): Record<string, any>[] => [sent].flat().filter(entry => typeof entry === 'object' && entry !== null) as any
export const idsIn = (sent: unknown) => listed(sent).map(({ id }) => Number(id))
