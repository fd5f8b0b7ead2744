import { expect, it } from 'vitest'
import { accepted, begun, loaded, toKeep, toSend } from './draftFields'

it('a guess is sent with the first save, and goes over nothing later', () => {
  const blank = { name: '' }
  const fields = loaded(begun(blank, {}, [], {}), blank, blank, { name: '小红' })
  expect(toSend(fields)).toEqual({ name: '小红' })
  expect(toSend(accepted(fields, toSend(fields)))).toEqual({})
})

it('what was typed on an earlier visit and is cleared now isn\'t back the next time', () => {
  const fields = begun({ text: '' }, { text: 'old' }, ['text'], {})
  expect(toKeep(fields)).toEqual({ text: 'old' })
  expect(toKeep({ ...fields, form: { text: '' } })).toEqual({})
})
