/*
 * Checks one sample text for nesting, for continued text and for a section without entries.
 */
import { expect, it } from 'vitest'
import { parseOutline } from './outline'

it('texts are parsed into nested entries by their marks', () => {
  // "Not an entry." precedes every mark, so it never reaches an entry; "- a list" has an unknown
  // mark and continues A's text.
  const [first, second] = parseOutline('Not an entry.\n# A | b\nabout A\n- a list\n## part\n* one | 1\n+ more\n* two\n## next\n# C\n* three', '# ## *', '+')
  const shape = { fields: first.fields, text: first.text, parts: first.below('##').map(part => part.below('*').map(({ fields }) => fields)) }
  expect(shape).toEqual({ fields: ['A', 'b'], text: 'about A\n- a list', parts: [[['one', '1'], ['two']], []] })
  expect(first.below('##')[0].below('*')[0].below('+')[0].fields).toEqual(['more'])
  expect(second.below('*')[0].fields).toEqual(['three'])
})
