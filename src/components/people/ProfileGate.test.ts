import { expect, it } from 'vitest'
import { createApp, h, nextTick } from 'vue'
import { openApp, student } from '../../../tests/kit'
import ProfileGate from './ProfileGate.vue'

it('an action waits until the profile is complete, and is dropped if the user closes the form', async () => {
  const app = await openApp('/pages/my/my', {
    as: { ...student, nickName: '在河边长大的应届毕业生小红呀🌸' },
    given: ({ profiles, files }, user) => {
      const { url } = files.save(new Uint8Array([1]), 'me.png', user!)
      profiles.records.update(profiles.of(user!).id, { headImg: url })
    },
  })
  const place = document.body.appendChild(document.createElement('div'))
  const gate = createApp({ render: () => h(ProfileGate, { ref: 'gate' }) }).mount(place).$refs.gate as InstanceType<typeof ProfileGate>

  const first = gate.pass()
  await app.sees('请先完善社区身份')
  expect(document.querySelector<HTMLInputElement>('[placeholder=请输入昵称]')!.value).toBe(app.user.nickName)
  await app.tap('关闭')
  expect(await first).toBe(false)

  const second = gate.pass()
  await nextTick()
  await app.type('昵称', '')
  await app.tap('保存')
  await app.sees('请输入昵称')
  await app.type('昵称', '小红同学')
  await app.tap('保存')
  expect(await second).toBe(true)
  expect(await gate.pass()).toBe(true)
  expect(app.services.profiles.of(app.user)).toMatchObject({ name: '小红同学' })
})
