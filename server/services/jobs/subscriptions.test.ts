import { createServer } from '@server/app'
import { expect, it } from 'vitest'

it('subscriptions arrive by the ways that were chosen, and nothing twice', () => {
  let time = new Date('2026-03-02T10:00:00+08:00')
  const { services: { campus, deadlines, messages, outbox, subscriptions, users } } = createServer({ now: () => time })
  const user = users.create({ tel: '13800000000', email: 'lin@mail.cn' })
  const heard = () => [messages.records.find({ userId: user.id }), outbox.latest()].map(({ length }) => length)

  users.changeJobInfo(user, { preferenceJob: '律师助理', ifPushByEmail: true, ifPushByWechat: false })
  subscriptions.invite(user)
  expect(heard()).toEqual([0, 1])
  expect(outbox.lastTo('lin@mail.cn')?.text).toContain('律师助理')
  subscriptions.invite(user)
  const mails = outbox.latest().map(({ text }) => text)
  expect(new Set(mails).size).toBe(mails.length)

  users.changeJobInfo(user, { ifCampusPush: 1, ifCampusPushEmail: 0, followIndustry: '0' })
  subscriptions.awaitCampus(user)
  const before = heard()
  const next = campus.startsOf(['金融', '互联网与软件', '消费品']).find(({ day }) => day > '2026-03-02')!
  time = new Date(`${next.day}T10:00:00+08:00`)
  deadlines.pass()
  deadlines.pass()
  const [news] = messages.records.find({ userId: user.id }, { latestFirst: true })
  expect(news.title).toBe('您订阅的行业有新的网申')
  expect(heard()[1]).toBe(before[1])

  const count = heard()[0]
  users.changeJobInfo(user, { ifCampusPush: 0 })
  subscriptions.awaitCampus(user)
  time = new Date('2026-06-02T10:00:00+08:00')
  deadlines.pass()
  expect(heard()[0]).toBe(count)
})

it('members who are at school get mails of campus recruitments until they end them', () => {
  let time = new Date('2026-03-02T10:00:00+08:00')
  const { services: { deadlines, memberships, outbox, subscriptions, users } } = createServer({ now: () => time })
  const user = users.create({ tel: '13800000000', email: 'lin@mail.cn', graduationYear: '2027-06' })
  const mails = () => outbox.latest().filter(({ to }) => to === 'lin@mail.cn').length
  const pass = (day: string) => {
    time = new Date(`${day}T10:00:00+08:00`)
    deadlines.pass()
  }

  users.changeJobInfo(user, { identityType: 1 })
  memberships.giveJob(user, { days: 365 })
  pass('2026-09-10')
  expect(outbox.lastTo('lin@mail.cn')?.subject).toBe('您订阅的行业有新的网申')

  // A new goal is followed until they choose industries themselves.
  const changeGoal = (preferenceIndustry: string) => {
    const before = users.jobInfo(user)
    users.changeJobInfo(user, { preferenceIndustry })
    subscriptions.followGoal(user, before)
    return users.jobInfo(user)!.followIndustry
  }
  const followed = changeGoal('银行')
  expect(followed).toMatch(/^[1-9]\d*$/)
  expect(changeGoal('餐饮')).not.toBe(followed)
  users.changeJobInfo(user, { followIndustry: followed })
  expect(changeGoal('酒店与民宿')).toBe(followed)

  users.changeJobInfo(user, { ifCampusPushEmail: 0 })
  subscriptions.awaitCampus(user)
  const count = mails()
  memberships.giveJob(user, { days: 365 })
  pass('2026-10-10')
  expect(mails()).toBe(count)
})
