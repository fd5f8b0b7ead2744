/*
 * Checks what users earn by inviting friends, and the pages that list friends or ask for a missing
 * phone number. Friends are mostly credited through `invitations.credit` instead of registering on
 * a page, which lets a test add many of them and move the clock in between. Rewards are read from
 * the inviter's user record, whose end dates follow from the fixed start in `at`.
 */
import { expect, it, vi } from 'vitest'
import { codeTo } from '../../../../tests/codes'
import { openApp, student } from '../../../../tests/kit'

const at = '2026-12-22T10:00:00'

it('rewards a user who invites two friends within a week, and counts each friend once', async () => {
  const app = await openApp('/pages/share/shareJobMember', { as: student, at, given: ({ users, invitations }, user) => {
    const friend = users.create({ tel: '13900000001' })
    invitations.credit(user!.userDesId, friend)
    // Crediting the same friend twice and the user as their own friend must both count for
    // nothing, so the page still asks for one more.
    invitations.credit(user!.userDesId, friend)
    invitations.credit(user!.userDesId, user!)
  } })
  await app.sees('还需邀请1位新用户')
  await app.sees('139****0001')
  const { users, invitations } = app.services
  expect(users.get(app.user.id)!.ifCourseMember).toBe(0)
  // The friend of 29 December comes exactly seven days after the first and completes a pair,
  // giving seven days until 5 January. The friend of 30 December has no partner yet, so nothing
  // changes. The friend of 31 December completes the second pair and extends the end from 5 to 12
  // January.
  for (const [day, end] of [['2026-12-29', '2027-01-05'], ['2026-12-30', '2027-01-05'], ['2026-12-31', '2027-01-12']]) {
    app.clock(`${day}T10:00:00`)
    invitations.credit(app.user.userDesId, users.create({}))
    expect(users.get(app.user.id)).toMatchObject({ ifCourseMember: 1, gmtEndCourse: `${end} 23:59:59` })
  }
  const titles = app.services.messages.records.find({ userId: app.user.id }).map(({ title }) => title)
  // The first friend of a pair brings a message about the registration, the second one about the
  // membership. The duplicate and the self-invitation leave no message.
  expect(titles).toEqual(['您邀请的好友已注册', '7天求职会员已到账', '您邀请的好友已注册', '7天求职会员已到账'])
})

it('lists only the user\'s own friends, and shows a QR code for inviting', async () => {
  const app = await openApp('/pages/share/shareFriendInfo', { as: student, given: ({ users, invitations }, user) => {
    invitations.credit(user!.userDesId, users.create({}))
    const other = users.create({ userName: '别人' })
    invitations.credit(other.userDesId, users.create({ userName: '别人的朋友' }))
  } })
  await app.sees('Velto用户待使用 提醒TA')
  await app.misses('别人的朋友')
  await app.tap('面对面邀请')
  await app.at('pages/share/shareFaceToFace')
  // The QR code is drawn after the page has opened, so the check is repeated until the image
  // exists.
  await vi.waitFor(() => expect(document.querySelector('img[alt=邀请注册二维码]')).toBeTruthy())
})

it('gives days for each friend who uses the app, and a lifetime membership for twenty', async () => {
  const app = await openApp('/pages/share/shareFriendInfo', { as: student, at })
  const { users, invitations, store } = app.services
  // Friends 1 to 19 give seven days each, and 19 × 7 = 133 days after 22 December is 4 May. The
  // twentieth brings the lifetime membership instead of more days, and the twenty-first changes
  // nothing.
  for (let count = 1; count <= 21; count++) {
    const friend = users.create({})
    invitations.credit(app.user.userDesId, friend)
    // Two questions from one friend must count as a single friend who uses the app.
    store.records('questionInfo').insertAll([{ userId: friend.id }, { userId: friend.id }] as any)
    expect(users.get(app.user.id)!.ifLifeMember, `${count} friends`).toBe(count < 20 ? 0 : 1)
  }
  // Each membership includes AI points. After the lifetime membership, further friends earn no rewards.
  expect(users.get(app.user.id)).toMatchObject({ gmtEnd: '2027-05-04 23:59:59', aiRefuelNum: 310 })
  await app.reload()
  await app.sees('Velto用户已使用')
})

it('a user without a phone number is asked to add one before inviting', async () => {
  const app = await openApp('/pages/share/shareFriendInfo', {
    as: { nickName: '小满', email: 'man@mail.cn' },
    given: ({ users }) => users.create({ tel: '13900000001' }),
  })
  const bind = async (tel: string) => {
    await app.type('请输入手机号', tel)
    await app.tap('获取验证码')
    await app.sees('s后可重新获取')
    await app.type('请输入短信验证码', codeTo(tel, app.services))
    await app.tap('绑定')
  }
  // This number belongs to the user created in `given`, so binding it fails. The dialog is
  // cancelled before trying a free number.
  await bind('13900000001')
  await app.sees('该手机号已绑定其他账号，如仍需绑定请联系在线客服')
  await app.tap('取消')
  await bind('13900000002')
  await app.sees('手机号绑定成功')
  expect(app.services.users.get(app.user.id)!.tel).toBe('13900000002')
})
