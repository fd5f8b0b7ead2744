/*
 * Tests the questions about job preferences, which lead from identity and job type over school or
 * city to industry and job. The tests tap through the pages and then compare the answers that the
 * server holds. They also cover the ways in and out: backUrl names the page to return to, a saved
 * step lets a user continue later, and a sign-in may come first.
 */
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { storeLogin } from '@/common/login'
import { afterLogin } from '@/common/people/afterLogin'
import { loadSession } from '@/common/session'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'

it('an employed user answers four questions, can go back, and returns to the page that asked', async () => {
  const app = await openApp('/pages/user/jobInfo', { as: student })
  // The questions end at this address, whether they are completed or put off.
  storage.set('backUrl', '/pages/user/set/index')
  await app.tap('职场人')
  await app.tap('全职')
  await app.at('pages/user/jobInfoStepCity')
  await app.tap('上一步')
  await app.at('pages/user/jobInfo')
  await app.tap('全职')
  await app.tap('成都')
  await app.tap('下一步')
  await app.at('pages/user/jobInfoStepIndustry')
  await app.tap('互联网与软件')
  await app.tap('电子商务')
  await app.tap('上一步')
  // Going back shows the cities again with the earlier choice kept. Up to two cities can be
  // chosen, and up to three industries.
  await app.sees('已选 (1/2)')
  await app.tap('下一步')
  await app.sees('已选 (1/3)')
  await app.tap('下一步')
  await app.tap('Java开发工程师')
  await app.tap('完成')
  await app.at('pages/user/set/index')
  expect(app.services.users.jobInfo(app.user)).toMatchObject({
    identityType: 2,
    jobType: 1,
    step: 4,
    preferenceCity: '成都',
    preferenceIndustry: '电子商务',
    preferenceJob: 'Java开发工程师',
    ifReceiveGift: 1,
  })
  // Users who already have the gift don't see the offer.
  void openPage('/pages/user/jobInfoStepJob')
  await app.sees('您的目标岗位是')
  await app.misses('新手大礼包')
  await app.tap('稍后完善')
  await app.at('pages/user/set/index')
})

it('a student can leave, and continues at the same step next time', async () => {
  const app = await openApp('/pages/user/jobInfo', { as: student })
  await app.tap('实习')
  // Holds back the server's answers, so that several choices are made before the first one is
  // confirmed.
  const answers = app.delayResponses('app/user/setIdentityType')
  for (const answer of ['在校生', '职场人', '在校生'])
    await app.tap(answer)
  // Without a request under way, the check below would pass before saving has even begun.
  await expect.poll(() => answers.length).toBeGreaterThan(0)
  // If the user taps several options while saving is slow, the last one is saved.
  expect(document.querySelector('[aria-label=在校生]')?.getAttribute('aria-pressed')).toBe('true')
  // Later requests are answered at once again, and then the held answers arrive together.
  app.delayResponses('')
  answers.forEach(come => come())
  // A school that isn't in the list can still be chosen by the name typed.
  await app.type('请输入高校名称', '没有这所学校')
  await app.tap('没有这所学校')
  await app.at('pages/user/jobInfoStepIndustry')
  expect(app.services.users.jobInfo(app.user)).toMatchObject({ identityType: 1 })
  await app.tap('稍后完善')
  await app.tap('放弃领取')
  await app.at('pages/index/index')
  // The second app starts with the answers from the first, as if the user came back another day.
  // It is opened at the first question but has to move on to the industries.
  const again = await openApp('/pages/user/jobInfo', {
    as: student,
    given: ({ users }, user) => users.changeJobInfo(user!, { ...app.services.users.jobInfo(app.user) }),
  })
  await again.at('pages/user/jobInfoStepIndustry')
})

it('a known school only has to be confirmed, and doesn\'t return once it is cleared', async () => {
  const app = await openApp('/pages/user/jobInfoStepSchool', { as: { ...student, schoolName: '栖川大学' } })
  await app.sees('栖川大学')
  await app.tap('下一步')
  await app.at('pages/user/jobInfoStepIndustry')
  expect(app.services.users.jobInfo(app.user)).toMatchObject({ schoolName: '栖川大学' })

  // The session is still loading while the user clears the field. Its late answer contains the old
  // school, which must not be filled in again.
  const responses = app.delayResponses('getUserAndJobInfo')
  void openPage('/pages/user/jobInfoStepSchool')
  await app.sees('栖川大学')
  await app.type('请输入高校名称', '')
  await expect.poll(() => responses.length).toBeGreaterThan(0)
  app.delayResponses('')
  responses.forEach(come => come())
  // Loading once more and waiting for Vue to render gives the old name every chance to reappear
  // before the field is checked.
  await loadSession()
  await nextTick()
  expect(document.querySelector<HTMLInputElement>('[placeholder=请输入高校名称]')!.value).toBe('')
})

it('guests who open the questions directly only answer them once', async () => {
  const app = await openApp('/pages/user/jobInfo')
  await app.at('pages/user/login/login')
  // The session is started on the server directly, which skips the login form.
  storeLogin(app.services.sessions.start(app.services.users.create(student)))
  void afterLogin()
  // The last answer has to lead to the home page. If the login returned to the questions first
  // asked for, they would appear a second time.
  for (const answer of ['职场人', '全职', '成都', '下一步', '互联网与软件', '电子商务', '下一步', 'Java开发工程师', '完成'])
    await app.tap(answer)
  await app.at('pages/index/index')
})

it('going back from the questions completes the action for which the user signed in', async () => {
  const app = await openApp('/pages/recruitment/positionDetail?jobId=2')
  await app.tap('收藏')
  await app.at('pages/user/login/login')
  storeLogin(app.services.sessions.start(app.services.users.create(student)))
  void afterLogin()
  await app.tap('职场人')
  await app.tap('全职')
  await app.at('pages/user/jobInfoStepCity')
  // The reload discards what the pages held in memory, so the way back and the pending action have
  // to survive it.
  await app.reload()
  await app.tap('返回')
  await app.at('pages/user/jobInfo')
  await app.tap('返回')
  await app.at('pages/recruitment/positionDetail')
  // The position is collected without another tap on the button, and exactly once.
  await expect.poll(() => app.services.positions.collected.count(2)).toBe(1)
  // The return address is used up, so it can't redirect a later visit.
  expect(storage.get('backUrl')).toBe('')
})
