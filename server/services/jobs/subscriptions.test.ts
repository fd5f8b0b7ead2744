import { addDays } from '@domain/dates'
import { createServer } from '@server/app'
import { expect, it, vi } from 'vitest'

it('invitations use the chosen channels and never repeat a position', () => {
  let time = new Date('2026-03-02T10:00:00+08:00')
  const { services: { deadlines, messages, outbox, subscriptions, users } } = createServer({ now: () => time })
  const user = users.create({ tel: '13800000000', email: 'lin@mail.cn' })
  const heard = () => [messages.records.find({ userId: user.id }), outbox.latest()].map(({ length }) => length)
  users.changeJobInfo(user, { ifPushByEmail: true, ifPushByWechat: false })
  subscriptions.invite(user)
  expect(heard()).toEqual([0, 0])
  users.changeJobInfo(user, { preferenceJob: '律师助理' })
  subscriptions.invite(user)
  expect(heard()).toEqual([0, 1])
  expect(outbox.lastTo('lin@mail.cn')?.text).toContain('律师助理')
  subscriptions.invite(user)
  const mails = outbox.latest().map(({ text }) => text)
  expect(new Set(mails).size).toBe(mails.length)

  // After the first invitation, the user gets one every week.
  const pass = (day: string) => {
    time = new Date(`${day}T10:00:00+08:00`)
    deadlines.runDue()
  }
  pass('2026-03-10')
  expect(heard()).toEqual([0, mails.length + 1])
  users.changeJobInfo(user, { ifPushByEmail: false })
  pass('2026-03-20')
  expect(heard()).toEqual([0, mails.length + 1])

  // A user without a mail address gets no invitation. Once they have an address, they are invited for the same position
  // as others.
  const [later, other] = ['', 'he@mail.cn'].map((email, index) => users.create({ tel: `1380000001${index}`, email }))
  for (const { id } of [later, other]) {
    users.changeJobInfo({ id }, { ifPushByEmail: true, preferenceJob: '律师助理' })
    subscriptions.invite(users.get(id)!)
  }
  subscriptions.invite(users.records.update(later.id, { email: 'li@mail.cn' }))
  expect(outbox.lastTo('li@mail.cn')!.text).toBe(outbox.lastTo('he@mail.cn')!.text)
})

it('weekly invitations aren\'t sent at night, even if the user subscribed then', () => {
  let time = new Date('2026-03-02T00:10:00+08:00')
  const { services: { deadlines, outbox, subscriptions, users } } = createServer({ now: () => time })
  const user = users.create({ tel: '13800000000', email: 'lin@mail.cn' })
  users.changeJobInfo(user, { ifPushByEmail: true, preferenceJob: '律师助理' })
  subscriptions.invite(user)
  const mailsBy = (hour: string) => {
    time = new Date(`2026-03-09T${hour}:10:00+08:00`)
    deadlines.runDue()
    return outbox.latest().length
  }
  expect([mailsBy('07'), mailsBy('12')]).toEqual([1, 2])
})

it('each campus recruitment is announced once, on the morning after it has opened or was added', () => {
  let time = new Date('2026-03-02T10:00:00+08:00')
  const { services: { campus, deadlines, messages, users } } = createServer({ now: () => time })
  const user = users.create({ tel: '13800000000' })
  users.changeJobInfo(user, { ifCampusPush: 1 })
  const [next] = campus.records.find().map(({ gmtStart }) => gmtStart).filter(day => day > '2026-03-02').sort()
  const pass = (count: number) => {
    for (let day = 0; day < count; day++) {
      time = addDays(time, 1)
      deadlines.runDue()
    }
  }
  const told = () => messages.records.find({ userId: user.id })
  pass(150)
  expect(told()[0].gmtCreate).toMatch(next)
  const names = told().flatMap(({ content }) => content.split(/、|（示例）/).filter(name => name && !name.startsWith('正在')))
  expect([names.length > 15, new Set(names).size]).toEqual([true, names.length])

  const { id, ...late } = { ...campus.records.get(1)!, campusTitle: '江湾会计校招', gmtStart: '2026-07-01', gmtEnd: '', ifTold: undefined }
  const { id: campusId, companyId } = campus.records.insert(late)
  pass(1)
  // The message links directly to a single recruitment.
  const page = `/pages/recruitment/campusInfo?companyId=${companyId}&campusId=${campusId}`
  expect(told().at(-1)).toMatchObject({ content: '江湾会计校招（示例）正在接受投递', page })
})

it('announcements are sent in batches, so that other requests don\'t have to wait', async () => {
  let time = new Date('2026-03-02T10:00:00+08:00')
  const { services: { campus, deadlines, messages, users } } = createServer({ now: () => time })
  const ids = Array.from({ length: 300 }, () => users.create({}).id)
  ids.forEach(id => users.changeJobInfo({ id }, { ifCampusPush: 1, ifCampusPushEmail: 1 }))
  campus.records.update(1, { gmtStart: '2026-03-03', gmtEnd: '', ifTold: undefined })
  time = new Date('2026-03-03T09:00:00+08:00')
  deadlines.runDue()
  const told = () => messages.records.find({ userId: ids, title: '您订阅的行业有新的网申' }).map(({ userId }) => userId)
  expect(told().length).toBeLessThan(ids.length)
  await vi.waitFor(() => expect(told().sort((a, b) => a - b)).toEqual(ids))
})

it('members at school are subscribed to campus recruitments until they unsubscribe', () => {
  let time = new Date('2026-03-02T10:00:00+08:00')
  const { services: { deadlines, memberships, outbox, subscriptions, users } } = createServer({ now: () => time })
  const user = users.create({ tel: '13800000000', email: 'lin@mail.cn', graduationYear: '2027-06' })
  const mails = () => outbox.latest().filter(({ to }) => to === 'lin@mail.cn').length
  const pass = (day: string) => {
    time = new Date(`${day}T10:00:00+08:00`)
    deadlines.runDue()
  }

  users.changeJobInfo(user, { identityType: 1 })
  memberships.giveJob(user, { days: 365 })
  pass('2026-09-10')
  expect(outbox.lastTo('lin@mail.cn')?.subject).toBe('您订阅的行业有新的网申')

  // Subscribed industries change with the job preferences, unless the user has chosen the industries.
  const changeGoal = (preferenceIndustry: string) => {
    const before = users.jobInfo(user)
    users.changeJobInfo(user, { preferenceIndustry })
    subscriptions.adaptFollowedIndustries(user, before)
    return users.jobInfo(user)!.followIndustry
  }
  const followed = changeGoal('银行')
  expect(followed).toMatch(/^[1-9]\d*$/)
  expect(changeGoal('餐饮')).not.toBe(followed)
  users.changeJobInfo(user, { followIndustry: followed })
  expect(changeGoal('酒店与民宿')).toBe(followed)

  users.changeJobInfo(user, { ifCampusPushEmail: 0 })
  const count = mails()
  memberships.giveJob(user, { days: 365 })
  pass('2026-10-10')
  expect(mails()).toBe(count)
})
