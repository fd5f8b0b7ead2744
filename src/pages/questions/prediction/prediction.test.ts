/*
 * Runs the whole app against its services and plays through question prediction: describing a
 * target, paying AI points, generating sets, answering questions and generating job descriptions.
 * Tests act through the page (`tap`, `type`, `sees`) and then compare the stored forms and the
 * service records. Most start with `opened`, which sets the balance, and those that need a
 * finished form continue with `describeTarget`. Pages opened with `void openPage` aren't awaited;
 * the next `sees`, `at`, `type` or poll waits for them.
 */
import { markAllBorrowed } from '@domain/resumes/borrowed'
import { findSample } from '@domain/resumes/samples'
import { jobs } from '@domain/tables/jobs'
import { expect, it } from 'vitest'
import { newTarget } from '@/common/questions/target'
import { openPage, restartAt } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'
import { newMock } from '../mock/mock'

/**
 * The balance decides what a test can do: a set costs 5 points, so 4 is too little, 5 pays for one
 * set and 14 for two.
 */
const opened = (aiPoints: number) => openApp('/pages/interview/aiIndex', {
  as: student,
  at: '2026-03-01T08:00:00',
  // The service is renamed to `ledger` because `aiPoints` is already the number passed to
  // `opened`.
  given({ aiPoints: ledger, resumes }, user) {
    ledger.add(user!, aiPoints, '测试')
    const { basic, sort, info } = findSample(785)!
    resumes.create(user!, { basic, sort, info }, { resumeName: '我的简历' })
  },
})

/**
 * Fills in the form from the start page up to the target, and ends where 生成面试题 can be tapped. The
 * first confirmation is made without a resume on purpose, to see that the form refuses to go on.
 */
async function describeTarget(app: Awaited<ReturnType<typeof openApp>>) {
  await app.tap('开始预测')
  await app.tap('确认，下一步')
  await app.sees('请先选择一份简历')
  await app.tap('我的简历')
  await app.tap('确认，下一步')
  await app.type('目标企业', '木棉出行')
  await app.tap('岗位名称')
  await app.type('期望岗位', '数据分析师')
  await app.tap('数据分析师')
  await app.tap('工作经验')
  await app.tap('在校生')
  await app.tap('岗位描述')
  await app.tap('试试AI生成描述')
  await app.sees('重新生成岗位描述')
  // The generated text mentions students because 在校生 was chosen as work experience before, so that
  // choice must precede the generation.
  expect(storage.get('describedJob')).toMatchObject({ text: expect.stringContaining('在校学生') })
  await app.tap('保存')
  await app.sees('面试目标')
}

// The list suggests 咖啡师 for the typed name. Saving without tapping the suggestion must keep 奶茶店店员.
it('a job keeps the name that the user types, even if there is a similar one in the list', async () => {
  const app = await opened(0)
  await app.tap('开始预测')
  await app.tap('我的简历')
  await app.tap('确认，下一步')
  await app.tap('岗位名称')
  await app.type('期望岗位', '奶茶店店员')
  await app.sees('咖啡师')
  await app.tap('保存')
  await app.at('pages/interview/aiStep2')
  await app.sees('奶茶店店员')
})

it('questions are predicted from a resume, and can be answered', async () => {
  const app = await opened(14)
  await describeTarget(app)
  await app.tap('生成面试题')
  // Must be set before the tap that sends the request. The server still does its work, and only
  // the reply is lost.
  app.loseResponse('generateInterviewV4')
  await app.tap('确定')
  await app.sees('网络不给力')
  // The questions were generated, although the response got lost. Trying again costs no further AI points.
  await app.tap('生成面试题')
  await app.at('pages/interview/aiResult')
  await app.sees('木棉出行 · 数据分析师')
  // 14 - 5 = 9. If the second attempt had been charged too, 4 would be left.
  expect(app.services.aiPoints.balance(app.user)).toBe(9)

  await app.tap('回答建议')
  await app.tap('写回答 +5 AI点数')
  // Three characters are too few, so the page stays open and the longer text can be typed into the
  // same field.
  await app.type('撰写的回答', '太短了')
  await app.tap('保存')
  await app.sees('回答内容太少了，再写一点吧!')
  await app.type('撰写的回答', '我先问清楚对方想知道什么，再去找数据。')
  await app.tap('保存')
  await app.tap('仅保存')
  await app.at('pages/interview/aiResult')
  await app.tap('查看回答')
  await app.sees('仅自己可见')

  // A private answer is still private after a change.
  await app.tap('编辑或删除回答')
  await app.tap('编辑回答')
  // The reload drops the state in memory, so the page must recover the answer by itself before it
  // is edited again.
  await app.reload()
  await app.tap('编辑或删除回答')
  await app.tap('编辑回答')
  await app.type('先自己答一遍', '我先问清楚对方想知道什么，再去找数据，最后回头核对。')
  await app.tap('提交回答')
  await app.tap('确定')
  await app.sees('回答已保存，仅自己可见')
  // Status 2 belongs to an answer that only its author sees. A count of 1 also shows that the edit
  // changed the existing record instead of adding one.
  expect(app.services.interviewReplies.records.count({ userId: app.user.id, status: 2 })).toBe(1)
})

it('a deleted resume is ignored by the next set, and by a mock interview', async () => {
  const app = await opened(15)
  await describeTarget(app)
  await app.tap('生成面试题')
  await app.tap('确定')
  await app.sees('换一批')
  const { resumes, store } = app.services
  const [{ id: chooseCvId }] = resumes.exceptOnline(app.user)
  // Here 0 marks the resume as deleted. The first set was already made from it, and the stored
  // form still refers to it.
  resumes.records.update(chooseCvId, { delFlag: 0 })
  await app.tap('换一批')
  // The new set is stored with resume 0 instead of the deleted id, so the request succeeds without
  // a resume.
  await expect.poll(() => store.records('interviewGenerateInfo').count({ userId: app.user.id, resumeId: 0 })).toBe(1)

  // The stored mock interview points to the deleted resume as well. After the restart only the two
  // resume fields are emptied, while the job name stays.
  storage.set('mockInterview', { ...newMock, jobName: '护士', interviewWorkYear: '在校生', interviewJobDescription: '值夜班', chooseCvId, chooseCvName: '我的简历' })
  void restartAt('/pages/mockInterview/index')
  await expect.poll(() => storage.get('mockInterview')).toMatchObject({ jobName: '护士', chooseCvId: '', chooseCvName: '' })
})

it('if the questions were never generated, there is a message and a way to try again', async () => {
  const app = await opened(5)
  await describeTarget(app)
  await app.tap('生成面试题')
  // The connection breaks between the two requests.
  const { fetch } = globalThis
  // Rejects just the request that starts the generation and passes the others on. Unlike with
  // `loseResponse`, the server never receives it, so the set exists but has no questions.
  globalThis.fetch = async (...args) => String(args[0]).includes('generateInterviewV4') ? Promise.reject(new TypeError('fetch failed')) : fetch(...args)
  await app.tap('确定')
  await app.sees('网络不给力')
  // Restored before the result page opens, because that page needs a working connection to find
  // out that nothing was generated.
  globalThis.fetch = fetch
  const { id: generateId } = app.services.store.records('interviewGenerateInfo').first({ userId: app.user.id })!
  void openPage('/pages/interview/aiLoading', { generateId })
  await app.at('pages/interview/aiResult')
  await app.sees('这套题没有开始生成')
  await app.reload()
  await app.tap('重新生成')
  await app.at('pages/interview/aiStep2')
  await app.sees('木棉出行')
})

// Trying again from the form would reuse the set whose response got lost. Once the set has been
// opened, 换一批 must create a second one, and 14 points cover both.
it('after a lost response, the set can be opened, and the next request creates another one', async () => {
  const app = await opened(14)
  await describeTarget(app)
  await app.tap('生成面试题')
  app.loseResponse('generateInterviewV4')
  await app.tap('确定')
  await app.sees('网络不给力')
  const sets = app.services.store.records('interviewGenerateInfo')
  void openPage('/pages/interview/aiResult', { generateId: sets.first({ userId: app.user.id })!.id })
  await app.tap('换一批')
  await expect.poll(() => sets.count({ userId: app.user.id })).toBe(2)
})

it('an answer that was written on another device is only replaced if the user agrees', async () => {
  const app = await opened(0)
  const { bank, interviewReplies, store } = app.services
  const { id: questionId, question } = bank.records.get(2)!
  // A predicted question is inserted directly and linked to question 2 of the bank, so that the
  // reply page opens without generating a set or spending points.
  const predicted = { userId: app.user.id, linkId: 1, question, suggest: '', companyName: '木棉出行', jobName: '', questionId }
  void openPage('/pages/interview/questionReply', { generateInterviewId: store.records('generatedInterview').insert(predicted).id })
  await app.type('撰写的回答', '我先问清楚对方想知道什么，再去找数据。')
  // Stored after the page was opened and the text typed, so the page learns of the other answer
  // only when it saves.
  interviewReplies.answer(app.user, bank.records.get(2)!, '另一台手机上写的，比这里的长得多。', { status: 2 })
  const save = async () => {
    await app.tap('保存')
    await app.tap('仅保存')
  }
  await save()
  await app.tap('用这里写的')
  // Choosing the local text doesn't overwrite anything yet. The other answer remains until the
  // user saves a second time.
  expect(interviewReplies.of(app.user, questionId)!.replyInfo).toContain('另一台手机')
  await save()
  await app.sees('回答保存成功！')
  expect(interviewReplies.of(app.user, questionId)!.replyInfo).toContain('我先问清楚')
})

it('users are only promised AI points if the answer will earn some', async () => {
  const app = await opened(0)
  const { bank, interviewReplies, store } = app.services
  // Opens the reply page for a question of the bank and types an answer, but leaves saving to the
  // caller. Waiting for the question first makes sure that the page has loaded it.
  const write = async (questionId: number) => {
    const { question } = bank.records.get(questionId)!
    const predicted = { userId: app.user.id, linkId: 1, question, suggest: '', companyName: '木棉出行', jobName: '', questionId }
    void openPage('/pages/interview/questionReply', { generateInterviewId: store.records('generatedInterview').insert(predicted).id })
    await app.sees(question)
    await app.type('撰写的回答', '我先问清楚对方想知道什么，再去找数据。')
  }
  // The user has got the points for an earlier answer, which was deleted.
  const { id } = interviewReplies.answer(app.user, bank.records.get(2)!, '先讲最难的那一步，再讲结果。')
  // `ifGiveIntegral: 1` records that the points were given. Removing the answer doesn't undo that,
  // so a new answer to question 2 is offered none.
  interviewReplies.remove(interviewReplies.records.update(id, { status: 1, ifGiveIntegral: 1 }))
  await write(2)
  await app.tap('保存')
  await app.sees('发布至社区')
  await app.misses('个AI点数')
  await app.tap('发布至社区')
  await app.sees('回答已提交审核')

  await write(3)
  // The question disappears from the bank while its page is open. Publishing must still save the
  // answer, but the message no longer says that it was submitted for checking.
  bank.records.remove({ id: 3 })
  await app.tap('保存')
  await app.tap('发布至社区')
  await app.sees('回答保存成功！')
})

// With 4 points, one less than the price, the store opens. Going back shows the company that was
// typed before, and nothing has been deducted.
it('without enough AI points the store opens, and the form keeps its content', async () => {
  const app = await opened(4)
  await describeTarget(app)
  await app.tap('生成面试题')
  await app.at('pages/user/member/aiPoint')
  await app.tap('返回')
  await app.sees('木棉出行')
  expect(app.services.aiPoints.balance(app.user)).toBe(4)

  // For a resume with only sample texts, an error is shown instead of the store.
  const { basic, sort, info } = findSample(785)!
  // The balance is still 4, so seeing the error instead of the store shows that the resume is
  // checked before the points.
  const { id: chooseCvId } = app.services.resumes.create(app.user, { basic, sort, info: markAllBorrowed(info) })
  storage.set('interviewGenerate', { ...storage.get('interviewGenerate'), chooseCvId })
  await restartAt('/pages/interview/aiStep2')
  await app.tap('生成面试题')
  await app.sees('还没有你自己的内容')
  await app.tap('去修改')
  await app.at('pages/cv/home')
})

const forms = ['interview/aiStepPost', 'interview/aiStepSchool', 'mockInterview/post']
it.each(forms)('a text pasted into %s survives a reload, and is returned to the form', async (page) => {
  const app = await opened(5)
  void openPage(`/pages/${page}`)
  // The field and the stored key follow from the page name: `aiStepSchool` has the school field,
  // and the other two have the job description.
  const field = page.endsWith('School') ? '请输入学校简介' : '粘贴面试岗位描述'
  await app.type(field, '会写SQL')
  await restartAt(`/pages/${page}`)
  await app.sees('会写SQL')
  if (!page.endsWith('School')) {
    await app.tap('试试AI生成描述')
    await app.sees('现有的描述会被替换')
    await app.tap('取消')
  }
  // The form is replaced by an empty target with a resume after the text was typed, so the text
  // checked below can only come from saving the page.
  storage.set('interviewGenerate', { ...newTarget, chooseCvId: app.services.resumes.exceptOnline(app.user)[0].id })
  await app.tap('保存')
  // For example, `mockInterview/post` saves `interviewJobDescription` in `mockInterview`, and
  // `interview/aiStepSchool` saves `interviewSchoolDescription` in `interviewGenerate`.
  const form = page.startsWith('mock') ? 'mockInterview' : 'interviewGenerate'
  await expect.poll(() => storage.get(form)).toMatchObject({ [page.endsWith('School') ? 'interviewSchoolDescription' : 'interviewJobDescription']: '会写SQL' })
})

it('a generated job description is offered to the staff as a template', async () => {
  const app = await opened(0)
  const job = jobs.find(({ nameThree }) => nameThree === '护士')!
  // An empty text makes the waiting page generate one for this job.
  storage.set('describedJob', { jobId: job.id, jobName: '护士', companyName: '', workYear: '在校生', text: '' })
  void openPage('/pages/interview/aiJobLoading')
  await expect.poll(() => app.services.store.records('jobDescription').first({ jobId: job.id }))
    .toMatchObject({ name: '护士(在校生)', content: expect.stringContaining('岗位职责'), state: 0 })
  // Reloading the waiting page doesn't generate a second job description.
  await app.reload()
  // The waiting page leaves the document when it is done. Counting the runs earlier could miss a
  // second one.
  await expect.poll(() => document.querySelector('[data-page="pages/interview/aiJobLoading"]')).toBeNull()
  expect(app.services.aiTasks.countRuns(app.user, 'jobDescription')).toBe(1)
  const { text, ...described } = storage.get('describedJob') || {}
  // Two parts mean that the heading occurs exactly once, so the reload didn't append a second
  // description.
  expect(text!.split('岗位职责')).toHaveLength(2)
  // Generating the same text again costs nothing, and a changed text is only replaced if the user agrees.
  storage.set('describedJob', { ...described, text: '只要白班' } as any)
  void openPage('/pages/interview/aiStepPost')
  await app.tap('重新生成岗位描述')
  await app.tap('确定')
  await expect.poll(() => storage.get('describedJob')).not.toMatchObject({ text: '只要白班' })
  // Without a job id and with a changed text, the page finds no other wording and puts the earlier
  // generated `text` back, still after a single run.
  storage.set('describedJob', { ...described, jobId: '', text: '只要白班' } as any)
  void openPage('/pages/interview/aiJobLoading')
  await app.sees('暂时没有别的写法')
  expect(storage.get('describedJob')).toMatchObject({ text })
  expect(app.services.aiTasks.countRuns(app.user, 'jobDescription')).toBe(1)
})

it('generating a text that was offered for free before costs nothing', async () => {
  const app = await opened(0)
  const job = jobs.find(({ nameThree }) => nameThree === '护士')!
  app.services.store.records('jobDescription').insert({ userId: 1, jobId: job.id, name: '护士(在校生)', content: '照顾病人', state: 1 })
  storage.set('describedJob', { jobId: job.id, jobName: '护士', companyName: '', workYear: '在校生', text: '' })
  void openPage('/pages/interview/aiStepPost')
  // The texts take turns: generated, template, generated again. Each round waits for its text
  // before the next tap, and none of the three counts as a run.
  for (const [button, text] of [['试试AI生成描述', '岗位职责'], ['重新生成岗位描述', '照顾病人'], ['重新生成岗位描述', '岗位职责']]) {
    await app.tap(button)
    await expect.poll(() => storage.get('describedJob')).toMatchObject({ text: expect.stringContaining(text) })
  }
  expect(app.services.aiTasks.countRuns(app.user, 'jobDescription')).toBe(0)
})

it('students see whether their school pays for the questions', async () => {
  const app = await openApp('/pages/interview/aiIndex', { as: student, given({ store }, user) {
    // Picks a school that has a right to this work and assigns one of its student records to the
    // user.
    const { schoolId } = store.records('schoolRight').first({ work: 'interviewQuestions' })!
    const { id } = store.records('schoolStudent').first({ schoolId })!
    store.records('schoolStudent').update(id, { userId: user!.id })
  } })
  await app.sees('开始预测（学校付费）')
  // Two uses exhaust what the school pays for, so the page, when opened again, shows the price of
  // 5 points.
  for (const _ of [1, 2])
    app.services.schoolRights.use(app.user, 'interviewQuestions')
  void openPage('/pages/interview/aiIndex')
  await app.sees('开始预测（5 AI点数）')
})
