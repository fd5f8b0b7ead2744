/*
 * Tests the feedback form from its validation messages to the message in the staff's queue.
 */
import { expect, it } from 'vitest'
import { openApp, student } from '../../../tests/kit'

it('feedback is validated and reaches the staff with up to three pictures', async () => {
  const app = await openApp('/pages/user/feedBack', { as: student })
  await app.tap('问题选择')
  await app.tap('投诉举报')
  await app.tap('提交')
  await app.sees('请填写您的问题或建议反馈')
  await app.type('问题或建议', '按钮没有反应')
  // Three pictures are the limit: the count falls from 2 to 0, and then the button is gone.
  for (const left of [2, 1, 0]) {
    await app.tap('添加图片')
    await app.chooses(new File([new Uint8Array([0x89, 0x50, 0x4E, 0x47])], 'a.png'))
    await app.sees(`还可上传${left}张`)
  }
  await app.misses('添加图片')
  await app.tap('放大图片1')
  await app.tap('关闭图片')
  // Two of the three pictures remain, which is why the details below must end with exactly two
  // image paths.
  await app.tap('删除图片1')
  // This number has 10 digits, one too few.
  await app.type('您的手机号', '1540000000')
  await app.tap('提交')
  await app.sees('请输入正确手机号！')
  await app.type('您的手机号', '13800000000')
  await app.tap('提交')
  await app.sees('感谢您的反馈')
  const queue = app.services.desk.queues.find(({ title }) => title === '客服留言')!
  const details = expect.stringMatching(/^投诉举报：按钮没有反应(\n\/file\/images\/\w+\.png){2}$/)
  expect(queue.waiting()).toMatchObject([{ title: expect.stringMatching(/^\S+ 13800000000 · /), details }])
  // Once it is decided, the message no longer waits in the queue.
  queue.decide(1, '已处理', '')
  expect(queue.waiting()).toEqual([])
})
