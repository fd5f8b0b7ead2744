/*
 * Tests the address list and its form, mostly where saving goes wrong. The tests type into the
 * pages, lose responses or switch users, and then compare the page with the server's records.
 * Several of them depend on the form keeping unsaved input across reloads. One asks the server
 * directly, because the pages offer no way to reach another user's address.
 */
import { expect, it } from 'vitest'
import { loadSession } from '@/common/session'
import { openPage, restartAt } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'

it('a new address with a city from the picker becomes the default', async () => {
  const app = await openApp('/pages/user/set/addressChoose', { as: student })
  await app.sees('暂无收货地址')
  await app.tap('新增地址')
  await app.type('收件人', '小红')
  await app.tap('所在城市')
  // One character from the middle or end of a name is enough to find the city.
  await app.type('搜索城市', '庆')
  await app.tap('安庆')
  // The name typed before the picker opened is still in the form.
  await app.sees('小红')
  await app.tap('保存')
  await app.sees('请输入正确手机号')
  await app.type('手机号', '13800000000')
  await app.type('详细地址', '大学路1号')
  // The second tap of a double tap doesn't close another page.
  await app.tap('保存')
  await app.tap('保存')
  await app.sees('安庆大学路1号')
  await app.sees('小红 13800000000')
  // The first address becomes the default without being chosen, and the device keeps a copy of it.
  expect(storage.get('address')).toMatchObject({ name: '小红', address: '安庆', ifSelect: 1 })
  await app.tap('编辑')
  await app.type('详细地址', '大学路2号')
  await app.tap('保存')
  await app.tap('删除')
  await app.sees('暂无收货地址')
  // Deleting the address also clears the copy on the device.
  expect(storage.get('address')).toBe('')
})

/** Opens the list after an address was saved without a response. */
async function openAfterLostResponse() {
  const app = await openApp('/pages/user/set/addressChoose', { as: student })
  // The form opens on top of the list, so that going back from it leads there.
  void openPage('addAddress', { cityName: '武汉' })
  await app.type('收件人', '小红')
  await app.type('手机号', '13800000000')
  await app.type('详细地址', '八一路1号')
  // The server stores the address, but the page only sees a failure and can't tell that from a
  // request that never arrived.
  app.loseResponse('mywelfareaddress/save')
  await app.tap('保存')
  await app.sees('网络不给力')
  // details() reads the records at each call, so it can be compared after every step.
  return { app, details: () => app.services.store.records('address').find().map(({ addressDetail }) => addressDetail) }
}

it('correcting an address whose response got lost changes it, and the next one is new', async () => {
  const { app, details } = await openAfterLostResponse()
  // The form has to remember across the reload which address it was saving.
  await app.reload()
  await app.type('详细地址', '八一路2号')
  app.loseResponse('mywelfareaddress/save')
  await app.tap('保存')
  await app.sees('网络不给力')
  // One record with the new text means that the second attempt changed the first address. A second
  // insert would give two entries.
  expect(details()).toEqual(['八一路2号'])
  await app.tap('返回')
  await app.sees('武汉八一路2号')
  await app.tap('新增地址')
  // The missing city shows that the new form starts without the input of the address before.
  await app.sees('请选择所在城市')
})

it('an address whose response got lost isn\'t replaced by the next one after changing it from the list', async () => {
  const { app, details } = await openAfterLostResponse()
  await app.tap('返回')
  await app.tap('编辑')
  await app.type('详细地址', '八一路2号')
  await app.tap('保存')
  await app.sees('武汉八一路2号')
  await app.tap('新增地址')
  // Only the street is typed. The name, phone number and city are still there from the first form,
  // and yet saving has to add a record and leave the corrected one alone.
  await app.type('详细地址', '八一路3号')
  await app.tap('保存')
  await app.sees('武汉八一路3号')
  expect(details()).toEqual(['八一路2号', '八一路3号'])
})

it('the default only changes after the server has saved it, and other users\' addresses are protected', async () => {
  const mine = { tel: '13800000000', address: '北京', addressDetail: '1号', ifSelect: 0 } as const
  const app = await openApp('/pages/user/set/addressChoose', {
    as: student,
    given: ({ store, users }, user) => {
      // The records get the ids 1 to 3 in this order, so 3 belongs to the other user in the
      // requests below.
      const addresses = store.records('address')
      addresses.insert({ ...mine, userId: user!.id, name: '家', ifSelect: 1 })
      addresses.insert({ ...mine, userId: user!.id, name: '学校' })
      addresses.insert({ ...mine, userId: users.create({ tel: '13900000000' }).id, name: '别人' })
    },
  })
  await app.sees('学校')
  await app.misses('别人')
  const addresses = app.services.store.records('address')
  const token = storage.get('token')
  // Sends requests with the user's own token but without the page, and returns the parsed reply,
  // whose code tells the result.
  const ask = (path: string, body?: object) =>
    fetch(`${location.origin}/halvorin/app/mywelfareaddress/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { token },
      body: body && JSON.stringify(body),
    }).then(reply => reply.json())
  // Another user's address is answered like one that doesn't exist, whether it is read, deleted or
  // changed.
  expect((await ask('info/3')).code).toBe(404)
  expect((await ask('delete/3')).code).toBe(404)
  expect((await ask('update', { ...mine, id: 3, name: '小红' })).code).toBe(404)
  expect((await ask('chooseSelectAddress', { id: 2 })).code).toBe(0)
  // Choosing the second address takes the mark from the first. The other user's record keeps its
  // name and its 0.
  expect(addresses.find().map(({ name, ifSelect }) => [name, ifSelect])).toEqual([['家', 0], ['学校', 1], ['别人', 0]])
})

it('unsaved input belongs to its user, and isn\'t shown to the next one on the same device', async () => {
  const app = await openApp('/pages/user/set/addAddress', { as: student })
  // Changes the user within the running app: the token is replaced first, then the session is
  // loaded with it, and only then does the form open again.
  const signIn = async (user: { id: number }) => {
    storage.set('token', app.services.sessions.start(user))
    await loadSession()
    await restartAt('/pages/user/set/addAddress')
    await app.sees('收件人')
  }
  await signIn(app.user)
  const typed = () => document.querySelector('input')!.value
  await app.type('收件人', '小红的奶奶')
  // Without a token the form is opened as a guest, who must not see the name.
  storage.remove('token')
  await restartAt('/pages/user/set/addAddress')
  await app.sees('收件人')
  expect(typed()).toBe('')
  await signIn(app.user)
  // The input was only hidden from the guest, and returns with its owner.
  expect(typed()).toBe('小红的奶奶')
  await signIn(app.services.users.create({ tel: '13900000000' }))
  expect(typed()).toBe('')
})
