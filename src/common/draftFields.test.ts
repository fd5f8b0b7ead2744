/*
 * Runs draft states through the pure functions of `draftFields`, without components or storage.
 */
import { expect, it } from 'vitest'
import { afterLoading, afterSaving, changesToSend, changesToStore, initialFields } from './draftFields'

it('a suggestion is sent with the first save only', () => {
  const blank = { name: '' }
  const fields = afterLoading(initialFields(blank, {}, [], {}), blank, blank, { name: '小红' })
  // Form and record both hold '小红' by now; only `suggested` marks the field as unsent.
  expect(changesToSend(fields)).toEqual({ name: '小红' })
  expect(changesToSend(afterSaving(fields, changesToSend(fields)))).toEqual({})
})

it('input from an earlier visit that is cleared now isn\'t restored the next time', () => {
  const fields = initialFields({ text: '' }, { text: 'old' }, ['text'], {})
  expect(changesToStore(fields)).toEqual({ text: 'old' })
  // `cleared` is empty here, as 'old' differed from the record at the start.
  expect(changesToStore({ ...fields, form: { text: '' } })).toEqual({})
})
