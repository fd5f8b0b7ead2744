/*
 * Tests the pages for personal details, photos, schools and mottos by running the whole app
 * together with its server services. Each test opens a page as a signed-in user, taps and types on
 * the labels that the page shows, and then compares the records behind `app.services` with what
 * was entered. Fixed ids such as `resumeId=1` rest on the data that is inserted before the page
 * opens, so the order of inserts matters. The last test skips the pages and sends requests
 * directly, to check that the server itself refuses access to the data of others.
 */
import type { SectionEntry, User } from '@domain/records'
import type { Services } from '@server/services'
import { formatDate } from '@domain/dates'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { http } from '@/common/service'
import { openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../../../tests/kit'

const picture = new Uint8Array([0x89, 0x50, 0x4E, 0x47])

/** A resume of the user, and an uploaded photo. */
function given({ resumes, files, store }: Services, user?: User) {
  // `wechat` and `internship` are filled in so that the first test can prove that emptied fields
  // are really saved as empty.
  resumes.create(user!, { ...emptySource(0), basic: { name: '小红', wechat: 'xiaohong', internship: '+12' } })
  // The file has to be saved first, because the photo record below refers to it by its `url`.
  const { url } = files.save(picture, 'me.png', user!)
  store.records('photo').insert({ userId: user!.id, headImg: url } as any)
}

const editor = '/pages/packageA/basic/editorBasicInfo?resumeId=1'

it('personal details survive a lost connection, and are saved completely', async () => {
  const app = await openApp(editor, { as: student, given })
  await app.sees('xiaohong')
  await app.type('邮箱', 'xiaohong@example.com')
  // The connection is cut after the page has loaded and the address is typed, so it is the save
  // that fails.
  app.disconnect()
  await app.tap('保存')
  await app.sees('网络不给力，请稍后再试')
  await app.at('pages/packageA/basic/editorBasicInfo')
  // The draft holds just the changed field, not the whole form: the loaded name and `wechat`
  // aren't in it.
  expect(storage.get('draft.basic-1')).toEqual({ email: 'xiaohong@example.com' })

  app.reconnect()
  // From here to the second save, the draft from the failed attempt must survive while more fields
  // change: `wechat` and `internship` are emptied, and a gender and a starting date are chosen.
  await app.tap('微信号')
  await app.tap('工作类型')
  await app.tap('性别')
  await app.tap('女')
  await app.tap('到岗时间')
  await app.tap('请选择')
  await app.tap('确认')
  await app.tap('保存')
  await app.at('pages/cv/home')
  await app.sees('xiaohong@example.com')
  // The emptied fields must reach the record as empty strings. If the save left them out,
  // 'xiaohong' and '+12' would still be here. The date picker was confirmed without choosing
  // another day, which gives today.
  expect(app.services.resumes.basic(1)).toMatchObject({
    name: '小红',
    email: 'xiaohong@example.com',
    wechat: '',
    gender: 2,
    internship: '',
    joinTime: formatDate(new Date()),
  })
  // The draft may go only after a save that succeeded. The failed save above kept it.
  expect(storage.get('draft.basic-1')).toBe('')

  // Without a connection, the last loaded version is shown.
  app.disconnect()
  await app.tap('小红')
  await app.sees('保存')
  await app.sees('xiaohong@example.com')
})

it('changing from an internship to a job removes its details, and changing back restores them', async () => {
  const app = await openApp(editor, {
    as: student,
    // In `applyStatus`, 2 is the internship and 1 the job, as the check at the end shows.
    given: ({ resumes }, user) =>
      resumes.create(user!, { ...emptySource(0), basic: { applyStatus: 2, onceAWeek: '4', internship: '3' } }),
  })
  // Each change takes two taps: the first on the current value, the second on the new one.
  await app.tap('实习')
  await app.tap('全职')
  await app.misses('每周到岗')
  await app.tap('全职')
  await app.tap('实习')
  // The '4' that was loaded comes back because the page still has it while the field is hidden.
  // The details are emptied only by saving as a job.
  await app.sees('4天')
  await app.tap('实习')
  await app.tap('全职')
  await app.tap('保存')
  await app.at('pages/cv/home')
  expect(app.services.resumes.basic(1)).toMatchObject({ applyStatus: 1, onceAWeek: '', internship: '' })
})

it('an uploaded photo can be used in a resume, and stays there after it is deleted', async () => {
  const app = await openApp('/pages/packageA/basic/myPhoto?resumeId=1', { as: student, given })
  const { files, resumes } = app.services
  await app.tap('照片')
  await app.tap('确认添加')
  await app.at('pages/index/index')
  // The resume refers to the photo by id. It is 1 because `given` inserts a single photo.
  expect(resumes.basic(1).headImgId).toBe(1)

  void openPage('/pages/packageA/basic/myPhoto', { resumeId: 1 })
  await app.tap('照片')
  await app.tap('删除')
  await app.tap('确定')
  await app.sees('暂无照片')
  // Deleting the photo takes it off the list, but its file has to stay, since the resume still
  // points to it through `headImg`.
  expect(files.find(resumes.basic(1).headImg)).toBeTruthy()
})

it('the badge and the motto of a school can be set', async () => {
  const app = await openApp('/pages/cv/home?cvId=1', { as: student, given })
  await app.sees('小红')
  void openPage('/pages/packageA/education/crestSet')
  await app.tap('武汉大学')
  await app.sees('上传校徽')
  // A badge that is no longer visible isn't saved.
  await app.type('搜索学校名称', '别的学校')
  await app.tap('完成')
  await app.at('pages/cv/home')
  const resume = () => app.services.resumes.records.get(1)!
  expect(resume().schoolBadge).toBe('')

  // Without a badge, the resume shows the name of the school.
  app.services.resumes.records.update(1, { universityMotto: '自强不息 厚德载物' })
  void openPage('/pages/packageA/education/crestSet')
  await app.tap('北京大学')
  await app.sees('上传校徽')
  await app.tap('完成')
  await app.at('pages/cv/home')
  // Finishing with another school replaces the motto that was written into the record above, even
  // though the new one is empty.
  expect(resume().universityMotto).toBe('')
  void openPage('/pages/packageA/education/crestSet')
  // Presses Enter (key code 13) in the search field. The field is looked up at each call, so it is
  // the one on the page at that moment.
  const search = () => document.querySelector('[placeholder=搜索学校名称]')!.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13 }))
  await app.type('搜索学校名称', '武汉大')
  await app.sees('武汉大学')
  search()
  // An incomplete name doesn't match a school.
  await new Promise(drawn => setTimeout(drawn, 200))
  await app.sees('武汉大学')
  await app.type('搜索学校名称', '武汉大学')
  search()
  await app.sees('上传校徽')
  // The chosen school has to outlast a reload, or the page would be back at the search.
  await app.reload()
  await app.sees('上传校徽')
  await app.tap('完成')
  await app.at('pages/cv/home')
  expect(app.services.resumes.whole(resume()).universityName).toBe('武汉大学')
  expect(resume().universityMotto).toBe('自强 弘毅 求是 拓新')

  void openPage('/pages/packageA/universityMotto/editDetail')
  await app.type('校训内容', '自强 弘毅')
  await app.tap('返回')
  await app.at('pages/cv/home')
  // There is no save button: going back saves the text, and a changed text also turns the display
  // of the motto on.
  expect(resume()).toMatchObject({ universityMotto: '自强 弘毅', ifShowUniversityMotto: 1 })

  // Opening the page without a change saves nothing.
  app.services.resumes.records.update(1, { ifShowUniversityMotto: 0 })
  void openPage('/pages/packageA/universityMotto/editDetail')
  await app.sees('自强 弘毅')
  await app.tap('返回')
  await app.at('pages/cv/home')
  // A save would have set this back to 1, as it did above, so 0 proves that nothing was sent.
  expect(resume().ifShowUniversityMotto).toBe(0)
})

it('a typed school is saved in the entry that is being edited', async () => {
  let item = {} as SectionEntry
  const app = await openApp('/pages/cv/home?cvId=1', { as: student, given(services, user) {
    // The name of a method isn't in scope in its own body, so this calls the function at the top
    // of the file and not itself.
    given(services, user)
    item = services.resumes.entries.insert({ resumeId: 1, section: 'education', schoolName: '', sort: 1, delFlag: 1 })
  } })
  await app.sees('小红')
  // Older versions stored the whole entry on the device.
  storage.set('currentModuleItem', item)
  // The address names the section and the field, but not the entry. That comes from the stored
  // item, which must therefore be set before the page opens.
  void openPage('/pages/packageA/basic/searchInput', { module: 'edu', moduleItem: 'schoolName' })
  await app.type('请输入学校名', '武汉理')
  await app.tap('武汉理工大学')
  await app.at('pages/cv/home')
  expect(app.services.resumes.entries.get(item.id)).toMatchObject({ schoolName: '武汉理工大学' })
})

it('users can\'t change or see the data of others', async () => {
  // The resume and the photo belong to a second user, created from `student`, while the requests
  // below are sent by the one who is signed in.
  const app = await openApp('/pages/cv/home', { as: { tel: '13900000000' }, given: services => given(services, services.users.create(student)) })
  const photo = app.services.store.records('photo').get(1)!
  const refused = { code: 404 }
  await expect(http.post('app/cv/updateCvBasicInfoAllowNull', { id: 1, name: 'x' })).rejects.toMatchObject(refused)
  await expect(http.post('app/cv/deleteMyPhoto/:id', { id: 1 })).rejects.toMatchObject(refused)
  // The address of the photo is a real one, so the request is refused because of its owner and not
  // because the file doesn't exist.
  await expect(http.post('app/cv/saveHeadPhoto', { resumeId: 1, headImg: photo.headImg })).rejects.toMatchObject({ message: '照片不存在，请重新上传' })
  expect(await http.get('app/cv/myPhotoList')).toMatchObject({ list: [] })
})
