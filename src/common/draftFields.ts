import type { FieldVersions } from '@domain/fieldVersions'
import { isChangedElsewhere, withSentValues, withServerValues } from './editConflicts'

type Values = Record<string, any>

/** What the form of a draft shows, and what is known about its record on the server. */
export interface DraftFields {
  form: Values
  /** The record as last known, with suggestions in its empty fields. */
  record: Values
  /** By field, the server values that the user has seen or sent. Any other value was saved elsewhere. */
  versions: FieldVersions
  /** The user's input for fields that were changed elsewhere, until the user has chosen which value to keep. */
  conflicts: Values
  /** Fields with suggestions that aren't saved yet. */
  suggested: string[]
  /** Fields that the user has cleared on an earlier visit. They look unchanged until the record has loaded. */
  cleared: string[]
  /** Fields of the last save while it has no response: the server may have the old or the new values. */
  unconfirmed: string[]
}

export const deepCopy = <T>(value: T): T => JSON.parse(JSON.stringify(value))
/** Compares by value. A missing value equals ''. */
export const isEqual = (one: unknown, other: unknown) => JSON.stringify(one ?? '') === JSON.stringify(other ?? '')
const pick = (values: Values, isWanted: (field: string) => boolean): Values =>
  Object.fromEntries(Object.entries(values).filter(([field]) => isWanted(field)))

/** The fields that differ from the record, or may differ. */
const changesOf = ({ form, record, unconfirmed }: DraftFields, others: string[] = []) =>
  pick(form, field => !isEqual(form[field], record[field]) || [...unconfirmed, ...others].includes(field))
export const isChanged = (fields: DraftFields) => Object.keys(changesOf(fields)).length > 0
export const changesToSend = (fields: DraftFields) => deepCopy(changesOf(fields, fields.suggested))
export const changesToStore = (fields: DraftFields) =>
  deepCopy({ ...fields.conflicts, ...changesOf(fields, fields.cleared) })

// The events in the life of a draft. Each function returns the new state.

/**
 * Starts with the record as far as it is `known`, and the draft `stored` on the device, in which `typed` was edited.
 */
export function initialFields(known: Values, stored: Values, typed: string[], versions: FieldVersions): DraftFields {
  const form = { ...deepCopy(known), ...deepCopy(stored) }
  const record = { ...deepCopy(known), ...pick(stored, field => !typed.includes(field)) }
  const cleared = typed.filter(field => field in stored && isEqual(form[field], record[field]))
  return { form, record, versions, conflicts: {}, suggested: [], cleared, unconfirmed: [] }
}

/** Combines a record with the user's input, which takes precedence. */
function merge(typed: Values, loaded: Values, suggestions: Values = {}) {
  // Suggestions only fill fields without a value. 0 counts as a value.
  const suggested = Object.keys(suggestions).filter(field => suggestions[field] && (loaded[field] ?? '') === '')
  const record = { ...deepCopy(loaded), ...pick(suggestions, field => suggested.includes(field)) }
  return { form: { ...deepCopy(record), ...typed }, record, suggested, cleared: [], unconfirmed: [] }
}

/** The record has loaded. Input for fields that were changed elsewhere becomes a conflict. */
export function afterLoading(fields: DraftFields, known: Values, record: Values, suggestions?: Values): DraftFields {
  const typed = changesToStore(fields)
  const conflicts = pick(typed, field => isChangedElsewhere(fields.versions[field], record[field], typed[field]))
  const hasNoConflict = (field: string) => !(field in conflicts)
  const versions = withServerValues(fields.versions, pick({ ...known, ...record }, hasNoConflict))
  return { ...merge(pick(typed, hasNoConflict), record, suggestions), versions, conflicts }
}

/** The user has chosen between the input on this device and the values saved elsewhere. */
export function afterChoice({ conflicts, ...fields }: DraftFields, keepsInput: boolean): DraftFields {
  const versions = withServerValues(fields.versions, pick(fields.record, field => field in conflicts))
  return { ...fields, form: { ...fields.form, ...keepsInput && conflicts }, versions, conflicts: {} }
}

/** The form starts with new default values, which aren't those of a record. */
export const afterReset = (fields: DraftFields, defaults: Values) =>
  ({ ...fields, ...merge(changesToStore(fields), defaults), versions: {} })

/** A save has been sent. */
export function afterSending(fields: DraftFields): DraftFields {
  const unconfirmed = Object.keys(changesOf(fields)).filter(field => field in fields.versions)
  return { ...fields, versions: withSentValues(fields.versions, deepCopy(fields.form)), unconfirmed }
}

/** The server has accepted the `sent` values. `added` are further values from its response, such as an id. */
export function afterSaving(fields: DraftFields, sent: Values, added?: Values | void): DraftFields {
  const record = { ...fields.record, ...sent, ...added }
  const versions = withServerValues(fields.versions, record)
  const form = { ...fields.form, ...added }
  return { ...fields, form, record, versions, suggested: [], cleared: [], unconfirmed: [] }
}
