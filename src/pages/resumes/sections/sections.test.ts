/*
 * Drives the app through its visible texts and compares the result with what the server's services
 * have stored. A typical test starts with `openEmptyResume`, opens a section, types and taps, and
 * then reads `list`. Connection trouble is simulated in between: `disconnect` and `reconnect` cut
 * the connection, `loseResponse` lets the server act while the app sees a failure, and
 * `delayResponses` holds answers back until the test releases them. The order of these calls
 * matters, because it decides whether a text reaches the server or stays a draft on the device.
 */
import type { SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { sectionEntries } from '@domain/resumes/sectionEntries'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, vi } from 'vitest'
import { openAdvice } from '@/common/resumes/aiCheck'
import { saveEntry } from '@/common/resumes/editedEntry'
import { openSection } from '@/common/resumes/openSection'
import { editedResume } from '@/common/resumes/resumeCache'
import { launch } from '@/platform/launch'
import { closeAndBack, openPage, reloadPage, restartAt } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'
import { editors } from './editors'

/**
 * Starts the app as a student who has one empty resume, which is English if `lang` is 1. `id` is
 * filled in by the `given` callback, and the helpers read it when they are called.
 */
async function openEmptyResume(lang: 0 | 1 = 0) {
  let id = 0
  const app = await openApp('/pages/my/my', { as: student, given: ({ resumes }, user) => id = resumes.create(user!, emptySource(lang), { lang }).id })
  // Reads the records again on each call, so assertions see what the server has saved by then and
  // not what the app believes.
  const stored = () => app.services.resumes.whole(app.services.resumes.records.get(id)!)
  // Finds the first row of that section, so it can't reach a second custom section. The result
  // isn't awaited; tests wait for the texts of the opened page instead.
  const open = (section: SectionKey) =>
    void openSection(stored(), stored().sort.find(row => row.resumeModule === section)!)
  // Opens the section the way a check of the resume does, with a single piece of advice at index
  // 0.
  const openWithAdvice = (section: SectionKey, advice: string) =>
    void openAdvice(stored(), {
      id: '',
      module: 'detail',
      moduleName: '',
      checkAdviceList: [{ id: 1, points: 1, advice, section }],
    }, 0)
  // The type parameter keeps the section's own entry type, so assertions can use its fields
  // without casts.
  const list = <Key extends SectionKey>(section: Key) => sectionEntries(stored(), section)
  return { ...app, id, stored, open, openWithAdvice, list }
}

// An empty section opens the form for a new entry at once, so there is no tap on 添加经历 here. Tests
// whose section already has entries start from the list.
it('a new internship isn\'t lost if the connection fails while saving', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.tap('保存')
  await app.sees('请完善经历信息')
  await app.type('公司全称', '星河科技')
  await app.tap('结束时间')
  await app.tap('至今')
  await app.tap('确认')

  // From here on saving has to fail visibly and keep the form open. Leaving must then ask first,
  // because the server has nothing of the entry yet.
  app.disconnect()
  await app.tap('保存')
  await app.sees('网络不给力')
  await app.at('pages/packageA/practice/editDetail')
  // Not awaited, because leaving raises a question that the following lines have to answer.
  void closeAndBack()
  await app.sees('还没有保存成功')
  await app.tap('先离开')
  await app.at('pages/my/my')

  app.reconnect()
  // The section is still empty on the server, so this opens a new entry again, and the company
  // name can only come from the draft.
  app.open('practice')
  await app.sees('已恢复上次未保存的内容')
  await app.sees('星河科技')
  await app.tap('工作内容')
  // The assistant already knows what was just typed.
  await app.tap('AI助手')
  await app.tap('AI帮写')
  await app.sees('星河科技')
  await app.tap('返回')
  await app.tap('工作内容')
  await app.tap('使用案例')
  await app.sees('已使用')
  await app.tap('保存')
  await app.at('pages/packageA/practice/editDetail')
  // Simulates a reload.
  await reloadPage(visiblePage.value!)
  // The form was just reloaded, so it must have found its entry again before it saves. Otherwise
  // the copied example would be lost or a second entry would appear.
  await app.tap('保存')
  await app.at('pages/packageA/practice/editModule')
  await app.sees('星河科技')
  await app.sees('至今')
  // A copied example is still marked as one.
  await app.sees('示例')
  // `toMatchObject` also compares the length of an array, so a duplicate entry would fail here.
  // `ifNow: 1` is what choosing 至今 has stored, and the list item comes from the copied example.
  expect(app.list('practice')).toMatchObject([{ companyName: '星河科技', ifNow: 1, jobDescription: expect.stringContaining('<li>') }])
})

it('the assistant knows a new entry that was saved while its text was open', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.type('公司全称', '星河科技')
  // Each element of `late` is a function that lets one held response arrive. The server has
  // handled the request by then; just the answer is outstanding.
  const late = app.delayResponses('addPracticeExperience')
  await app.tap('工作内容')
  await app.at('pages/packageA/practice/editDescribe')
  // The request has to be on its way before its answer can be released, or `late[0]` would be
  // undefined.
  await expect.poll(() => late.length).toBe(1)
  app.delayResponses('')
  late[0]()
  // Filters by value because a key can remain whose draft is gone. Once no draft is left, the
  // assistant has to take the company from the saved entry, which is the point of this test.
  await expect.poll(() => storage.keys<`draft.${string}`>('draft.').filter(key => storage.get(key))).toEqual([])
  await app.tap('AI助手')
  await app.tap('AI帮写')
  await app.sees('请写一段工作经历的描述\n公司：星河科技\n我做过的事：')
})

it('the assistant knows the company that another device has changed', async () => {
  const app = await openEmptyResume()
  const { entries } = app.services.resumes
  // In these records, `delFlag` is 1 for an entry that exists and 0 for a deleted one. `sort`
  // gives its place in the list.
  const { id } = entries.insert({ resumeId: app.id, section: 'practice', companyName: '旧公司', sort: 1, delFlag: 1 })
  app.open('practice')
  await app.sees('旧公司')
  // The page has loaded the resume by now.
  await new Promise(done => setTimeout(done, 100))
  // Writes to the server's records directly, as another device would. The app isn't told, so its
  // own copy still says 旧公司.
  entries.update(id, { companyName: '星河科技', jobDescription: '<p>整理数据</p>' })
  // The address names the entry as section and id, joined by a hyphen. The assistant must use the
  // company loaded for this page and not the older copy.
  void openPage('/pages/packageA/practice/editDescribe', { resumeId: app.id, entry: `practice-${id}` })
  await app.sees('整理数据')
  await app.tap('AI助手')
  await app.at('pages/packageA/basic/aiOptimize')
  // The assistant's data has one field for the name of whatever is described, so the company of an
  // internship is found under `projectName`.
  expect(storage.get('aiWritingInfo')).toMatchObject({ projectName: '星河科技' })
})

it('a draft after a lost response belongs to the saved entry, not to the next new one', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.type('公司全称', '星河科技')
  // The server stores the entry, but the app is told that saving failed. It must work out later
  // that this entry exists.
  app.loseResponse('updatePracticeExperience')
  await app.tap('保存')
  await app.sees('网络不给力')
  app.disconnect()
  // Typed after the connection was cut, so this longer name exists solely as a draft on the
  // device.
  await app.type('公司全称', '星河科技有限公司')
  void closeAndBack()
  await app.tap('先离开')
  app.reconnect()
  app.open('practice')
  // A form for a new entry must not pick up that draft, since it belongs to the entry that was
  // saved.
  await app.tap('添加经历')
  await app.misses('已恢复上次未保存的内容')
  void closeAndBack()
  // The list shows the name the server knows, while the form behind it shows the longer one from
  // the draft.
  await app.tap('星河科技')
  await app.sees('星河科技有限公司')
  await app.tap('保存')
  await app.at('pages/packageA/practice/editModule')
  expect(app.list('practice')).toMatchObject([{ companyName: '星河科技有限公司' }])
})

it('a lost response doesn\'t duplicate a new entry, even if the resume can\'t be reloaded', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.type('公司全称', '药房')
  app.loseResponse('updatePracticeExperience')
  await app.tap('保存')
  await app.sees('网络不给力')
  // Cut right after the lost response, so the app gets no chance to learn from the server that 药房
  // was stored. The draft therefore still counts as a new entry.
  app.disconnect()
  void closeAndBack()
  await app.tap('先离开')
  await app.at('pages/my/my')
  void openPage('/pages/packageA/practice/editModule')
  await app.tap('添加经历')
  await app.sees('已恢复上次未保存的内容')
  app.reconnect()
  // Sends the same new entry a second time. The server has it already, so this must end up in the
  // existing record instead of adding another 药房.
  await app.tap('保存')
  await app.at('pages/packageA/practice/editModule')
  expect(app.list('practice')).toMatchObject([{ companyName: '药房' }])
})

it('the draft of a saved entry whose response got lost isn\'t offered for a new one', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.type('公司全称', '药房')
  app.loseResponse('updatePracticeExperience')
  await app.tap('保存')
  await app.sees('网络不给力')
  await app.reload()
  await app.sees('药房')
  // Empty drafts show that the app has matched the reloaded form with the stored entry. The name
  // typed next is a change to that entry and no longer a new one.
  await expect.poll(() => storage.keys<`draft.${string}`>('draft.').filter(key => storage.get(key))).toEqual([])
  app.disconnect()
  await app.type('公司全称', '药房二店')
  void closeAndBack()
  await app.tap('先离开')
  await app.at('pages/my/my')
  void openPage('/pages/packageA/practice/editModule')
  await app.tap('添加经历')
  // Waits for the form first. The text checked next is absent from the list as well, so without
  // this line the check could pass before the form is open.
  await app.at('pages/packageA/practice/editDetail')
  await app.misses('用哪一份')
  void closeAndBack()
  // The counterpart to the check above: the offline change must turn up at the entry that it was
  // made to.
  await app.tap('药房')
  await app.sees('药房二店')
})

// Differs from the test before in that nothing but the text was filled in. Such an entry has no
// name to be recognized by in the list, so its draft has to come back when the user adds an entry.
it('the draft of a text whose response got lost continues in the next new entry', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.tap('工作内容')
  await app.type('输入工作经历...', '理货')
  app.loseResponse('updatePracticeExperience')
  await app.tap('保存')
  await app.sees('网络不给力')
  await app.reload()
  await expect.poll(() => storage.keys<`draft.${string}`>('draft.').filter(key => storage.get(key))).toEqual([])
  app.disconnect()
  await app.type('输入工作经历...', '理货、收银')
  // Starts over at the list, so the address no longer tells which entry was being edited.
  void restartAt('/pages/packageA/practice/editModule')
  await app.tap('添加经历')
  await app.sees('理货、收银')
  app.reconnect()
  await app.tap('保存')
  await app.at('pages/packageA/practice/editModule')
  // One entry is expected, so the longer text has replaced the text 理货 whose response got lost.
  // Plain typed text is stored as a paragraph.
  expect(app.list('practice')).toMatchObject([{ jobDescription: '<p>理货、收银</p>' }])
})

it('text that is typed during a slow request is saved, too', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.type('公司全称', '药')
  const late = app.delayResponses('updatePracticeExperience')
  // This request carries 药. The name becomes 药房 while the answer is held back, so the app has to
  // notice the difference when the answer arrives and save again before it returns to the list.
  await app.tap('保存')
  await expect.poll(() => late.length).toBe(1)
  await app.type('公司全称', '药房')
  app.delayResponses('')
  late[0]()
  await app.at('pages/packageA/practice/editModule')
  expect(app.list('practice')).toMatchObject([{ companyName: '药房' }])
})

it('leaving during a slow request doesn\'t change another entry', async () => {
  const app = await openEmptyResume()
  // 诊所 has its own department, so it would show if the department typed for 药房 were written to the
  // wrong entry.
  app.services.resumes.entries.insert({ resumeId: app.id, section: 'practice', companyName: '诊所', bumenName: '内科', sort: 1, delFlag: 1 })
  app.open('practice')
  await app.tap('添加经历')
  await app.type('公司全称', '药房')
  const late = app.delayResponses('updatePracticeExperience')
  await app.tap('保存')
  await expect.poll(() => late.length).toBe(1)
  // Typed after the request was sent, so 门店部 isn't part of it and needs a second request once the
  // first is answered.
  await app.type('选填', '门店部')
  // Replaces just these two functions, so that a long wait passes at once. `shouldAdvanceTime`
  // keeps the fake clock moving with the real one, without which helpers that wait by polling
  // could hang.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  void closeAndBack()
  // The held response keeps the app waiting. Ten seconds are enough for it to give up and ask
  // whether to leave.
  await vi.advanceTimersByTimeAsync(10_000)
  await app.tap('先离开')
  vi.useRealTimers()
  // Another entry is open when the answer for 药房 arrives. Code that applies the answer to whatever
  // is being edited would mix the two.
  await app.tap('诊所')
  await app.at('pages/packageA/practice/editDetail')
  app.delayResponses('')
  late[0]()
  // Polls, because the second request with the department is sent after the answer. Both entries
  // must keep their own name and department.
  await expect.poll(() => app.list('practice'))
    .toMatchObject([{ companyName: '诊所', bumenName: '内科' }, { companyName: '药房', bumenName: '门店部' }])
})

it('text that is typed during a timeout is saved later, and leaves no draft for a new entry', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.type('公司全称', '药')
  const late = app.delayResponses('updatePracticeExperience')
  await app.tap('保存')
  await expect.poll(() => late.length).toBe(1)
  await app.type('公司全称', '药房')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  // A second tap while the first request is still unanswered. It must neither add an entry nor
  // hide that the newer name hasn't been saved.
  await app.tap('保存')
  await vi.advanceTimersByTimeAsync(10_000)
  await app.sees('网络不给力')
  vi.useRealTimers()
  app.delayResponses('')
  // Releases whatever has been held so far, since more than one request may have been sent by now.
  late.forEach(come => come())
  await app.at('pages/packageA/practice/editModule')
  await expect.poll(() => app.list('practice')).toMatchObject([{ companyName: '药房' }])
  // Checks the copy on the device, too. It has to agree with the server, or pages that read it
  // would show the shorter name.
  expect(editedResume().info[0].practice).toMatchObject([{ companyName: '药房' }])
  // A draft left over here would be offered the next time the user adds an entry.
  await expect.poll(() => storage.keys<`draft.${string}`>('draft.').filter(key => storage.get(key))).toEqual([])
})

it('an older text that arrives late doesn\'t replace a newer one', async () => {
  const app = await openEmptyResume()
  app.open('practice')
  await app.type('公司全称', '药房')
  // The new entry is stored when its text is opened. That request is held and released first, so
  // that the test deals with the two requests for the text alone.
  const begun = app.delayResponses('addPracticeExperience')
  await app.tap('工作内容')
  await app.type('输入工作经历...', '<p>理货</p>')
  app.delayResponses('')
  begun.forEach(come => come())
  const { fetch } = globalThis
  const older: (() => void)[] = []
  // Delays the request on its way to the server, whereas `delayResponses` holds the answer. This
  // lets the server receive two texts in the wrong order.
  globalThis.fetch = async (input, init) => {
    // The older body contains `理货<`, because the closing tag follows directly. In the newer one 理货
    // is followed by 、, so it passes without waiting.
    if (String(init?.body).includes('理货<'))
      await new Promise<void>(arrive => older.push(arrive))
    return fetch(input, init)
  }
  await app.tap('保存')
  await expect.poll(() => older.length).toBe(1)
  await app.type('输入工作经历...', '<p>理货、收银</p>')
  await app.tap('保存')
  // The older text reaches the server after 保存 was tapped for the newer one. The server must end
  // up with 理货、收银 nevertheless.
  older.forEach(arrive => arrive())
  await app.at('pages/packageA/practice/editDetail')
  expect(app.list('practice')).toMatchObject([{ jobDescription: '<p>理货、收银</p>' }])
})

it('an entry can\'t end before it starts, and its draft is kept', async () => {
  const app = await openEmptyResume()
  // There is an end but no start. Confirming the picker for the start sets the current month,
  // which is later than 2020-01, so the order of the dates is wrong.
  const given = { projectName: '甲项目', endTime: '2020-01', sort: 1, delFlag: 1 } as const
  app.services.resumes.entries.insert({ resumeId: app.id, section: 'project', ...given })
  app.open('project')
  await app.tap('甲项目')
  // The default is the current month.
  await app.tap('开始时间')
  await app.tap('确认')
  await app.type('项目名称', '乙项目')
  await app.tap('保存')
  await app.sees('结束时间早于开始时间')
  void closeAndBack()
  await app.tap('先离开')
  // The refused values must not have reached the server: neither the start date nor the new name
  // 乙项目 is stored.
  expect(app.list('project')).toMatchObject([given])
  await app.tap('甲项目')
  await app.sees('已恢复上次未保存的内容')
  // Confirming the picker without a choice has to give an end that isn't before the start, since
  // saving succeeds afterwards.
  await app.tap('结束时间')
  await app.tap('确认')
  await app.tap('保存')
  await app.at('pages/packageA/project/editModule')
  expect(app.list('project')).toMatchObject([{ projectName: '乙项目' }])
})

it('saved entries are shown in the resume, even if that can\'t be reloaded', async () => {
  const app = await openEmptyResume()
  app.services.resumes.entries.insert({ resumeId: app.id, section: 'practice', companyName: '诊所', sort: 1, delFlag: 1 })
  void openPage('/pages/cv/home', { cvId: app.id })
  await app.tap('诊所')
  await app.type('公司全称', '市一医院')
  // With the answers to this request lost, the new name can reach the page of the resume only
  // through the copy that the device keeps and updates itself.
  app.loseResponse('getCvInfo', 99)
  await app.tap('保存')
  await app.at('pages/cv/home')
  await app.sees('市一医院')

  // The same for an added entry: the list has to show 药房 although it can't load the resume again.
  void openPage('/pages/packageA/practice/editModule')
  await app.tap('添加经历')
  await app.type('公司全称', '药房')
  await app.tap('保存')
  await app.at('pages/packageA/practice/editModule')
  await app.sees('药房')
})

it('a late response doesn\'t change the entry that is being edited since', async () => {
  const app = await openEmptyResume()
  // 甲项目 gets `sort` 1 and 乙项目 gets 2, so the first one is at index 0 of the section further down.
  const [one, other] = ['甲项目', '乙项目'].map((projectName, index) =>
    app.services.resumes.entries.insert({ resumeId: app.id, section: 'project', projectName, sort: index + 1, delFlag: 1 }))
  const open = ({ id }: SectionEntry) =>
    void openSection(app.stored(), app.stored().sort.find(row => row.resumeModule === 'project')!, { itemId: id })
  open(one)
  await app.type('项目名称', '丙项目')
  const late = app.delayResponses('updateProjectExperience')
  await app.tap('保存')
  await expect.poll(() => late.length).toBe(1)
  open(other)
  await app.sees('乙项目')
  late[0]()
  // The late answer still has to update the first entry in the device's copy. Waiting for that
  // also proves that the answer was processed before the next check.
  await expect.poll(() => editedResume().info[0].project[0].projectName).toBe('丙项目')
  // The form of the second entry is on top and must not have taken over the name from the answer.
  await app.sees('乙项目')
})

it('an entry opens its own text, even after a reload and after another entry was edited', async () => {
  const app = await openEmptyResume()
  const [one, other] = ['甲项目', '乙项目'].map((projectName, index) => app.services.resumes.entries
    .insert({ resumeId: app.id, section: 'project', projectName, projectDescription: `<p>做了${projectName}</p>`, sort: index + 1, delFlag: 1 }))
  // Both pages are opened from the same row. What tells them apart is `itemId`, and the text
  // differs for each entry, so a mix-up is visible.
  const row = app.stored().sort.find(row => row.resumeModule === 'project')!
  async function open({ id, projectName }: Partial<SectionEntry>) {
    void openSection(app.stored(), row, { itemId: id })
    await app.sees(`做了${projectName}`)
  }
  await open(one)
  await open(other)
  // The browser reloads both pages.
  await app.reload()
  await app.sees('做了乙项目')
  // The page below was reloaded as well. It has to find its entry by its own address, because the
  // entry edited last is the other one.
  await closeAndBack()
  await app.sees('做了甲项目')
  await open(other)
  // While the second entry is open, the text of the first one is changed on this device, too.
  await saveEntry('project', { ...one }, { projectDescription: '<p>做好了甲项目</p>' })
  await closeAndBack()
  await app.reload()
  await app.sees('做好了甲项目')
  await app.tap('项目内容')
  // Reads the editor itself. The form's preview could be up to date while the editor still starts
  // with the older text.
  await expect.poll(() => document.querySelector('[contenteditable=true]')?.textContent).toBe('做好了甲项目')
})

it('the address is enough to edit an entry, its text or a skill', async () => {
  const app = await openEmptyResume()
  const { entries, skills } = app.services.resumes
  // Takes the second of two entries. A page that ignored the id and fell back to the first one
  // would show 甲 and fail.
  const [, { id: project }] = ['甲', '乙'].map((name, index) => entries.insert({
    resumeId: app.id,
    section: 'project',
    projectName: `${name}项目`,
    projectDescription: `<p>做了${name}</p>`,
    sort: index + 1,
    delFlag: 1,
  }))
  const [, { id: mainId }] = app.list('skillOrCert')
  const skill = skills.insert({ mainId, name: 'CET-6', describe: '', sort: 1 })
  // Each row gives a page, the query that names what to edit, and a text that must appear. The
  // last row names just the group, and the skill in it has to be shown.
  for (const [page, query, text] of [
    ['project/editDetail', { entryId: project }, '乙项目'],
    ['project/editDescribe', { entryId: project }, '做了乙'],
    ['skillOrCert/editSkillOrCertDetail', { id: skill.id }, 'CET-6'],
    ['skillOrCert/editSkillOrCertDetail', { groupId: mainId }, 'CET-6'],
  ] as const) {
    // Removes what the device remembers about the resume and the item opened last, so that the
    // address is the only source left. It has to happen before each restart, as the previous page
    // may have stored both again.
    storage.remove('resume', 'currentModuleItem')
    void restartAt(`/pages/packageA/${page}`, { resumeId: app.id, ...query })
    await app.sees(text)
  }
})

it('a page still edits the same resume after another one was opened and the browser has reloaded', async () => {
  const app = await openEmptyResume()
  app.services.resumes.entries.insert({ resumeId: app.id, section: 'project', projectName: '甲项目', sort: 1, delFlag: 1 })
  const other = app.services.resumes.create(app.user, emptySource(0), { lang: 0 })
  // Puts the first resume in place as the current one before the page opens, so the page starts
  // with that.
  storage.set('resume', app.stored())
  void openPage('/pages/packageA/project/editModule')
  await app.sees('甲项目')
  // Makes the other, empty resume the current one while the page stays open. After the reload, a
  // page that relied on this key would show no entries.
  storage.set('resume', app.services.resumes.whole(other))
  await app.reload()
  await app.sees('甲项目')
})

it('a text isn\'t lost if its entry is deleted on another device before the browser reloads', async () => {
  const app = await openEmptyResume()
  const { entries } = app.services.resumes
  const { id } = entries.insert({ resumeId: app.id, section: 'project', projectName: '甲项目', projectDescription: '<p>旧的</p>', sort: 1, delFlag: 1 })
  app.open('project')
  await app.tap('甲项目')
  await app.tap('项目内容')
  await app.type('输入项目经历...', '<p>新的</p>')
  // Marks the entry as deleted on the server while its text is still being edited here.
  entries.update(id, { delFlag: 0 })
  // The device's copy no longer contains the entry either, so after the reload the typed text can
  // only come from the draft.
  storage.set('resume', app.stored())
  await app.reload()
  await app.sees('新的')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  await app.tap('保存')
  await app.at('pages/packageA/project/editModule')
  // The name is expected as well, although just the text was typed on this device. Saving must
  // bring back the whole entry and not a nameless one with the text.
  expect(app.list('project')).toMatchObject([{ projectName: '甲项目', projectDescription: '<p>新的</p>' }])
})

it('a draft that is the same as the saved text is removed', async () => {
  const app = await openEmptyResume()
  const projectDescription = '<p>做了甲项目</p>'
  const { id } = app.services.resumes.entries.insert({ resumeId: app.id, section: 'project', projectDescription, sort: 1, delFlag: 1 })
  // Drafts of a text have their own key, made of section, id and `-text`. This one has the same
  // content as the stored entry, so there is nothing to restore.
  storage.set(`draft.project-${id}-text`, { html: projectDescription })
  void openSection(app.stored(), app.stored().sort.find(row => row.resumeModule === 'project')!, { itemId: id })
  await app.sees('做了甲项目')
  // Nothing is typed in this test, so the draft must go because it was compared with the saved
  // text.
  await expect.poll(() => storage.get(`draft.project-${id}-text`)).toBe('')
})

it('entries are sorted and deleted, and restored if the connection fails', async () => {
  const app = await openEmptyResume()
  for (const [index, projectName] of ['甲项目', '乙项目'].entries())
    app.services.resumes.entries.insert({ resumeId: app.id, section: 'project', projectName, sort: index + 1, delFlag: 1 })
  // Joins the trimmed texts of the list items in the order of the page, so the two entries become
  // one string such as 乙项目甲项目.
  const order = () => [...document.querySelectorAll('[data-page] li')].map(item => item.textContent!.trim()).join('')
  app.open('project')
  // The server swaps the entries but its answer is lost. The app must not report an error, and a
  // repeated request must not swap them back.
  app.loseResponse('updateMoveProjectExperience', 1)
  await app.tap('上移乙项目')
  await vi.waitFor(() => expect(app.list('project').map(item => item.projectName)).toEqual(['乙项目', '甲项目']))
  await app.misses('网络不给力')
  expect(order()).toBe('乙项目甲项目')

  app.disconnect()
  await app.tap('上移甲项目')
  await app.sees('网络不给力')
  // The swap is shown before the request is answered. When the request fails, the earlier order
  // has to return.
  expect(order()).toBe('乙项目甲项目')

  app.reconnect()
  await app.tap('删除乙项目')
  await app.tap('确定')
  await app.misses('乙项目')
  // `misses` sees the list on the page, which changes before the server answers. This waits until
  // the server has deleted the entry, too.
  await vi.waitFor(() => expect(app.list('project').map(item => item.projectName)).toEqual(['甲项目']))
})

it('a late response to a deletion doesn\'t hide entries that were added since', async () => {
  const app = await openEmptyResume()
  for (const [index, projectName] of ['甲项目', '乙项目'].entries())
    app.services.resumes.entries.insert({ resumeId: app.id, section: 'project', projectName, sort: index + 1, delFlag: 1 })
  app.open('project')
  // Deleting uses the same request as saving, so this name holds back the answer to the deletion.
  const late = app.delayResponses('updateProjectExperience')
  await app.tap('删除甲项目')
  await app.tap('确定')
  await expect.poll(() => late.length).toBe(1)
  app.delayResponses('')
  // A new entry is saved while the deletion is still unanswered. The list that was remembered when
  // deleting doesn't contain it.
  await app.tap('添加经历')
  await app.type('项目名称', '丙项目')
  await app.tap('保存')
  await app.sees('丙项目')
  late[0]()
  // Gives the late answer time to take effect. 丙项目 is already visible, so an immediate check would
  // pass even if the answer were about to remove it.
  await new Promise(heard => setTimeout(heard, 100))
  await app.sees('丙项目')
  await app.misses('甲项目')
})

it('a rank in class is kept when other fields of a school change', async () => {
  const app = await openEmptyResume()
  // Zero is a real value for `rankingType`, as it is for the `educationBackground` chosen below.
  // Treating zero as empty would drop both when the form is saved.
  const rank = { rankingType: 0, my: '5', total: '120' }
  app.services.resumes.entries.insert({ resumeId: app.id, section: 'education', schoolName: '武汉大学', ...rank, sort: 1, delFlag: 1 })
  app.open('education')
  await app.sees('排名: 5/120')
  await app.tap('武汉大学')
  // 选填 is the placeholder of the field for the college in this section, so this changes
  // `collegeName`.
  await app.type('选填', '经管学院')
  await app.tap('学历')
  await app.tap('初中及以下')
  await app.tap('确认')
  await app.tap('保存')
  await app.at('pages/packageA/education/editModule')
  expect(app.list('education')).toMatchObject([{ collegeName: '经管学院', educationBackground: 0, ...rank }])
})

it.each([
  ['本科', 4, '2026-06'],
  ['大专', 3, '2025-06'],
])('an ongoing school gets the chosen end date: %s', async (_, educationBackground, endTime) => {
  // With the start 2022-09, the picker is expected to propose June four years later for 本科, which
  // is 2026-06, and three years later for 大专, which is 2025-06.
  const app = await openEmptyResume()
  const item = { schoolName: '武汉大学', educationBackground, startTime: '2022-09', ifNow: 1, sort: 1, delFlag: 1 } as const
  app.services.resumes.entries.insert({ resumeId: app.id, section: 'education', ...item })
  app.open('education')
  await app.tap('武汉大学')
  await app.tap('毕业时间')
  // Confirms the proposed date without changing it. Choosing an end also has to turn `ifNow` from
  // 1 to 0, or the entry would still say 至今.
  await app.tap('确认')
  await app.tap('保存')
  await app.at('pages/packageA/education/editModule')
  await app.misses('至今')
  expect(app.list('education')).toMatchObject([{ endTime, ifNow: 0 }])
})

it.each([
  ['practice', 'companyName'],
  ['project', 'projectName'],
] as const)('the picker for the end date of a %s starts at its start date', async (section, name) => {
  const app = await openEmptyResume()
  // `name` is a computed key, because the field that holds the title differs between the two
  // sections.
  app.services.resumes.entries.insert({ resumeId: app.id, section, [name]: '校园拼单', startTime: '2023-03', sort: 1, delFlag: 1 })
  app.open(section)
  await app.tap('校园拼单')
  await app.tap('结束时间')
  await app.tap('确认')
  // `textContent` joins the label and the value without a space. The value 2023-03 is displayed as
  // 2023.03.
  await expect.poll(() => document.body.textContent).toContain('结束时间2023.03')
})

it('deleting an example with the user\'s own text needs a confirmation', async () => {
  const app = await openEmptyResume()
  const example = '<p>例句</p>'
  // `borrowed` marks the entry as an example, and `borrowedText` keeps the copied text. The two
  // descriptions are the same at first, so the user has written nothing yet.
  app.services.resumes.entries.insert({
    resumeId: app.id,
    section: 'project',
    projectName: '例子',
    projectDescription: example,
    borrowedText: example,
    borrowed: 1,
    sort: 1,
    delFlag: 1,
  })
  app.open('project')
  await app.tap('例子')
  await app.tap('项目内容')
  await app.type('输入项目经历...', '<p>自己写的</p>')
  await app.tap('保存')
  await app.at('pages/packageA/project/editDetail')
  // The entry still counts as an example, but it now contains the user's own sentence. Deleting it
  // therefore has to ask first.
  await app.tap('删除这条示例')
  await app.sees('确认删除此模块')
  await app.tap('取消')
  await app.type('项目名称', '我的项目')
  await app.tap('项目内容')
  await app.tap('返回')
  // After both the name and the text are the user's own, the entry is no longer an example and the
  // button must disappear.
  await app.misses('删除这条示例')
  // A text that was deleted by mistake isn't saved when going back.
  await app.tap('项目内容')
  await app.type('输入项目经历...', '')
  await app.tap('返回')
  await app.sees('自己写的')
  expect(app.list('project')).toMatchObject([{ projectName: '我的项目', projectDescription: '<p>自己写的</p>' }])
})

it.each([
  ['保存', '用别处改的'],
  ['删除这条示例', '取消'],
])('an example that was changed on another device isn\'t lost after %s', async (button, answer) => {
  // The first case tries to overwrite the other device's version and then chooses that version.
  // The second tries to delete the entry and cancels. Both must leave the server's entry as the
  // other device wrote it.
  const app = await openEmptyResume()
  const { entries } = app.services.resumes
  const { id } = entries.insert({ resumeId: app.id, section: 'project', projectName: '例子', borrowed: 1, sort: 1, delFlag: 1 })
  app.open('project')
  await app.tap('例子')
  await app.sees('删除这条示例')
  // Saving needs a change of its own to conflict with the other device. For deleting, an untouched
  // example is enough.
  if (button === '保存')
    await app.type('项目名称', '市集')
  // The page has loaded the entry by now.
  await new Promise(done => setTimeout(done, 100))
  const own = { projectName: '旧书市集', roleInProject: '发起人' }
  // `borrowed` becomes 0, so for the server this is the user's own entry, while the open page
  // still takes it for an example.
  entries.update(id, { ...own, borrowed: 0 })
  await app.tap(button)
  await app.tap(answer)
  // Waits until the question is closed, so that the entry is compared after the answer was
  // handled.
  await app.misses(answer)
  expect(app.list('project')).toMatchObject([own])
})

it('a certificate is added to an English resume, and shown in the list', async () => {
  const app = await openEmptyResume(1)
  app.open('cert')
  // Fills in the optional field alone. An entry isn't complete without the name, so the next tap
  // must be refused.
  await app.type('选填，部分模板会显示', 'top 1%')
  await app.tap('保存')
  await app.sees('请输入证书名称')
  await app.type('证书或奖项名称', 'CET-6')
  await app.tap('保存')
  await app.sees('保存成功')
  // 保存 stays on the form, whereas 完成 goes back to the list.
  await app.at('pages/packageA/cert/editCertDetail')
  await app.tap('完成')
  await app.at('pages/packageA/cert/editCert')
  // The list shows the description in parentheses after the name.
  await app.sees('CET-6(top 1%)')
  // The section's own row must count as existing, too, and not just the certificate in it.
  expect(app.stored().sort.find(row => row.resumeModule === 'cert')).toMatchObject({ delFlag: 1 })

  // An external link contains the ids of the resume and the certificate.
  storage.remove('resume')
  void openPage('/pages/packageA/cert/editCertDetail', { operation: 'edit', id: app.list('cert')[0].id, resumeId: app.id })
  await app.type('证书或奖项名称', 'CET-4')
  await app.tap('完成')
  await app.sees('CET-4(top 1%)')

  // If the certificate doesn't exist, a new one is added instead of changing the last one.
  void openPage('/pages/packageA/cert/editCertDetail', { operation: 'edit', id: 404, resumeId: app.id })
  await app.type('证书或奖项名称', 'TEM-8')
  await app.tap('完成')
  await app.sees('TEM-8')
  // The certificate that existed before must be unchanged beside the new one.
  await app.sees('CET-4(top 1%)')
})

it('the title of an English thesis isn\'t cut off', async () => {
  const app = await openEmptyResume(1)
  // The title has 110 characters, so a shorter limit in the input or on the server would show up
  // in the comparison.
  const researchName = 'HPV Vaccine Hesitancy among Migrant Mothers in Northern England: An Explanatory Sequential Mixed-Methods Study'
  app.open('research')
  await app.type('课题或论文题目', researchName)
  await app.tap('保存')
  await app.at('pages/packageA/research/editModule')
  expect(app.list('research')).toMatchObject([{ researchName }])
})

it('each of several custom sections gets its own entries', async () => {
  const app = await openEmptyResume()
  const [first] = app.stored().sort.filter(row => row.resumeModule === 'custom')
  const second = app.services.resumes.sections.insert({ resumeId: app.id, resumeModule: 'custom', customModuleName: '海外经历', sort: 20, delFlag: 1 })
  // Custom sections share the key `custom`. What assigns an entry to one of them is
  // `customModuleId`, here the id of the first.
  app.services.resumes.entries.insert({ resumeId: app.id, section: 'custom', customModuleId: first.id, customName: '旧的', sort: 1, delFlag: 1 })
  // Calls `openSection` directly, since the helper `open` would find the first custom section.
  void openSection(app.stored(), second)
  await app.sees('海外经历')
  await app.type('显示为标题', '交换一年')
  await app.tap('保存')
  await app.at('pages/packageA/custom/editModule')
  await app.sees('交换一年')
  // The list contains the entries of both custom sections. The pairs show that the new entry got
  // the id of the second and that the old one wasn't moved.
  expect(app.list('custom').map(item => [item.customName, item.customModuleId])).toEqual([['旧的', first.id], ['交换一年', second.id]])
})

it('an entry of the second custom section stays there if the address doesn\'t name that section', async () => {
  const app = await openEmptyResume()
  const second = app.services.resumes.sections.insert({ resumeId: app.id, resumeModule: 'custom', customModuleName: '海外经历', sort: 20, delFlag: 1 })
  const { id } = app.services.resumes.entries.insert({ resumeId: app.id, section: 'custom', customModuleId: second.id, customName: '交换', sort: 1, delFlag: 1 })
  // The key of a new entry contains the ids of its resume and its custom section. A page can thus
  // tell where an unsaved entry belongs, even if the address has no `customModuleId`.
  const unsaved = `new-custom-${app.id}-${second.id}-1`
  storage.set(`draft.${unsaved}`, { customName: '志愿者' })
  // One round for a saved entry, whose section is known from its record, and one for a draft,
  // whose section is known from its key.
  for (const [entry, name] of [[`custom-${id}`, '交换'], [unsaved, '志愿者']]) {
    void restartAt('/pages/packageA/custom/editDetail', { resumeId: app.id, entry })
    await app.sees(name)
    await app.tap('保存')
    await app.at('pages/packageA/custom/editModule')
    await app.sees('海外经历')
    await app.sees(name)
  }
  expect(app.list('custom').map(item => item.customModuleId)).toEqual([second.id, second.id])
})

it('the placeholder of each description names its own section', () => {
  const hints = Object.values(editors).map(({ hint }) => hint).filter(Boolean)
  // A `Set` drops repeated values and keeps the order, so the two arrays are equal only if no
  // placeholder occurs twice. Sections without one are left out before.
  expect(hints).toEqual([...new Set(hints)])
})

it('a personal summary can\'t be saved empty, can be renamed, and is saved when going back', async () => {
  const app = await openEmptyResume()
  app.open('personal')
  await app.tap('保存')
  await app.sees('请完善个人总结信息')
  await app.tap('个人总结')
  await app.type('模块名称', '个人优势')
  // Renaming is saved without a tap on 保存.
  await app.sees('保存成功')
  await vi.waitFor(() => expect(app.stored().sort.find(row => row.resumeModule === 'personal')!.customModuleName).toBe('个人优势'))
  await app.reload()
  app.loseResponse('updateResumeModule')
  await app.tap('个人优势')
  await app.type('模块名称', '我的优势')
  await app.sees('网络不给力')
  await app.reload()
  // The new name was stored although the app reported an error, so it has to be there after the
  // reload.
  await app.sees('我的优势')
  await app.type('输入个人总结...', '<p>踏实</p>')
  // Waits for the draft to be written, so that the text is on the device before the page is
  // closed.
  await vi.waitFor(() => expect(Object.keys(localStorage).join()).toContain('draft.'))
  await closeAndBack()
  await app.at('pages/my/my')
  await app.sees('保存成功')
  expect(app.list('personal')).toMatchObject([{ description: '<p>踏实</p>' }])

  app.open('personal')
  await app.sees('踏实')
  await app.type('输入个人总结...', '')
  await closeAndBack()
  await app.at('pages/my/my')
  // Looks at the keys themselves, so a draft that was merely emptied would still fail here.
  expect(Object.keys(localStorage).join()).not.toContain('draft.')
})

it('clearing a text by mistake doesn\'t delete what another device has written', async () => {
  const app = await openEmptyResume()
  const { id } = app.services.resumes.entries.insert({ resumeId: app.id, section: 'project', projectName: '甲项目', sort: 1, delFlag: 1 })
  app.open('project')
  await app.tap('甲项目')
  await app.sees('项目内容')
  // The page has loaded the entry by now.
  await new Promise(done => setTimeout(done, 100))
  // The form has already loaded the entry without a text, so just the server knows this one.
  app.services.resumes.entries.update(id, { projectDescription: '<p>在电脑上写的</p>' })
  await app.tap('项目内容')
  await app.sees('在电脑上写的')
  await app.type('输入项目经历...', '')
  await closeAndBack()
  await app.at('pages/packageA/project/editDetail')
  // The text cleared here was never written on this device. Going back must leave the server's
  // text alone.
  expect(app.list('project')).toMatchObject([{ projectDescription: '<p>在电脑上写的</p>' }])
})

it('a saved example of skills is marked as one, until only one line of it is left', async () => {
  const app = await openEmptyResume()
  app.open('skill')
  await app.tap('使用案例')
  await app.tap('保存')
  await app.at('pages/cv/home')
  const [{ description, borrowedText }] = app.list('skill')
  expect(borrowedText).toContain('<p>')
  app.openWithAdvice('skill', '换成你自己的')
  await app.sees('这是示例内容')
  // Combines a line of the user's own with the first list item of the saved example. The question
  // mark makes the pattern stop at the first closing tag. One borrowed line is expected to be too
  // little to call the text an example.
  await app.type('输入专业技能...', `<p>开叉车</p>${String(description).match(/<li>.*?<\/li>/)![0]}`)
  await app.misses('这是示例内容')
  await app.misses('换成你自己的')
  await app.reload()
  await app.sees('开叉车')
  // The advice must stay away after a reload as well, although the page was opened with it.
  await app.misses('换成你自己的')
  await app.tap('保存')
  await app.at('pages/cv/home')
  expect(app.list('skill')).toMatchObject([{ borrowedText: '' }])
})

it('the suggestion to replace examples of skills disappears once they are deleted', async () => {
  const app = await openEmptyResume()
  const [{ id: mainId }] = app.list('skillOrCert')
  const { skills } = app.services.resumes
  // Three of the four skills are examples. 粤语 is the user's own and must survive the deletion.
  for (const [index, name] of ['Excel', 'Word', 'SQL', '粤语'].entries())
    skills.insert({ mainId, name, describe: '', sort: index + 1, borrowed: name === '粤语' ? 0 : 1 })
  app.openWithAdvice('skillOrCert', '换成你自己的')
  // After a lost response, the remaining examples can still be deleted.
  app.loseResponse('deleteSkillOrCert?id=2')
  // Two rounds are needed: the first is interrupted by the lost response when Excel is already
  // gone, and the second removes the examples that are left, up to SQL.
  for (const left of ['Excel', 'SQL']) {
    await app.tap('删除示例')
    await app.tap('确定')
    await app.misses(left)
  }
  await app.misses('换成你自己的')
  await app.reload()
  await app.sees('粤语')
  // Exactly one skill remains, so Word, whose response got lost, was deleted as well.
  expect(skills.count({ mainId })).toBe(1)
  await app.misses('换成你自己的')
})

it('skills are added one after the other', async () => {
  const app = await openEmptyResume()
  app.open('skillOrCert')
  await app.tap('添加技能')
  await app.tap('添加')
  await app.sees('请输入名称')
  for (const name of ['Excel', 'Python']) {
    await app.type('如：Excel', name)
    await app.tap('添加')
    await app.sees(name)
    // Waits until the server has the skill as the last of its group before the next one is typed.
    await vi.waitFor(() => expect(app.list('skillOrCert')[0].skillorcertInfoEntityList!.at(-1)).toMatchObject({ name }))
  }
  app.loseResponse('insertSkillOrCert')
  await app.type('如：Excel', 'Word')
  await app.tap('添加')
  await app.sees('网络不给力')
  await app.type('如：熟练，选填', '熟练')
  // Word is already stored from the lost request. Adding it again with a level must complete that
  // skill instead of creating another Word, as the list of names below confirms.
  await app.tap('添加')
  await app.sees('Word(熟练)')
  // On a slow connection, the next skill doesn't replace the previous one.
  const late = app.delayResponses('insertSkillOrCert')
  for (const name of ['PPT', 'Visio']) {
    await app.type('如：Excel', name)
    await app.tap('添加')
    await expect.poll(() => late.length).toBe(1)
  }
  app.delayResponses('')
  late[0]()
  const names = () => app.list('skillOrCert')[0].skillorcertInfoEntityList!.map(({ name }) => name)
  // The order is that of typing. Neither may Visio take the place of PPT, nor may Word occur
  // twice.
  await expect.poll(names).toEqual(['Excel', 'Python', 'Word', 'PPT', 'Visio'])
  await app.reload()
  await app.sees('Python')
  // The server deletes the skill but the answer is lost. The app still has to report success,
  // since the skill is gone.
  app.loseResponse('deleteSkillOrCert', 1)
  await app.tap('删除Excel')
  await app.tap('确定')
  await app.sees('删除成功！')
  await app.misses('Excel')
  // Going back saves the typed skill.
  await app.type('如：Excel', 'SQL')
  await closeAndBack()
  await app.sees('SQL')
  await app.tap('Python')
  await app.type('如：熟练，选填', '熟练')
  await app.tap('保存')
  await app.at('pages/packageA/skillOrCert/editSkillOrCert')
  await app.sees('Python(熟练)')

  // A skill that was saved although its response got lost isn't replaced by the next one.
  await app.tap('添加爱好')
  app.loseResponse('insertSkillOrCert')
  await app.type('填写爱好', '跑步')
  await app.tap('添加')
  await app.sees('网络不给力')
  app.disconnect()
  void closeAndBack()
  await app.tap('先离开')
  await app.at('pages/packageA/skillOrCert/editSkillOrCert')
  app.reconnect()
  // Loads the page again now that there is a connection, so that it learns of 跑步, which was stored
  // in spite of the error.
  await reloadPage(visiblePage.value!)
  await app.tap('跑步')
  await closeAndBack()
  await app.tap('添加爱好')
  await app.type('填写爱好', '围棋')
  await app.tap('添加')
  // Hobbies are in the third group. Both are expected, so the form for 围棋 must have started as a
  // new skill.
  await vi.waitFor(() =>
    expect(app.list('skillOrCert')[2].skillorcertInfoEntityList!.map(({ name }) => name)).toEqual(['跑步', '围棋']))
})

it('a skill whose request fails is sent again while the user adds the next one', async () => {
  const app = await openEmptyResume()
  app.open('skillOrCert')
  await app.tap('添加技能')
  await app.type('如：Excel', 'Python')
  const { fetch } = globalThis
  const pending: (() => void)[] = []
  globalThis.fetch = async (input, init) => {
    // The first two requests for Python wait and are then made to fail, and the third goes
    // through. Requests for SQL are never held.
    if (String(init?.body).includes('Python') && pending.length < 2)
      await new Promise((_, fail) => pending.push(() => fail(new TypeError('fetch failed'))))
    return fetch(input, init)
  }
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  void closeAndBack()
  await vi.advanceTimersByTimeAsync(10_000)
  await app.tap('先离开')
  await app.at('pages/packageA/skillOrCert/editSkillOrCert')
  await app.tap('添加技能')
  await app.type('如：Excel', 'SQL')
  // Fails one attempt after the other. The five seconds in between let the app's pause before the
  // next attempt pass.
  for (const attempt of [0, 1]) {
    await expect.poll(() => pending.length).toBe(attempt + 1)
    pending[attempt]()
    await vi.advanceTimersByTimeAsync(5000)
  }
  vi.useRealTimers()
  await app.tap('添加')
  // Sorted, because the two requests are independent and the order in which they arrive doesn't
  // matter here.
  await expect.poll(() => app.list('skillOrCert')[0].skillorcertInfoEntityList!.map(({ name }) => name).sort())
    .toEqual(['Python', 'SQL'])
})

it('a typed skill never lands in another group after a reload', async () => {
  const app = await openEmptyResume()
  const [, { id: mainId }] = app.list('skillOrCert')
  const { id } = app.services.resumes.skills.insert({ mainId, name: 'CET-6', describe: '', sort: 1 })
  app.open('skillOrCert')
  await app.tap('CET-6')
  await app.type('说明', '600分')
  // Another device deletes the skill.
  app.services.resumes.skills.remove({ id })
  // The device's copy lacks the skill, too. What is left is the address and the typed 600分.
  storage.set('resume', app.stored())
  await app.reload()
  await app.sees('600分')
  await app.tap('保存')
  // The app has to say that the skill no longer exists. Saving the text as a new skill could put
  // it in a group that the user didn't choose.
  await app.sees('不存在')

  // In older versions, the address named neither the skill nor its group.
  void restartAt('/pages/packageA/skillOrCert/editSkillOrCertDetail', { operation: 'add' })
  // Without an id there is no way to know which group is meant, so the user is sent to the list to
  // choose.
  await app.at('pages/packageA/skillOrCert/editSkillOrCert')
})

it('a host app opens an entry with its own session, and an expired one is ignored', async () => {
  const app = await openEmptyResume()
  const item = app.services.resumes.entries.insert({ resumeId: app.id, section: 'practice', jobDescription: '<p>原文</p>', sort: 1, delFlag: 1 })
  const token = storage.get('token')
  const fresh = app.services.sessions.start(app.user)
  // Each pair contains the token that the host passes and the one the app must use afterwards. The
  // stale one leaves the current session in place, and the fresh one replaces it.
  for (const [given, used] of [['stale', token], [fresh, fresh]]) {
    launch.token = given
    void openPage('/pages/packageA/practice/editDescribeWebview', { resumeId: app.id, currentModuleId: item.id })
    await app.sees('原文')
    await app.sees('使用案例')
    expect(storage.get('token')).toBe(used)
    await closeAndBack()
  }

  // The host app closes its web view without notice.
  void openPage('/pages/packageA/practice/editDescribeWebview', { resumeId: app.id, currentModuleId: item.id })
  await app.sees('原文')
  await app.type('输入工作经历...', '<p>新的</p>')
  // Pretends that the page has gone into the background. The mock can be removed right after the
  // event, because `dispatchEvent` runs the listeners before it returns.
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  hidden.mockRestore()
  // Nobody has tapped 保存, so hiding the page must have saved the text.
  await vi.waitFor(() => expect(app.list('practice')[0].jobDescription).toBe('<p>新的</p>'))

  // After saving, WeChat returns to its own page.
  const wechat = vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('MicroMessenger miniProgram')
  const invoke = vi.fn()
  // Stands in for the bridge that WeChat offers to its web views, so that the call for going back
  // can be observed.
  vi.stubGlobal('WeixinJSBridge', { invoke })
  await app.tap('保存')
  await expect.poll(() => invoke.mock.lastCall?.[1]).toMatchObject({ name: 'navigateBack' })
  // Removes the bridge and the changed user agent again, so that the next test doesn't run as if
  // inside WeChat.
  vi.unstubAllGlobals()
  wechat.mockRestore()
})

it('if a summary was written on another device, the user chooses between it and their draft', async () => {
  const app = await openEmptyResume()
  app.open('personal')
  await app.at('pages/packageA/personal/editDescribe')
  // Cut before typing, so the summary stays a draft and the server has none yet.
  app.disconnect()
  await app.type('输入个人总结...', '<p>这里写的</p>')
  void closeAndBack()
  await app.tap('先离开')
  await app.at('pages/my/my')
  app.reconnect()
  // The server had no summary when the draft was begun. Now both sides have one, and neither may
  // replace the other without a question.
  app.services.resumes.entries.insert({ section: 'personal', resumeId: app.id, sort: 1, delFlag: 1, description: '<p>在别的手机上写的</p>' })
  app.open('personal')
  await app.sees('用哪一份？')
  await app.tap('用这里写的')
  await app.tap('保存')
  await app.at('pages/cv/home')
  // One summary is expected: the chosen draft replaces the other device's text in the same entry
  // instead of being added beside it.
  expect(app.list('personal')).toMatchObject([{ description: '<p>这里写的</p>' }])
})
