/*
 * Opens app pages on prepared server data and checks what device storage holds for a draft while
 * nothing is typed.
 */
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it } from 'vitest'
import { closeAndBack, openPage } from '@/platform/pages'
import { storage } from '@/platform/storage'
import { openApp, student } from '../../tests/kit'

it('opening a form without typing stores no draft, which another tab would restore', async () => {
  const writes: string[] = []
  const set = Storage.prototype.setItem
  // Records each matching write, even one that is removed again before the end.
  Storage.prototype.setItem = function (key: string, value: string) {
    if (key.includes('draft.job-goals'))
      writes.push(value)
    set.call(this, key, value)
  }
  const app = await openApp('/pages/onlinecv/basic/jobGoals', {
    as: student,
    given: ({ users }, user) => void users.changeJobInfo(user!, { identityType: 1, jobType: 4, jobState: 2, preferenceJob: '产品经理' }),
  })
  await app.sees('在校-毕业后到岗')
  // Put back before the assertion, whose failure would otherwise leave the patch behind.
  Storage.prototype.setItem = set
  expect(writes).toEqual([])
})

it('a draft from another tab stays stored when this tab reloads the record', async () => {
  const app = await openApp('/pages/packageA/basic/editorBasicInfo?resumeId=1', {
    as: student,
    given: ({ resumes }, user) => void resumes.create(user!, { ...emptySource(0), basic: { name: '小红' } }),
  })
  await app.sees('小红')
  // Written directly to storage, so this tab's form doesn't contain the email.
  storage.set('draft.basic-1', { email: 'hong@mail.cn' })
  void openPage('/pages/packageA/basic/editorPhoto', { resumeId: 1 })
  await app.sees('证件照')
  // The new name can only appear below once the record has been loaded again.
  app.services.resumes.basics.update(app.services.resumes.basic(1).id, { name: '王小红' })
  void closeAndBack()
  await app.sees('王小红')
  expect(storage.get('draft.basic-1')).toEqual({ email: 'hong@mail.cn' })
})
