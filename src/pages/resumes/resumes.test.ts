/*
 * Follows resumes through the whole app, from creating, importing, copying and translating them to
 * sections, suggestions, tags, locking and submission as a sample. Each test starts the app with
 * its server services, acts through the labels on the page and then checks the page, the address
 * or the records. Several tests lose a response, which means that the server has done its work but
 * the page reports a failure. Repeating the step must then neither duplicate nor destroy anything.
 * Others move the clock or hold back requests, so the order of their steps is part of what they
 * test.
 */
import type { SampleApplication } from '@domain/records'
import type { Services } from '@server/services'
import { findSample } from '@domain/resumes/samples'
import { Refusal } from '@server/refusals'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { closeAndBack, openPage, switchTab } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../tests/kit'

const member = { ...student, ifLifeMember: 1 as const }
/**
 * Returns a function that fits the `given` option of `openApp`, so a test only has to name the
 * resume. Copying the sample gives `create` an object of its own at the top level.
 */
const createResumeNamed = (name: string, tmplId = 785) => ({ resumes }: Services, user?: { id: number }) =>
  void resumes.create(user!, { ...findSample(tmplId)! }, { resumeName: name })

it('a new user creates a resume from a sample, and sees it in the list with its score', async () => {
  const app = await openApp('/pages/cv/index', { as: { ...student, schoolName: '武汉大学', targetJob: '产品经理' } })
  await app.misses('新建')
  await app.tap('全部模板')
  await app.tap('场景')
  await app.tap('学生求职')
  // The first resume is free, even if the request is repeated after a lost response.
  app.loseResponse('addResume')
  await app.tap('使用此模板')
  await app.sees('网络不给力')
  // This has to lead to the resume that the first request created. If it counted as a second one,
  // it would be refused like the one at the end of this test.
  await app.tap('使用此模板')
  await app.at('pages/cv/home')
  // The resume contains what the user has entered before. The rest is marked as sample content.
  await app.sees('武汉大学')
  await app.sees('示例橙篮生鲜')
  await app.misses('华中师范大学')
  expect(app.services.resumes.basic(1)).toMatchObject({ name: '小红', expectJob: '产品经理' })
  // The message about the finished task waits until the prompt over the page has been skipped.
  await app.misses('已完成【创建本地简历】任务')
  await app.tap('跳过')
  await app.sees('已完成【创建本地简历】任务')
  await app.tap('示例橙篮生鲜')
  await app.tap('删除这条示例')
  await app.at('pages/cv/home')
  await app.misses('橙篮生鲜')
  await app.tap('示例词屿英语')
  await app.tap('保存')
  // The name of the sample company is only a hint in the empty field, so saving without typing one
  // is refused.
  await app.sees('请填写公司名称')
  await app.type('示例：词屿英语', '我的公司')
  await app.tap('保存')
  await app.at('pages/cv/home')
  await app.sees('我的公司')
  await app.tap('返回')
  await app.sees('简历完成度：50%')
  // Sharing asks for a confirmation while there is sample content left. The second round has no
  // answer to give, because the question must not come again.
  for (const answer of ['仍要发出', '']) {
    await app.tap('未命名的简历的操作')
    await app.tap('分享')
    if (answer)
      await app.tap(answer)
  }
  await app.misses('还是示例，招聘方会当成你的经历')
  // A second resume in the same language requires a membership.
  await app.tap('新建')
  await app.tap('选择模板新建')
  await app.tap('使用此模板')
  await app.sees('普通用户可免费创建1份中文和1份英文简历,请升级会员')
  await app.tap('再想想')
  // Still one: neither the repeated request nor the refused one has added a resume.
  expect(app.services.resumes.counts(app.user).langChn).toBe(1)
})

it('all sample content can be removed at once, without touching the user\'s own', async () => {
  const app = await openApp('/pages/packageA/mall/tmplMallDetail?tmplId=785', { as: { ...student, schoolName: '武汉大学' } })
  await app.tap('使用此模板')
  await app.tap('示例橙篮生鲜')
  // Typing a company of one's own turns the sample entry into the user's, so it has to survive
  // when the samples are cleared.
  await app.type('示例：橙篮生鲜', '我的公司')
  await app.tap('保存')
  await app.at('pages/cv/home')
  const score = () => app.services.advice.check(app.services.resumes.records.get(1)!).fraction
  await app.sees('我的公司')
  const before = score()
  await app.tap('全部清空')
  await app.tap('清空')
  await app.misses('示例')
  await app.sees('我的公司')
  await app.sees('武汉大学')
  // Clearing leaves the score as it was, so sample content never counted towards it.
  expect(score()).toBe(before)
})

it('members can copy and delete resumes, others are offered a membership', async () => {
  const app = await openApp('/pages/cv/index', { as: member, given: createResumeNamed('产品实习') })
  await app.sees('产品实习')
  // The user has signed in again in another window.
  storage.set('token', app.services.sessions.start(app.user))
  // Vue runs watchers on the next tick by default, so the app can take note of the new token
  // before the list is used.
  await nextTick()
  await app.tap('产品实习的操作')
  await app.tap('复制')
  await app.sees('产品实习（副本）')
  await app.tap('产品实习（副本）的操作')
  await app.tap('删除')
  await app.tap('确定')
  await vi.waitFor(() => expect(app.services.resumes.counts(app.user).langChn).toBe(1))

  // Starts the app afresh for a user without a membership. The steps from here on use `other`
  // instead of `app`.
  const other = await openApp('/pages/cv/index', { as: student, given: createResumeNamed('产品实习') })
  await other.tap('产品实习的操作')
  await other.tap('一键翻译')
  await other.sees('升级优享会员可一键翻译简历')
})

it('a resume that is copied again after a lost response and a change results in a second, current copy', async () => {
  const app = await openApp('/pages/cv/index', { as: member, at: '2026-03-01 10:00:00', given: createResumeNamed('产品实习') })
  const { resumes } = app.services
  const copies = () => resumes.exceptOnline(app.user).filter(({ resumeName }) => resumeName.includes('副本'))
  const copy = async () => {
    await app.tap('产品实习的操作')
    await app.tap('复制')
  }
  app.loseResponse('copyCv')
  await copy()
  await app.sees('网络不给力')
  // The copy exists although the page reported a failure, because only the response was lost.
  expect(copies()).toHaveLength(1)
  // Moves the clock on, so that the change below is clearly later than the first copy.
  app.clock('2026-03-01 10:05:00')
  const [school] = resumes.entries.find({ resumeId: 1, section: 'education' })
  resumes.entries.update(school.id, { schoolName: '改过的大学' })
  // The entry was changed directly in its record. This marks the resume as changed too, which
  // makes the first copy out of date.
  resumes.touch(1)
  await copy()
  await app.sees('复制成功')
  const schools = copies().map(copy => resumes.whole(copy).info[0].education[0].schoolName)
  // The new copy comes first in the list and has the changed school. The earlier one is kept as it
  // was.
  expect(schools.map(name => name === '改过的大学')).toEqual([true, false])
})

it('a translation whose response got lost is kept if the next one fails', async () => {
  const app = await openApp('/pages/cv/index', { as: member, at: '2026-03-01 10:00:00', given: createResumeNamed('产品实习') })
  const { aiTasks, resumes } = app.services
  const translate = async () => {
    await app.tap('产品实习的操作')
    await app.tap('一键翻译')
  }
  app.loseResponse('newTransResumeInfo')
  await translate()
  await app.sees('网络不给力')
  app.clock('2026-03-01 10:05:00')
  resumes.touch(1)
  // This must come after the first translation, which has to succeed. From here on, generating
  // fails.
  vi.spyOn(aiTasks, 'generate').mockRejectedValue(new Refusal('AI开小差了'))
  await translate()
  await app.sees('AI开小差了')
  // Exactly one English resume: the failed attempt hasn't removed the earlier translation, nor
  // left an unfinished one behind.
  expect(resumes.counts(app.user).langEng).toBe(1)
})

it('a message says that some content may not be translated', async () => {
  const app = await openApp('/pages/cv/index', { as: member, given: createResumeNamed('产品实习') })
  await app.tap('产品实习的操作')
  await app.tap('一键翻译')
  await app.sees('没能翻译的内容留着原文')
  // Confirming the message leads on to the translated resume, where the school, the name and the
  // job are now in English.
  await app.tap('知道了')
  await app.sees('Central China Normal University')
  await app.sees('Jiayi Song')
  await app.sees('User Operations Intern')
})

it('a late response doesn\'t navigate away from the page that the user has opened since', async () => {
  const app = await openApp('/pages/cv/home?cvId=1', { as: student, given: createResumeNamed('产品实习') })
  await app.sees('华中师范大学')
  void openPage('/pages/cv/cvName', { resumeId: 1, resumeName: '新名字' })
  await app.sees('快速命名')
  const { fetch } = globalThis
  // The function given to a promise runs at once, so `answer` is already the real one when it is
  // called below.
  let answer = () => {}
  const late = new Promise<void>(done => answer = done)
  // Holds back the request itself, not just its response: the real `fetch` is called only after
  // `answer()`.
  globalThis.fetch = async (...asked) => late.then(() => fetch(...asked))
  await app.tap('保存')
  await closeAndBack()
  void openPage('/pages/cv/cvTags', { resumeId: 1 })
  await app.sees('标记简历')
  // The late response stores the resume again, so the key works as a sign that the page has dealt
  // with it.
  storage.remove('resume')
  answer()
  // Waits for both the stored resume and the new name. Checking the address any earlier would
  // prove nothing, as the response might not have been handled yet.
  await vi.waitFor(() => expect(storage.get('resume') && app.services.resumes.records.get(1)!.resumeName).toBe('新名字'))
  await app.at('pages/cv/cvTags')
  await app.sees('标记简历')
})

it('after a membership, the user chooses one resume in each language that stays editable', async () => {
  const app = await openApp('/pages/index/index', {
    as: { ...student, gmtEnd: '2026-01-01 00:00:00' },
    at: '2026-01-01T00:00:00',
    // Two resumes in the same language are needed, since one in each language stays editable.
    given: (services, user) => ['旧简历', '新简历'].forEach(name => createResumeNamed(name)(services, user)),
  })
  await app.tap('旧简历')
  await app.sees('选择要保留的简历')
  // The first confirmation takes the choice, the second accepts that the other resumes get locked.
  await app.tap('确定')
  await app.sees('除选中的简历外，其它中文简历将被锁定')
  await app.tap('确定')
  const kept = () => app.services.resumes.exceptOnline(app.user).filter(({ keptAfter }) => keptAfter)
  // The choice is saved in the background, so the check is repeated until a resume is marked with
  // `keptAfter`.
  await expect.poll(kept).toHaveLength(1)
  await switchTab('/pages/cv/index')
  await app.sees('会员解锁')
  // A failed request must not use up the button: after reconnecting, the same tap leads to the
  // offer.
  app.disconnect()
  await app.tap('会员解锁')
  await app.sees('网络不给力')
  app.reconnect()
  await app.tap('会员解锁')
  await app.sees('普通用户可免费创建')
  const [locked] = app.services.resumes.exceptOnline(app.user).filter(({ resumeName }) => resumeName === '新简历')
  // The user is read again from the services, because `app.user` dates from the start of the test.
  // The server refuses the change by itself, whatever the page offers.
  expect(() => app.services.resumes.changeable(locked.id, app.services.users.get(app.user.id)!)).toThrow('此简历已锁定')
})

it('a file can be imported as a resume, but only once without a membership', async () => {
  const app = await openApp('/pages/cv/index', { as: student })
  const importFile = async () => {
    // An empty list offers the import directly. Once there is a resume, it is reached through the
    // button for a new one.
    if (app.services.resumes.exceptOnline(app.user).length)
      await app.tap('新建')
    await app.tap('导入已有简历')
  }
  await importFile()
  await app.tap('手机文件')
  app.loseResponse('parsingCv')
  // The file is plain text with a name, a phone number and one line of education, from which the
  // name and the school must be recognised.
  await app.chooses(new File(['李雷\n电话：13800138000\n教育背景\n2018.09-2022.06 武汉大学 法学 本科'], '李雷的简历.txt'))
  await app.sees('网络不给力')
  // The free import is used up, and the resume is in the list.
  await app.tap('李雷的简历')
  await app.at('pages/cv/home')
  await app.sees('李雷')
  await app.sees('武汉大学')
  await app.tap('返回')
  await importFile()
  // The limit is reported before a file is chosen.
  await app.sees('简历导入次数已用尽')
})

it('the online resume is a copy that remains when the original is deleted', async () => {
  const app = await openApp('/pages/cv/index', { as: student, given: createResumeNamed('产品实习') })
  const { resumes, users } = app.services
  await app.tap('去创建')
  await app.tap('完整度')
  await app.tap('下一步')
  // The copy is the second resume in the records, so its id is 2.
  await vi.waitFor(() => expect(users.get(app.user.id)!.onlineCvId).toBe(2))
  await app.at('pages/onlinecv/basic/basicInfo')
  // The wanted job and city were not typed in. They are taken over from the resume.
  expect(users.jobInfo(app.user)).toMatchObject({ preferenceJob: '用户运营', preferenceCity: '杭州' })
  // The list of resumes hasn't changed.
  await switchTab('/pages/cv/index')
  await app.tap('产品实习的操作')
  await app.tap('删除')
  await app.tap('确定')
  // The online resume isn't part of this count, so it is 0 although the copy still exists.
  await vi.waitFor(() => expect(resumes.counts(app.user).langChn).toBe(0))
  expect(resumes.basic(resumes.owned(2, app.user).id).name).toBe('宋佳怡')
})

it('sections are hidden, renamed and added', async () => {
  const app = await openApp('/pages/cv/moduleList?resumeId=1', { as: student, given: createResumeNamed('产品实习') })
  await app.tap('重命名校内任职')
  // This name has 16 characters, one more than allowed.
  await app.type('模块名称', '一个远远超过十五个字的模块名称啊')
  await app.tap('保存')
  await app.sees('模块名称不能超过15个字')
  await app.tap('志愿者经历')
  await app.tap('保存')
  // The section is hidden and added again under its new name, so renaming must hold in both lists.
  await app.tap('隐藏志愿者经历')
  await app.tap('确定')
  await app.tap('添加志愿者经历')
  await app.tap('自定义模块')
  await app.tap('重命名自定义模块')
  // A section without entries opens with a new one.
  await app.tap('添加创业经历')
  await app.at('pages/packageA/pioneer/editDetail')
  const titles = app.services.resumes.sections.find({ resumeId: 1, delFlag: 1 }, { by: 'sort' }).map(row => row.customModuleName)
  // The renamed section is back in fourth place. 创业经历 is missing because its new entry was opened
  // but never saved. Despite its name, `delFlag` 1 marks the rows that are in use.
  expect(titles).toEqual(['教育经历', '实习经历', '项目经历', '志愿者经历', '技能/证书及其他', '自定义模块'])
})

it('in a chat app, a section is added at once, with an empty entry', async () => {
  const app = await openApp('/pages/cv/moduleListPreview?resumeId=1', { as: student, given: createResumeNamed('产品实习') })
  await app.tap('添加创业经历')
  await app.tap('隐藏创业经历')
  await app.at('pages/cv/moduleListPreview')
  // Comparing with an array also checks its length, so there is exactly one entry, and it is
  // empty.
  expect(app.services.resumes.entries.find({ resumeId: 1, section: 'pioneer' })).toMatchObject([{ delFlag: 1, pioneerDescription: '' }])
})

it('a suggestion opens the entry or text that it refers to, is shown there, and returns to the list', async () => {
  const app = await openApp('/pages/cv/optimizeSuggestion?cvId=1', {
    as: member,
    given: ({ resumes }, user) =>
      void resumes.create(user!, {
        ...findSample(785)!,
        info: {
          practice: [
            { companyName: '橙篮生鲜', jobName: '运营', startTime: '2025-01', jobDescription: '<p>写周报</p>' },
          ],
        },
      }),
  })
  await app.tap('实习经历（2条）')
  await app.sees('投了六十份简历没有回音，我只改了这三处')
  await app.tap('2. “橙篮生鲜”补上结束时间')
  await app.at('pages/packageA/practice/editDetail')
  await app.sees('“橙篮生鲜”补上结束时间')
  // Saving without adding the end date leaves that suggestion open, which is why one of the two
  // remains further down.
  await app.tap('保存')
  await app.at('pages/cv/optimizeSuggestion')
  await app.tap('1. “橙篮生鲜”描述太短')
  await app.at('pages/packageA/practice/editDescribe')
  await app.sees('“橙篮生鲜”描述太短')
  for (const step of ['AI助手', 'AI帮写', '开始帮写', '写入简历'])
    await app.tap(step)
  // Replaces the generated text with a longer one that has figures in it, so the suggestion about
  // the short description is settled whatever was generated.
  await app.type('输入工作经历...', '<p>运营5个社群共2000人，每周发布3篇推文，周活跃提升30%，获评优秀实习生</p>')
  await app.tap('保存')
  await app.at('pages/cv/optimizeSuggestion')
  await app.sees('实习经历（1条）')
  // The suggestion for a resume with too little content opens its only job.
  await app.tap('整体内容')
  await app.tap('内容偏少')
  await app.at('pages/packageA/practice/editDescribe')

  // The suggestion for a title opens the list of sections.
  const row = app.services.resumes.sections.first({ resumeId: 1, resumeModule: 'practice' })!
  // Sets the vague title directly in the record. The suggestion for it appears when the list is
  // opened again.
  app.services.resumes.sections.update(row.id, { customModuleName: '自定义模块' })
  await app.tap('返回')
  await app.tap('标题“自定义模块”看不出是什么内容')
  await app.at('pages/cv/moduleList')
  await app.tap('重命名自定义模块')
  await app.tap('工作经历')
  await app.tap('保存')
  // The button carries the title of the section, so finding it under the new name shows that the
  // suggestion has been followed.
  await app.tap('重命名工作经历')
})

it('a resume has at most five tags', async () => {
  const app = await openApp('/pages/cv/cvTags?resumeId=1', { as: student, given: createResumeNamed('产品实习') })
  for (const tag of ['互联网', '金融', '咨询', '校招'])
    await app.tap(tag)
  await app.type('请输入你的自定义标签', '大厂')
  await app.tap('确认添加')
  await app.tap('移除大厂')
  await app.tap('实习')
  // Four tags and 大厂 make five, removing it leaves four, and 实习 makes five again. A removed tag
  // must free its place, or 实习 would have been refused.
  await app.sees('已选 (5/5)')
  await app.tap('社招')
  await app.sees('添加5个够了~')
})

it('a good resume can be submitted as a sample, and the staff decide', async () => {
  const app = await openApp('/pages/cv/index', {
    as: student,
    given: (services, user) => {
      createResumeNamed('产品实习')(services, user)
      // The high ranking makes the list offer to submit this resume.
      services.resumes.records.updateQuietly(services.resumes.records.get(1)!, { ranking: 95 })
      const { id } = services.resumes.sections.first({ resumeId: 1, resumeModule: 'education' })!
      // Puts the owner's name into the title of a section, to check at the end that it is replaced
      // there as well.
      services.resumes.sections.update(id, { customModuleName: '宋佳怡在哪里读书' })
    },
  })
  // The draft for another resume isn't shown, even on a slow connection.
  storage.set('nowApplyBigCowCv', { id: 2, industry: '农业' } as SampleApplication)
  // Holds back the matching responses, so that the form is first checked without the data of the
  // resume. This is when the draft of the other resume might show through.
  const late = app.delayResponses('CvInfo')
  await app.tap('写得真好')
  await app.sees('目标行业')
  await app.misses('农业')
  app.delayResponses('')
  // Lets the held responses through. New ones have stopped being delayed in the line before.
  late.forEach(come => come())
  await app.tap('专业名称')
  await app.sees('电子商务简历模板')
  for (const [label, hint, text] of [['目标行业', '行业', '电子商务'], ['目标岗位', '岗位', '产品经理'], ['毕业学校', '学校', '华中师范大学']]) {
    await app.tap(label)
    await app.type(`请输入${hint}`, text)
    await app.tap('确认')
  }
  await app.tap('简历用途')
  await app.tap('升学')
  // The draft is kept when the user leaves the page.
  await app.tap('返回')
  await app.tap('写得真好')
  await app.sees('升学')
  // Replaces the earlier purpose instead of adding to it: the staff later see just `#校招`.
  await app.tap('校招')
  await app.tap('下一步')
  await app.tap('隐藏公司信息')
  await app.tap('返回')
  await app.type('模板名称', '宋佳怡的电商简历模板')
  await app.tap('下一步')
  await app.tap('我已阅读并同意')
  // After a lost response, the request can still be changed.
  app.loseResponse('applyBigCowCv')
  await app.tap('提交')
  await app.sees('网络不给力')
  await app.tap('隐藏入学时间')
  await app.tap('提交')
  await app.at('pages/cv/index')
  // One record with both settings: the second request has updated the first one, which had arrived
  // although its response was lost.
  expect(app.services.store.records('sampleApplication').find()).toMatchObject([{ ifHideJobInfo: 1, ifHideEduTime: 1 }])
  const queue = app.services.desk.queues.find(({ title }) => title === '大牛简历申请')!
  // The staff see what was filled in, followed by a link to the resume. The name is still there at
  // this point, as it is replaced only in the published sample.
  expect(queue.waiting()).toMatchObject([{ title: '宋佳怡的电商简历模板', details: expect.stringMatching(/^电子商务 · 产品经理 · 华中师范大学 · #校招\n\/pages\/cv\/shareCv/) }])
  // Once the staff have approved the sample, other users can find it. It doesn't show the hidden details.
  queue.decide(1, '通过', '')
  expect(app.services.messages.records.first({ userId: app.user.id, title: '大牛简历已通过审核' })).toBeDefined()
  void openPage('/pages/packageA/mall/tmplMallSearch')
  await app.type('搜索', '电商简历模板')
  // The published title has 大牛同学 in place of the owner's name.
  await app.tap('大牛同学的电商简历模板')
  await app.sees('产品经理')
  await app.tap('校招')
  // The company was hidden in the form, so a general term takes its place. The school stays,
  // because only the dates of the education were hidden.
  await app.sees('某公司')
  await app.sees('华中师范大学')
  await app.sees('大牛同学在哪里读书')
  await app.misses('橙篮生鲜')
  await app.misses('宋佳怡')
})
