/*
 * Checks how form input survives reloads, lost or late responses, changes of login and changes
 * from a second device. Most tests start the app with `openApp`, act as the user would, and
 * compare the records in `app.services` with the drafts in `storage`. The others call `useDraft`
 * or `loadForEditing` directly and settle the requests by hand, which fixes the order in which
 * answers arrive. The `forms` table describes the editors once: the two parametrised tests near
 * the end run through all of it, and many single tests borrow an entry. Timeouts of ten seconds
 * are crossed with fake timers.
 */
import type { Services } from '@server/services'
import type { Kinds, Records } from '@server/store'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { ask, dialogs, message, resetDialogs } from '@/platform/dialogs'
import { Cancelled, ConnectionError, Refused } from '@/platform/errors'
import { closeAndBack, openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../tests/kit'
import { withOnlineResume } from '../../tests/onlineResume'
import { forgetIfSaved, useDraft } from './draft'
import { loadForEditing } from './loadForEditing'
import { signOutOnDevice } from './login'
import { afterLogin } from './people/afterLogin'
import { loadSession } from './session'
import { stashUserData } from './userStorage'

/**
 * Describes one editor so that the same test can run against different pages. A test calls
 * `given`, opens `path`, changes data behind the form's back, types `input`, taps `button` and
 * compares `savedRecord` with `expected`.
 */
interface Form {
  path: string
  /** The kind of record and the field that `input` changes. */
  record: [kind: keyof Kinds, field: string]
  /**
   * Creates the data before the page opens. The tests that run through the whole table wait for
   * the text 小红 as a sign that the form has loaded, so it has to appear on the page.
   */
  given: (services: Services, userId: number) => void
  /** Saves a change to another field, as a second device does while the form is open. */
  changeElsewhere: (services: Services) => void
  /**
   * Spread into `app.type`, so the label must match the text on the page. The field it belongs to
   * has to be the one named in `record`.
   */
  input: [label: string, text: string]
  button: string
  /**
   * A function instead of a value, because the tests poll it until the save has reached the
   * services.
   */
  savedRecord: (services: Services) => unknown
  /** The record with both changes. */
  expected: object
}

const address = { name: '小红', tel: '13800000000', address: '武汉', addressDetail: '珞喻路1号' }
const account = { accountName: '小红', accountIdCard: '110101200501011234', accountBank: '武汉银行', bankCity: '武汉', bankCardNumber: '6200' }

/**
 * The keys complete the test names and are also used to look up single entries, such as `forms['an
 * address']`, so a renamed key must be changed there, too. In each entry `changeElsewhere` leaves
 * the field of `input` alone; otherwise the test of separate changes would run into the question
 * of which value to keep.
 */
const forms: Record<string, Form> = {
  'an address': {
    path: '/pages/user/set/addAddress?id=1',
    record: ['address', 'addressDetail'],
    // The address gets id 1 as the first of its kind. The `id=1` in the path and the updates below
    // depend on that.
    given: ({ store }, userId) => void store.records('address').insert({ ...address, userId, ifSelect: 1 }),
    changeElsewhere: ({ store }) => store.records('address').update(1, { tel: '13900000000' }),
    input: ['详细地址', '八一路2号'],
    button: '保存',
    savedRecord: ({ store }) => store.records('address').get(1),
    expected: { name: '小红', tel: '13900000000', addressDetail: '八一路2号' },
  },
  'a bank account': {
    path: '/pages/user/purse/bankInfo',
    record: ['userAccountInfo', 'accountBank'],
    given: ({ earnings }, userId) => void earnings.accounts.insert({ ...account, userId }),
    changeElsewhere: ({ earnings }) => earnings.accounts.update(1, { bankCardNumber: '6201' }),
    input: ['开户银行(支行)', '武汉银行二支行'],
    button: '确认信息',
    savedRecord: ({ earnings }) => earnings.accounts.get(1),
    expected: { bankCardNumber: '6201', accountBank: '武汉银行二支行' },
  },
  'a resume\'s person': {
    path: '/pages/packageA/basic/editorBasicInfo?resumeId=1',
    record: ['cvBasic', 'email'],
    // Only the name is filled in, so the email is empty at first. The test of an undone change
    // relies on this when it clears the field again.
    given: ({ resumes, users }, userId) => void resumes.create(users.get(userId)!, { ...emptySource(0), basic: { name: '小红' } }),
    changeElsewhere: ({ resumes }) => resumes.basics.update(resumes.basic(1).id, { phone: '13900000000' }),
    input: ['邮箱', 'hong@mail.cn'],
    button: '保存',
    savedRecord: ({ resumes }) => resumes.basic(1),
    expected: { name: '小红', phone: '13900000000', email: 'hong@mail.cn' },
  },
  'an application': {
    path: '/pages/project/apply?applyNo=20260304101112&step=5',
    record: ['projectApplication', 'emergencyContact'],
    // The application number has to equal the `applyNo` in the path. The contact is written in a
    // second step because `choose` covers only the projects.
    given: ({ projectApplications, users }, userId) => {
      const user = users.get(userId)!
      const application = projectApplications.choose(user, {
        id: 0,
        applyNo: '20260304101112',
        projectCrowd: 0,
        shareUserId: 0,
        choices: [{ id: 1, termId: 0 }],
      })
      projectApplications.write(user, application, { emergencyContact: '小红', emergencyContactRelation: '母亲', emergencyContactPhone: '13900000000' })
    },
    changeElsewhere: ({ projectApplications, users }) => {
      const application = projectApplications.records.get(1)!
      // Changes the relation of the emergency contact while the form changes the contact's name.
      // `expected` has 姐姐 next to 王小红, so a save that sent back all the contact fields as they
      // were loaded would fail.
      projectApplications.write(users.get(application.userId)!, application, { wechat: 'hong', emergencyContactRelation: '姐姐' })
      // Moves the application from project 1 to project 2. Saving the contact must not bring the
      // first choice back.
      projectApplications.chooseProjects(application, [{ id: 2, termId: 0 }])
    },
    input: ['姓名', '王小红'],
    button: '保存，下一步',
    // The chosen projects are kept apart from the application, so both are joined into one object
    // for the comparison.
    savedRecord: ({ projectApplications: { applied, records } }) => ({ ...records.get(1), projects: applied.find() }),
    expected: { wechat: 'hong', emergencyContact: '王小红', emergencyContactRelation: '姐姐', projects: [{ projectId: 2 }] },
  },
  'a person': {
    path: '/pages/my/myInfo',
    record: ['user', 'hometown'],
    // Nothing to create: the record is the signed-in user, whom the functions below find by phone
    // number.
    given: () => {},
    changeElsewhere: ({ users }) => users.records.update(users.by({ tel: '13800000000' })!.id, { website: 'hong.example' }),
    input: ['家乡', '浙江杭州'],
    button: '保存',
    savedRecord: ({ users }) => users.by({ tel: '13800000000' }),
    expected: { website: 'hong.example', hometown: '浙江杭州' },
  },
  'a career plan': {
    path: '/pages/career/supplement?careerId=plan-of-mine',
    record: ['careerPlan', 'suppEffort'],
    given: ({ careerPlans, users }, userId) => {
      careerPlans.start(users.get(userId)!, 'plan-of-mine')
      careerPlans.plans.update(1, { suppReason: '小红', suppEffort: '校对' })
    },
    changeElsewhere: ({ careerPlans }) => careerPlans.plans.update(1, { suppReason: '想做好书' }),
    input: ['简历以外，你为它做过什么？', '校对了两本校史'],
    button: '提交',
    savedRecord: ({ careerPlans }) => careerPlans.plans.get(1),
    expected: { suppReason: '想做好书', suppEffort: '校对了两本校史' },
  },
  'a tutor': {
    path: '/pages/tutor/editInfo',
    record: ['tutorInfo', 'tutorNameEn'],
    // Copies tutor 1 for the user, without the id. The nickname 小红 marks the copy, and
    // `changeElsewhere` finds it by that name.
    given: ({ tutors }, userId) => void tutors.add({ ...tutors.records.get(1)!, id: undefined, userId, tutorNameEn: '小红' } as object),
    changeElsewhere: ({ tutors }) => tutors.records.update(tutors.records.first({ tutorNameEn: '小红' })!.id, { slogan: '慢慢来' }),
    input: ['昵称', '红老师'],
    button: '保存',
    // Searches for the new nickname, so there is no result until the save has arrived, and the
    // poll goes on.
    savedRecord: ({ tutors }) => tutors.records.first({ tutorNameEn: '红老师' }),
    expected: { slogan: '慢慢来' },
  },
  'a member of the community': {
    path: '/pages/community/editInfo',
    record: ['userHomepagePrivacy', 'wechat'],
    given: ({ profiles }, userId) => {
      const user = { id: userId }
      profiles.records.update(profiles.of(user).id, { name: '小红', headImg: 'hong.png' })
      profiles.changeContacts(user, { wechat: 'hong' })
    },
    changeElsewhere: ({ profiles, users }) => profiles.changeContacts(users.by({ tel: '13800000000' })!, { email: 'hong@mail.cn' }),
    input: ['微信号', 'hong_88'],
    button: '保存',
    savedRecord: ({ profiles, users }) => profiles.contactsOf(users.by({ tel: '13800000000' })!),
    expected: { email: 'hong@mail.cn', wechat: 'hong_88' },
  },
  'a promoter': {
    path: '/pages/kol/apply',
    record: ['kolApply', 'wechat'],
    given: ({ promoters }, userId) => promoters.saveDetails({ id: userId }, { name: '小红', phone: '13800000000', wechat: 'hong', title: '' }),
    changeElsewhere: ({ promoters }) => promoters.records.update(1, { phone: '13900000000' }),
    input: ['微信号', 'hong_88'],
    button: '下一步',
    savedRecord: ({ promoters }) => promoters.records.get(1),
    expected: { phone: '13900000000', wechat: 'hong_88' },
  },
  'a promoter\'s accounts': {
    path: '/pages/kol/apply?step=2',
    record: ['kolApply', 'platformZhihu'],
    given: ({ promoters }, userId) => {
      promoters.saveDetails({ id: userId }, { name: '小红', phone: '13800000000', wechat: 'hong', title: '' })
      promoters.records.update(1, { platformZhihu: '小红' })
    },
    changeElsewhere: ({ promoters }) => promoters.records.update(1, { platformDouyin: '小红的一天' }),
    input: ['知乎账号', '小红不红'],
    button: '提交申请',
    savedRecord: ({ promoters }) => promoters.records.get(1),
    expected: { platformDouyin: '小红的一天', platformZhihu: '小红不红' },
  },
  'an ambassador': {
    path: '/pages/school-friend/apply?flag=1',
    record: ['ambassador', 'question3'],
    // The order matters: the resume has to exist before the application refers to it as resume 1,
    // and `refuse` needs the id that `apply` returns.
    given: (services, userId) => {
      const { ambassadors, users } = services
      const user = users.get(userId)!
      withOnlineResume()(services, user)
      const application = { name: '小红', school: '武汉大学', wechatId: 'hong', selectDirection: 1, resumeId: 1 }
      const { id } = ambassadors.apply(user, { ...application, question1: '修自行车', question2: '怎样写第一句', question3: '三小时', advice: '字小' })
      ambassadors.refuse(id, '写得太少')
    },
    changeElsewhere: ({ ambassadors }) => ambassadors.records.update(1, { question1: '帮室友修好了自行车，还教会了她' }),
    input: ['每周大约能空出几个小时？考试月呢？', '三小时，考试月一小时'],
    button: '提交申请',
    savedRecord: ({ ambassadors }) => ambassadors.records.get(1),
    expected: { question1: '帮室友修好了自行车，还教会了她', question3: '三小时，考试月一小时' },
  },
}

// Covers three cases in a row: the server has what this device sent, the server has a foreign
// value, and a foreign value has replaced one that this device sent. Only the last two may lead to
// a question.
it('a restored draft doesn\'t overwrite newer values without asking', async () => {
  const { path, given } = forms['an address']
  const app = await openApp(path, { as: student, given: (services, user) => given(services, user!.id) })
  const records = app.services.store.records('address')
  const [here, elsewhere] = ['八一路2号', '中山路3号']
  const write = (text: string) => app.type('详细地址', text)

  await app.sees('珞喻路1号')
  // A pasted text may contain control characters, which the server removes.
  await write('八一\b路')
  // The server carries out the update, but the app doesn't hear of it. The app knows that it sent
  // the text with the control character, while the record has 八一路, and it has to recognise one in
  // the other.
  app.loseResponse('mywelfareaddress/update')
  await app.tap('保存')
  await app.sees('网络不给力')
  expect(records.get(1)!.addressDetail).toBe('八一路')
  await write(here)
  await app.reload()
  await app.sees('小红')
  await app.sees(here)
  // The server has the value that this device has sent, so there is no conflict.
  await app.misses('用哪一份')

  // This device has never sent 中山路3号, so the restored draft is now in conflict with the record.
  records.update(1, { addressDetail: elsewhere })
  await app.reload()
  await app.sees(`这里写的： ${here}`)
  await app.tap('用别处改的')
  await app.sees(elsewhere)
  // The second reload shows that the choice was final: the rejected draft is gone and can't raise
  // the question again.
  await app.reload()
  await app.sees(elsewhere)
  await app.misses('用哪一份')

  // Here the sent value was stored first and then replaced by 解放路4号. Having sent something earlier
  // must not count as permission to overwrite what came after it.
  await write(here)
  app.loseResponse('mywelfareaddress/update')
  await app.tap('保存')
  await app.sees('网络不给力')
  records.update(1, { addressDetail: '解放路4号' })
  await app.reload()
  await app.sees('别处改的： 解放路4号')
  // Going back or reloading doesn't decide the question.
  dialogs.questions.shift()!.answer()
  await app.sees('用哪一份')
  // Removes the open question, so that the one answered below must come from the reloaded page.
  resetDialogs()
  await app.reload()
  await app.tap('用这里写的')
  await app.tap('保存')
  await expect.poll(() => records.get(1)!.addressDetail).toBe(here)
})

it('a new record that was cleared after a failed save isn\'t restored the next time', async () => {
  // `useDraft` is called outside a component here, so an effect scope takes the place of the
  // component. `run` returns the result of its callback.
  const { form, save } = effectScope().run(() => useDraft('note', { text: '' }))!
  form.value.text = 'new'
  await expect(save(() => Promise.reject(new ConnectionError('lost')))).rejects.toThrow('lost')
  // The form is now as empty as at the start, although a save of 'new' has failed in between. The
  // leftover draft has to go, or the next new record would begin with the old text.
  form.value.text = ''
  expect(storage.get('draft.note')).toBe('')
})

it('the draft of a record that is in the list already isn\'t restored, even if its save fails afterwards', async () => {
  const { form, save } = effectScope().run(() => useDraft('note', { text: '' }, { storesAllFields: true }))!
  form.value.text = 'new'
  // The list arrives while the request is still under way and already contains the record. The
  // error that follows must not put the draft back, since sending it again would create the record
  // twice.
  const saving = save(async () => {
    forgetIfSaved('note', [{ text: 'new' }])
    throw new ConnectionError('lost')
  })
  await expect(saving).rejects.toThrow('lost')
  expect(storage.get('draft.note')).toBe('')
})

it.each(['lost', 'late'])('a change that is undone while its response is %s is undone on the server, too', async (response) => {
  const { path, given, input, button } = forms['a resume\'s person']
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => given(services, user!.id) })
  const email = () => app.services.resumes.basic(1).email
  void openPage(path)
  await app.sees('小红')
  await app.type(...input)
  const late = app.delayResponses(response === 'late' ? 'updateCvBasicInfo' : '')
  if (response === 'lost')
    app.loseResponse('updateCvBasicInfo')
  await app.tap(button)
  // The server has the new value at this point although the app hasn't received a response. That
  // makes the change worth undoing.
  await expect.poll(email).toBe(input[1])
  if (response === 'lost')
    await app.sees('网络不给力')
  await app.type(input[0], '')
  void closeAndBack()
  // The tests use an empty string to stop holding back responses. Those already held back stay in
  // `late` until they are released.
  app.delayResponses('')
  late.forEach(release => release())
  await expect.poll(email).toBe('')
})

it('a cleared field stays cleared after a reload, until it is saved', async () => {
  const { path, given } = forms['a resume\'s person']
  const app = await openApp(path, { as: student, given: (services, user) => given(services, user!.id) })
  app.services.resumes.basics.update(app.services.resumes.basic(1).id, { email: 'hong@mail.cn' })
  await app.reload()
  await app.sees('hong@mail.cn')
  await app.type('邮箱', '')
  storage.remove('cvBasicEntity')
  await app.reload()
  await app.sees('小红')
  await app.tap('保存')
  await expect.poll(() => app.services.resumes.basic(1).email).toBe('')
})

it('no draft remains if the page was left during a slow save', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  void openPage('/pages/user/set/addAddress', { cityName: '武汉' })
  await app.type('收件人', '小红')
  await app.type('手机号', '13800000000')
  await app.type('详细地址', '八一路2号')
  app.loseResponse('mywelfareaddress/save', 1)
  await app.tap('保存')
  void closeAndBack()
  await app.at('pages/my/my')
  // Entries without content are ignored, so a draft may be either removed or emptied. Polling is
  // needed because the page can close before the save has ended.
  await expect.poll(() => storage.keys<`draft.${string}`>('draft.').filter(key => storage.get(key))).toEqual([])
})

// Holds back the response to a first save and then varies what happens before it arrives. An empty
// `next` means that the same user adds a second address; the other values put a new login in place
// while a second save waits for the first.
it.each([
  ['a second record, created during a slow save of the first, doesn\'t replace it', ''],
  ['a waiting save isn\'t sent with the login of another user', 'other'],
  ['a waiting save isn\'t sent with a new login before its account is known', 'unknown'],
  ['a waiting save isn\'t sent with another login if its page is still open', 'open'],
])('%s', async (_, next) => {
  const app = await openApp('/pages/my/my', { as: student })
  await loadSession()
  const addressOf = ({ id }: { id: number }) =>
    app.services.store.records('address').find({ userId: id }).map(({ addressDetail }) => addressDetail)
  async function write(addressDetail: string) {
    await app.type('收件人', '小红')
    await app.type('手机号', '13800000000')
    await app.type('详细地址', addressDetail)
    await app.tap('保存')
  }
  void openPage('/pages/user/set/addAddress', { cityName: '武汉' })
  // Stops the first save halfway: the address is stored, but the app has no response yet.
  const late = app.delayResponses('mywelfareaddress/save')
  await write('八一路2号')
  await expect.poll(() => late.length).toBe(1)
  app.delayResponses('')
  if (next) {
    // The text differs from the one being sent, so this save has to wait for the first. It is the
    // request that could go out with the wrong login.
    await write('八一路2号302')
    if (next !== 'open')
      await signOutOnDevice()
    const other = app.services.users.create({ tel: '13900000000' })
    // Replaces the login directly in the storage, as another tab would. Without `loadSession`, the
    // app has a new token but doesn't know yet whose it is.
    storage.set('token', app.services.sessions.start(other))
    if (next === 'other')
      await loadSession()
    if (next !== 'open') {
      // Another tab has stored this draft.
      storage.set('draft.address-', { addressDetail: '中山路3号' })
      void openPage('/pages/user/set/addAddress', { cityName: '武汉' })
      await app.sees('中山路3号')
    }
    // Releasing the first response lets the waiting save continue, now that the token belongs to
    // the other user.
    late[0]()
    // A request that must not be sent can't be polled for, so the test gives it some time to show
    // up before it looks at the addresses.
    await new Promise(sent => setTimeout(sent, 200))
    return expect(addressOf(other)).toEqual([])
  }
  void closeAndBack()
  await app.at('pages/my/my')
  void openPage('/pages/user/set/addAddress', { cityName: '武汉' })
  await app.sees('收件人')
  // Both new addresses use the same draft name, because neither has an id yet. When the first
  // response arrives late, it must not turn the second address into a change of the first.
  await write('中山路3号')
  late[0]()
  await expect.poll(() => addressOf(app.user)).toEqual(['八一路2号', '中山路3号'])
})

// The draft begins without an owner and gets one when the first user signs in. The next login
// changes only the token, so a save has to find out whose it is before it sends anything.
it('a draft that a guest has started and continued after signing in isn\'t sent by the next user', async () => {
  const app = await openApp('/pages/my/my')
  const signIn = (tel: string) => storage.set('token', app.services.sessions.start(app.services.users.create({ tel })))
  const { form, save } = effectScope().run(() => useDraft('note', { text: '' }))!
  signIn('13800000000')
  await loadSession()
  form.value.text = 'mine'
  signIn('13900000000')
  const late = app.delayResponses('getUserAndJobInfo')
  // Only the two timer functions are replaced, and the fake clock also moves along with real time.
  // Waiting and polling therefore still work, while ten seconds can be skipped at once.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  const send = vi.fn()
  // The expectation is attached before the clock moves. Otherwise the promise would be rejected
  // while nobody handles it.
  const stalled = expect(save(send)).rejects.toThrow('ten seconds')
  await vi.advanceTimersByTimeAsync(10_000)
  await stalled
  vi.useRealTimers()
  late.forEach(release => release())
  // With the account known, the save is refused for a different reason: the text belongs to the
  // first user.
  await expect(save(send)).rejects.toThrow('另一个账号')
  expect(send).not.toHaveBeenCalled()
})

it('input that arrives after its author has signed out in another tab is only restored for them', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  const signIn = async (user: typeof app.user) => {
    storage.set('token', app.services.sessions.start(user))
    await loadSession()
  }
  await loadSession()
  const { form } = effectScope().run(() => useDraft('note', { text: '' }))!
  // Puts the user's data away while the form is still open. What is typed afterwards must not
  // appear under the plain draft name, where the next user of the device would find it.
  stashUserData()
  form.value.text = 'mine'
  expect(storage.get('draft.note')).toBe('')
  await signIn(app.user)
  expect(storage.get('draft.note')).toEqual({ text: 'mine' })
})

it('a stalled connection doesn\'t block an editor, and nothing is saved before the record has loaded', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => forms['a resume\'s person'].given(services, user!.id) })
  const { fetch } = globalThis
  // Read again at each request, so that the test can choose later which calls get stuck. `waiting`
  // collects the functions that make the stuck requests fail.
  let stalled = 'getCvBasicInfo'
  const waiting: ((fault: Error) => void)[] = []
  globalThis.fetch = async (input, init) =>
    String(input).includes(stalled) ? new Promise<never>((_, lose) => waiting.push(lose)) : fetch(input, init)
  void openPage('/pages/packageA/basic/editorBasicInfo', { resumeId: 1 })
  await app.type('邮箱', 'hong@mail.cn')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  // Both attempts end after ten seconds with a message instead of waiting for ever. The message is
  // cleared after each round, so the second check can't succeed because of the first message.
  for (const _ of ['the first reading', 'the next']) {
    await app.tap('保存')
    await vi.advanceTimersByTimeAsync(10_000)
    await app.sees('网络不给力')
    message('')
  }
  // From here on the record can be read but not saved. Leaving the page then ends in a question,
  // and the user goes on editing.
  stalled = 'updateCvBasicInfo'
  void closeAndBack()
  await vi.advanceTimersByTimeAsync(10_000)
  await app.tap('继续编辑')
  vi.useRealTimers()
  const basic = () => app.services.resumes.basic(1)
  expect(basic().email).toBeFalsy()
  // An empty string wouldn't do here: it is contained in every address, so all requests would get
  // stuck.
  stalled = '-'
  waiting.forEach(lose => lose(new TypeError('fetch failed')))
  await app.tap('保存')
  // The name shows that the record was loaded before the save. A form sent without it would have
  // had an empty name.
  await expect.poll(basic).toMatchObject({ name: '小红', email: 'hong@mail.cn' })
})

it('if loading takes longer than the timeout of a save, the next tap saves', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => forms['a resume\'s person'].given(services, user!.id) })
  const late = app.delayResponses('getCvBasicInfo')
  void openPage('/pages/packageA/basic/editorBasicInfo', { resumeId: 1 })
  await app.type('邮箱', 'hong@mail.cn')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  await app.tap('保存')
  await vi.advanceTimersByTimeAsync(10_000)
  await app.sees('网络不给力')
  vi.useRealTimers()
  await app.tap('保存')
  // The second tap asks for the record again, as the first request is taken for lost. The answer
  // to the first is then enough for the save to continue; the other is released only after the
  // check.
  await expect.poll(() => late.length).toBe(2)
  app.delayResponses('')
  late[0]()
  await expect.poll(() => app.services.resumes.basic(1)).toMatchObject({ name: '小红', email: 'hong@mail.cn' })
  late[1]()
})

// The response held back was made before the save, so it still has the old WeChat name 'hong'. It
// arrives when the user is on the next step, and going back has to show hong_88.
it('a record that arrives after a save doesn\'t replace the saved values', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => forms['a promoter'].given(services, user!.id) })
  const late = app.delayResponses('kolapply/infoByUserId')
  void openPage('/pages/kol/apply')
  // All three fields are filled in before the record has loaded, so none of them depends on the
  // late response.
  for (const [label, text] of [['姓名', '王小红'], ['手机号', '13800000000'], ['微信号', 'hong_88']])
    await app.type(label, text)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  await app.tap('下一步')
  await vi.advanceTimersByTimeAsync(10_000)
  await app.sees('网络不给力')
  vi.useRealTimers()
  app.delayResponses('')
  await app.tap('下一步')
  await app.sees('提交申请')
  late.forEach(release => release())
  await new Promise(shown => setTimeout(shown, 100))
  await app.tap('上一步')
  await app.sees('hong_88')
})

it('the warning about unsaved changes disappears when a slow save succeeds', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => forms['a resume\'s person'].given(services, user!.id) })
  const late = app.delayResponses('updateCvBasicInfo')
  void openPage('/pages/packageA/basic/editorBasicInfo', { resumeId: 1 })
  await app.sees('小红')
  await app.type('邮箱', 'hong@mail.cn')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  await app.tap('保存')
  void closeAndBack()
  // After ten seconds the app warns instead of leaving. The save itself isn't cancelled, so its
  // response can still remove the warning and close the page.
  await vi.advanceTimersByTimeAsync(10_000)
  await app.sees('还没有保存成功')
  vi.useRealTimers()
  late[0]()
  await app.misses('还没有保存成功')
  await app.misses('邮箱')
})

it.each(['an address', 'a bank account'])('a correction during a slow save is saved, too: %s', async (kind) => {
  const { path, record: [records, field], given, input: [label, text], button } = forms[kind]
  const app = await openApp(path, { as: student, given: (services, user) => given(services, user!.id) })
  await app.sees('小红')
  await app.type(label, '八')
  const late = app.delayResponses(kind === 'an address' ? 'mywelfareaddress/update' : 'useraccountinfo/save')
  await app.tap(button)
  await expect.poll(() => late.length).toBe(1)
  // The first request has 八, and the rest of the text is typed before its response arrives. The
  // save has to notice that the form has moved on and send a second request.
  await app.type(label, text)
  app.delayResponses('')
  late[0]()
  await expect.poll(() => (app.services.store.records(records).get(1) as any)[field]).toBe(text)
})

it('a text that is still being sent is shown when its page opens again', async () => {
  const app = await openApp('/pages/my/my', { as: student })
  const open = () => void openPage('/pages/interview/interviewInfo', { interviewId: 1 })
  open()
  await app.type('先自己答一遍', '我会先说结论，再用一件事证明它。')
  const { fetch } = globalThis
  const late: (() => void)[] = []
  // Holds back the request itself, unlike `delayResponses`, which lets the server act first. The
  // answer can't come from the server when the page is opened again, only from this device.
  globalThis.fetch = async (input, init) => {
    if (String(input).includes('answerQuestion'))
      await new Promise<void>(arrive => late.push(arrive))
    return fetch(input, init)
  }
  await app.tap('提交回答')
  await app.tap('确定')
  await expect.poll(() => late.length).toBe(1)
  void closeAndBack()
  await app.at('pages/my/my')
  open()
  await app.sees('我会先说结论，再用一件事证明它。')
  late[0]()
  await expect.poll(() => app.services.interviewReplies.of(app.user, 1)?.replyInfo).toContain('我会先说结论')
})

it('values from another device aren\'t stored as a draft, even if they load during a slow save', async () => {
  const { path, given } = forms['an address']
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => given(services, user!.id) })
  const open = () => void openPage(path)
  open()
  await app.sees('珞喻路1号')
  await app.type('详细地址', '八一路2号')
  const late = app.delayResponses('mywelfareaddress/update')
  await app.tap('保存')
  await expect.poll(() => late.length).toBe(1)
  void closeAndBack()
  await app.at('pages/my/my')
  // The reopened form now shows the new phone number next to the address just saved. When the old
  // save ends, it must not take that number for input of this user and store it as a draft.
  app.services.store.records('address').update(1, { tel: '13900000000' })
  open()
  await app.sees('13900000000')
  late[0]()
  // Leaves time for a draft to be written by mistake; checking at once would prove nothing.
  await new Promise(saved => setTimeout(saved, 100))
  expect(storage.get('draft.address-1')).toBe('')
})

it('a change that was discarded during its slow save is shown the next time, because it was saved', async () => {
  const app = await openApp('/pages/my/my', { as: { ...student, hometown: '武汉' } })
  const open = () => void openPage('/pages/my/myInfo')
  open()
  await app.sees('武汉')
  await app.type('家乡', '宜昌')
  const late = app.delayResponses('updateUserInfo')
  await app.tap('保存')
  await expect.poll(() => late.length).toBe(1)
  void closeAndBack()
  await app.tap('离开')
  await app.at('pages/my/my')
  late[0]()
  // Waits until the draft is gone, so that 宜昌 can only come from the saved record when the page
  // opens again.
  await expect.poll(() => storage.get('draft.my-info')).toBe('')
  open()
  await app.sees('宜昌')
})

// Two saves of the same state may overlap, but a different state has to wait until they have
// ended. The expected order is two, two, two, three: both first requests are refused, one is
// repeated at once, and the other has to wait because the form has changed to 'three' by then.
it('two different states are never sent at the same time, even when both are sent again', async () => {
  const sent: { text: string, end: (fault?: Refused) => void }[] = []
  const send = ({ text }: { text: string }) =>
    new Promise<void>((resolve, reject) => sent.push({ text, end: error => error ? reject(error) : resolve() }))
  const { form, read, save } = effectScope().run(() => useDraft('note', { text: '' }))!
  // Each later reading returns 'one' again. The refusals therefore reveal no foreign change, and
  // the saves are repeated without a question.
  await read(async () => ({ text: 'one' }))
  form.value.text = 'two'
  const saves = [save(send), save(send)]
  await expect.poll(() => sent.length).toBe(2)
  sent[0].end(new Refused('outdated', 409))
  await expect.poll(() => sent.length).toBe(3)
  form.value.text = 'three'
  // This save would now send 'three' while the repeated 'two' is still under way. The count stays
  // at 3 until that request ends.
  sent[1].end(new Refused('outdated', 409))
  await new Promise(read => setTimeout(read, 20))
  expect(sent.length).toBe(3)
  sent[2].end()
  await expect.poll(() => sent.map(({ text }) => text)).toEqual(['two', 'two', 'two', 'three'])
  sent[3].end()
  await Promise.all(saves)
})

it('of two saves that were refused together, the slower one doesn\'t overwrite newer values', async () => {
  const sent: { typedOver?: object, refuse: (fault: Refused) => void }[] = []
  const send = (_: object, { typedOver }: { typedOver?: object }) =>
    new Promise<void>((_, refuse) => sent.push({ typedOver, refuse }))
  const read: ((record: { text: string }) => void)[] = []
  const draft = effectScope().run(() => useDraft('note', { text: '' }))!
  // Records are delivered by hand. `read[0]` is the first loading; `read[1]` and `read[2]` are the
  // readings that follow the two refusals.
  void draft.read(() => new Promise<{ text: string }>(resolve => read.push(resolve)))
  read[0]({ text: 'one' })
  // Lets the record reach the form before the input, so that 'two' counts as a change of 'one'.
  await new Promise(shown => setTimeout(shown))
  draft.form.value.text = 'two'
  void draft.save(send)
  void draft.save(send)
  await expect.poll(() => sent.length).toBe(2)
  sent.forEach(({ refuse }) => refuse(new Refused('outdated', 409)))
  await expect.poll(() => read.length).toBe(3)
  // The second reading is answered first. Its 'three' differs from both the loaded 'one' and the
  // typed 'two', so the user is asked, and the answer allows the third request.
  read[2]({ text: 'three' })
  await expect.poll(() => dialogs.questions.length).toBe(1)
  dialogs.questions.shift()!.answer(true)
  await expect.poll(() => sent.length).toBe(3)
  // The slower reading brings the same value, about which the user has already decided. Its
  // request must go out with the same `typedOver` as the faster one.
  read[1]({ text: 'three' })
  await expect.poll(() => sent.length).toBe(4)
  expect(sent[3].typedOver).toEqual(sent[2].typedOver)
})

it('a form that was closed asks nothing when its record arrives late', async () => {
  const { path, given } = forms['an address']
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => given(services, user!.id) })
  // `seen` is the address that the form must show before the typing starts, which proves that the
  // previous visit has left the right value.
  async function write(place: string, seen: string) {
    void openPage(path)
    await app.sees(seen)
    await app.type('详细地址', place)
  }
  async function leave() {
    void closeAndBack()
    await app.at('pages/my/my')
  }
  await write('八一路2号', '珞喻路1号')
  await leave()
  // The second visit is left before its record arrives. The response held back has the address of
  // that time, which is outdated once the third visit has saved 八一路3号.
  const late = app.delayResponses('mywelfareaddress/info')
  void openPage(path)
  await expect.poll(() => late.length).toBe(1)
  await leave()
  app.delayResponses('')
  await write('八一路3号', '八一路2号')
  await app.tap('保存')
  await app.at('pages/my/my')
  late[0]()
  await new Promise(heard => setTimeout(heard, 100))
  expect(dialogs.questions).toEqual([])
})

it('a slow save from an earlier visit doesn\'t cause a conflict with newer input', async () => {
  const app = await openApp('/pages/my/my', { as: student, given: (services, user) => forms['a resume\'s person'].given(services, user!.id) })
  const { fetch } = globalThis
  const late: (() => void)[] = []
  // Keeps the save from reaching the server at all, by looking for the old email in the body of
  // the request.
  globalThis.fetch = async (input, init) => {
    if (String(init?.body).includes('hong@'))
      await new Promise<void>(arrive => late.push(arrive))
    return fetch(input, init)
  }
  const open = () => void openPage('/pages/packageA/basic/editorBasicInfo', { resumeId: 1 })
  open()
  await app.sees('小红')
  await app.type('邮箱', 'hong@mail.cn')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  void closeAndBack()
  await vi.advanceTimersByTimeAsync(10_000)
  await app.tap('先离开')
  vi.useRealTimers()
  open()
  await app.sees('hong@mail.cn')
  await app.type('邮箱', 'xiaohong@mail.cn')
  // The new email contains 'hong@' as well, so the original `fetch` has to be back before the next
  // save, or that one would be held back, too.
  globalThis.fetch = fetch
  late.forEach(arrive => arrive())
  // The old request arrives while the form is open and changes the record behind its back. As the
  // value came from this device, the next save has to replace it without asking.
  await expect.poll(() => app.services.resumes.basic(1).email).toBe('hong@mail.cn')
  await app.tap('保存')
  await expect.poll(() => app.services.resumes.basic(1).email).toBe('xiaohong@mail.cn')
})

it('a form that was closed saves nothing once the next page has continued its draft', async () => {
  await openApp('/pages/my/my', { as: student })
  // Stands for a page: the scope ends when the page closes, while the returned functions can still
  // be called by a save that was under way.
  function open() {
    const page = effectScope()
    const draft = page.run(() => useDraft('continued', { text: '' }))!
    void draft.read(async () => ({ text: '' }))
    return { ...draft, close: () => page.stop() }
  }
  const closed = open()
  closed.form.value.text = 'first'
  closed.close()
  expect(open().form.value.text).toBe('first')
  const send = vi.fn()
  // The draft now belongs to the second page. The first may not send its older text any more, even
  // though it still holds it.
  await expect(closed.save(send)).rejects.toThrow(Cancelled)
  expect(send).not.toHaveBeenCalled()
})

it('a save waits for the latest request if the record was requested again', async () => {
  const respond: ((record: string) => void)[] = []
  const seen: string[] = []
  const record = loadForEditing(() => new Promise<string>(resolve => respond.push(resolve)), text => seen.push(text))
  void record.read()
  const saved = record.whenLoaded().then(() => seen.push('saved'))
  void record.read()
  // The outdated answer must be neither shown nor used to continue the save, so `seen` starts with
  // 'new'.
  respond[0]('old')
  await new Promise(later => setTimeout(later))
  respond[1]('new')
  await saved
  expect(seen).toEqual(['new', 'saved'])
})

it('all waiting saves continue once the record has loaded, even if an older request is stuck', async () => {
  const respond: ((record: string) => void)[] = []
  const record = loadForEditing(() => new Promise<string>(resolve => respond.push(resolve)), () => {})
  void record.read()
  const saves = [record.whenLoaded()]
  void record.read()
  saves.push(record.whenLoaded())
  // Only the second request is answered. The first waiter began before that request and the second
  // after it, and both have to continue.
  respond[1]('new')
  let continued = 0
  saves.forEach(save => save.then(() => continued++))
  await new Promise(later => setTimeout(later))
  expect(continued).toBe(2)
})

// Time spent on a question doesn't count. After 9.5 seconds with the question open and 8 more
// without it, the waiting goes on; another 3 make 11 seconds since the question closed, which is
// over the limit.
it('the timeout of ten seconds restarts when the user has answered a question', async () => {
  vi.useFakeTimers()
  const { read, whenLoaded } = loadForEditing(() => new Promise(() => {}), () => {})
  void read()
  let lost = false
  void whenLoaded().catch(() => lost = true)
  void ask('用哪一份')
  await vi.advanceTimersByTimeAsync(9500)
  resetDialogs()
  await vi.advanceTimersByTimeAsync(8000)
  expect(lost).toBe(false)
  await vi.advanceTimersByTimeAsync(3000)
  expect(lost).toBe(true)
  vi.useRealTimers()
})

it.each([
  ['is restored for its author', student.tel!, true],
  ['is hidden from another user', '13900000000', false],
])('after a sign-out in another tab, the input %s', async (_, tel, isOwn) => {
  const { path, given } = forms['an address']
  const app = await openApp(path, { as: student, given: (services, user) => given(services, user!.id) })
  const { services } = app
  await loadSession()
  await app.sees('珞喻路1号')
  await app.type('详细地址', '八一路2号')
  // The stash is made while the form with the typed address is still open, and the app then has to
  // show the login page.
  stashUserData()
  await app.at('pages/user/login/login')
  const user = services.users.by({ tel }) ?? services.users.create({ tel })
  services.users.changeJobInfo(user, {})
  storage.set('token', services.sessions.start(user))
  await afterLogin({ needed: [] })
  // Looks through all stored entries and the whole page, so a stashed copy that could be read
  // under another name would be found, too.
  if (!isOwn)
    return expect(JSON.stringify([{ ...localStorage }, document.body.innerHTML])).not.toContain('八一路')
  await app.at(path.split('?')[0])
  await app.tap('保存')
  await expect.poll(() => services.store.records('address').get(1)!.addressDetail).toBe('八一路2号')
})

it.each(Object.entries(forms))('if two devices change different fields, both changes are saved: %s', async (_, form) => {
  const app = await openApp(form.path, { as: student, given: (services, user) => form.given(services, user!.id) })
  await app.sees('小红')
  // Has to come after the form has loaded and before it is saved. If it came earlier, the form
  // would start with the new value and there would be nothing to merge.
  form.changeElsewhere(app.services)
  await app.type(...form.input)
  await app.tap(form.button)
  await expect.poll(() => form.savedRecord(app.services)).toMatchObject(form.expected)
})

it.each(Object.entries(forms))('the user chooses between two devices\' values: %s', async (_, { path, record: [kind, field], given, input, button }) => {
  const app = await openApp(path, { as: student, given: (services, user) => given(services, user!.id) })
  const records = app.services.store.records(kind) as unknown as Records<any>
  // Some kinds have records of others as well, such as the tutors. The one that `given` created is
  // the newest.
  const savedRecord = () => records.first({}, { latestFirst: true })
  await app.sees('小红')
  records.update(savedRecord().id, { [field]: '别处改的' })
  await app.type(...input)
  await app.tap(button)
  await app.sees('用哪一份')
  // While the question is open, the value from the other device must still be there.
  expect(savedRecord()[field]).toBe('别处改的')
  await app.tap('用这里写的')
  await expect.poll(() => savedRecord()[field]).toBe(input[1])
})

it('if two devices change the topics of a question, the user chooses one of the lists', async () => {
  let id = 0
  const app = await openApp('/pages/my/my', { as: student, given({ profiles, questions }, user) {
    // The semicolon is needed: the next line begins with a parenthesis and would otherwise be read
    // as a call of this result.
    profiles.records.update(profiles.of(user!).id, { name: '小红', headImg: 'hong.png' });
    ({ id } = questions.ask(user!, { question: '怎么谈薪？', questionDesc: '', ifAnonymous: false, topics: ['面试', '情绪'], projectType: -1 }))
  } })
  const { records } = app.services.questions
  void openPage('/pages/community/askQuestion', { questionId: id })
  await app.tap('移除情绪')
  // One device has removed a topic and the other has added one. The lists aren't merged: choosing
  // this device's version leaves 面试 alone and drops 谈薪.
  records.update(id, { topics: ['面试', '情绪', '谈薪'] })
  await app.tap('保存')
  await app.sees('别处改的： 面试,情绪,谈薪')
  expect(records.get(id)!.topics).toContain('谈薪')
  await app.tap('用这里写的')
  await expect.poll(() => records.get(id)!.topics).toEqual(['面试'])
})

// The same old prefix was used for different forms, so the fields have to decide. For example,
// `answer-3` has `answerQuestion` and becomes `tutorAnswer-3`, while `answer-4` has `content` and
// keeps its name.
it('drafts from older versions, whose names were ambiguous, get their new names', async () => {
  const stored = {
    'answer-3': { answerQuestion: '先看合同' },
    'answer-4': { id: 0, content: '我也租过房' },
    'interview-3': { replyInfo: '我会先说结论' },
    'interview-4': { id: 4, title: '一面二面', content: '', topics: [] },
    'practice-3': { id: 0, title: '作业', content: '正文' },
    'practice-4': { companyName: '禾木' },
    'letter-3': { emailBody: '您好' },
  }
  await openApp('/pages/my/my', {
    given: () => Object.entries(stored).forEach(([name, draft]) => storage.set(`draft.${name}`, draft)),
  })
  // Skips names without content, so an old name may remain as long as its draft has moved.
  // `slice(6)` cuts off the six characters of `draft.`.
  const keys = storage.keys<`draft.${string}`>('draft.').filter(key => storage.get(key))
  expect(Object.fromEntries(keys.map(key => [key.slice(6), storage.get(key)]))).toEqual({
    'tutorAnswer-3': stored['answer-3'],
    'answer-4': stored['answer-4'],
    'interviewAnswer-3': stored['interview-3'],
    'interview-4': stored['interview-4'],
    'homework-3': stored['practice-3'],
    'practice-4': stored['practice-4'],
    'letter-template3': stored['letter-3'],
  })
})
