import { expect, it, vi } from 'vitest'
import { copyText } from './device'
import { chooseOne, dialogs } from './dialogs'

it('of things with one name the sheet marks the chosen one, and answers the tapped one', async () => {
  const things = ['我的简历', '护士', '我的简历'].map(name => ({ name }))
  const picked = chooseOne(things, '', things[2])
  expect(dialogs.choice).toMatchObject({ entries: ['我的简历', '护士', '我的简历（2）'], current: '我的简历（2）' })
  dialogs.choice!.answer('我的简历')
  expect(await picked).toBe(things[0])
})

it('an iPhone that copies only within a tap is given another one', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new DOMException('', 'NotAllowedError')).mockResolvedValueOnce()
  const copied = copyText('https://velto.example')
  await vi.waitFor(() => expect(dialogs.questions).toMatchObject([{ text: 'https://velto.example', yes: '复制' }]))
  dialogs.questions.shift()!.answer(true)
  expect(await copied).toBe(true)
  expect(dialogs.notice).toMatchObject({ text: '复制成功' })
})
