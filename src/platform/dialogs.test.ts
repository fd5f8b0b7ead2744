/*
 * Tests dialogs without rendering them: each test reads the shared `dialogs` state and calls
 * `answer` in place of the user.
 */
import { expect, it, vi } from 'vitest'
import { copyText } from './device'
import { chooseOne, dialogs } from './dialogs'

it('a list with equal names marks the current item, and returns the one that was tapped', async () => {
  const items = ['我的简历', '护士', '我的简历'].map(name => ({ name }))
  // Not awaited yet, because the promise stays pending until `answer` is called below.
  const picked = chooseOne(items, '', items[2])
  // The third item has one equal name before it, so it becomes number 2. `current` is found by
  // object identity, not by name.
  expect(dialogs.choice).toMatchObject({ entries: ['我的简历', '护士', '我的简历（2）'], current: '我的简历（2）' })
  dialogs.choice!.answer('我的简历')
  expect(await picked).toBe(items[0])
})

it('an iPhone that only copies directly after a tap asks for another tap', async () => {
  // Only the first attempt fails, so the copy after the second tap succeeds.
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new DOMException('', 'NotAllowedError')).mockResolvedValueOnce()
  const copied = copyText('https://velto.example')
  await vi.waitFor(() => expect(dialogs.questions).toMatchObject([{ text: 'https://velto.example', yes: '复制' }]))
  // Answering doesn't remove a question from the list, so `shift` does that here.
  dialogs.questions.shift()!.answer(true)
  expect(await copied).toBe(true)
  expect(dialogs.notice).toMatchObject({ text: '复制成功' })
})
