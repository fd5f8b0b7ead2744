import { expect, it } from 'vitest'
import { chooseOne, dialogs } from './dialogs'

it('of things with one name the sheet marks the chosen one, and answers the tapped one', async () => {
  const things = ['我的简历', '护士', '我的简历'].map(name => ({ name }))
  const picked = chooseOne(things, '', things[2])
  expect(dialogs.choice).toMatchObject({ entries: ['我的简历', '护士', '我的简历（2）'], current: '我的简历（2）' })
  dialogs.choice!.answer('我的简历')
  expect(await picked).toBe(things[0])
})
