import type { SkillEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { sectionEntries } from '@domain/resumes/sectionEntries'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { change } from '../../steps/853-originals'
import { emptySource } from './resumes'

it('corrections reach the online resume, and keep what was changed only there', async () => {
  const { fetch, services: { resumes, sessions, users } } = createServer()
  const user = users.create({ tel: '13900000000', userName: '刘红' })
  const call = callsFrom(sessions.start(user), fetch)
  const { sort, ...empty } = emptySource(0)
  const own = resumes.create(user, {
    ...empty,
    sort: [...sort, { id: 7, resumeModule: 'custom', customModuleName: '作品', delFlag: 1 }],
    basic: { phone: '13900000001', headImg: 'old.png', headImgId: 1 },
    info: {
      education: [{ schoolName: '武汉大学', endTime: '2026-06' }],
      practice: [
        { companyName: '市一医院', jobDescription: '<p>护里病人</p>' },
        { companyName: '诊所' },
        { companyName: '社区' },
      ],
      project: [{ projectName: '义诊' }],
      personal: [{ description: '<p>做事细至</p>' }],
      skillOrCert: [{ customName: '技能', skillorcertInfoEntityList: ['静脉穿刺', 'Excel'].map(name => ({ name }) as SkillEntry) }],
      custom: [{ customModuleId: 7, customName: '科普文章' }],
    },
  })
  const item = <Key extends SectionKey>(section: Key, resume = own) => sectionEntries(resumes.whole(resume), section)[0]
  const { id } = await call(`app/copyCvReturnId/${own.id}`, {})
  const copy = resumes.records.get(id)!
  const read = () => {
    const { info: [info] } = resumes.whole(copy)
    return {
      schools: info.education.map(({ schoolName, endTime, honor }) => [schoolName, endTime, honor]),
      work: info.practice.map(({ companyName, jobDescription }) => [companyName, jobDescription]),
      skills: info.skillOrCert[0].skillorcertInfoEntityList!.map(({ name }) => name),
      research: info.research,
      custom: info.custom.map(({ customName, customModuleId }) =>
        [customName, resumes.sections.get(customModuleId)!.customModuleName]),
    }
  }
  const files = () => call('app/filecollection/getMyAllFileList')
  const isCorrected = async () => (await files()).ifCorrected

  // The online resume is completed for an application, and changed by hand.
  await call('app/cv/updateCvEducationById', { id: item('education', copy).id, honor: '<p>奖学金</p>' })
  const { practice: [, clinic, community] } = resumes.whole(copy).info[0]
  await call('app/cv/updatePracticeExperience', { id: clinic.id, jobDescription: '<p>分诊</p>' })
  await call('app/cv/updatePracticeExperience', { id: community.id, delFlag: 0 })
  await call('app/cv/insertSkillOrCert', { mainId: item('skillOrCert', copy).id, name: '英语' })
  await call(`app/cv/deleteSkillOrCert?id=${item('skillOrCert', copy).skillorcertInfoEntityList![1].id}`)
  await call('app/cv/updateResumeModule', { id: resumes.sections.first({ resumeId: id, resumeModule: 'project' })!.id, delFlag: 0 })
  resumes.basics.update(resumes.basic(id).id, { headImg: 'a.png', gender: 2 })
  expect(await isCorrected()).toBe(false)
  // Corrections in hidden sections aren't applied: the online resume keeps its text.
  const hide = (resumeModule: SectionKey, delFlag: 0 | 1 = 0) =>
    call('app/cv/updateResumeModule', { id: resumes.sections.first({ resumeId: own.id, resumeModule })!.id, delFlag })
  await call('app/cv/addResearchExperience', { resumeId: own.id, researchName: '还没公开的研究' })
  await call('app/cv/updateProjectExperience', { id: item('project').id, projectName: '社区义诊' })
  for (const section of ['research', 'practice'] as const)
    await hide(section)
  expect(await isCorrected()).toBe(false)
  await hide('practice', 1)

  await call('app/cv/updateCvEducationById', { id: item('education').id, endTime: '2026-07' })
  await call('app/cv/updatePracticeExperience', { id: item('practice').id, jobDescription: '<p>护理病人</p>' })
  await call('app/cv/updatePersonalInfoById', { id: item('personal').id, description: '<p>做事细致</p>' })
  await call('app/cv/insertSkillOrCert', { mainId: item('skillOrCert').id, name: '心电图' })
  const { customModuleId } = item('custom')
  await call('app/cv/updateResumeModule', { id: customModuleId, customModuleName: '科普作品' })
  await call('app/cv/addCustomInfo', { resumeId: own.id, customModuleId, customName: '短视频' })
  await call('app/cv/addProjectExperience', { resumeId: own.id, projectName: '导诊' })
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: own.id, phone: '13900000002', nowCityName: '武汉' })
  expect(await files()).toMatchObject({ ifCorrected: true, lost: [] })
  await call('app/cv/updatePracticeExperience', { id: item('practice', copy).id, jobDescription: '<p>护里病人和家属</p>' })
  expect(await files()).toMatchObject({ lost: ['市一医院'] })
  // The same new employer is in both resumes, with different texts. Two jobs at one employer stay separate.
  await call('app/cv/addPracticeExperience', { resumeId: id, companyName: '药房', jobDescription: '<p>配药</p>', sort: 1 })
  for (const jobDescription of ['<p>盘点</p>', '<p>收银</p>'])
    await call('app/cv/addPracticeExperience', { resumeId: own.id, companyName: '药房', jobDescription })
  expect(await files()).toMatchObject({ lost: ['药房', '市一医院'] })
  // Declined corrections are offered again together with new ones.
  await call('app/cv/leaveCorrections', {})
  expect(await isCorrected()).toBe(false)
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: own.id, wechat: 'liuhong' })
  expect(await isCorrected()).toBe(true)
  await call('app/cv/takeCorrections', {})
  await call('app/cv/takeCorrections', {})
  expect(await isCorrected()).toBe(false)
  expect(read()).toEqual({
    schools: [['武汉大学', '2026-07', '<p>奖学金</p>']],
    work: [['药房', '<p>盘点</p>'], ['市一医院', '<p>护理病人</p>'], ['诊所', '<p>分诊</p>'], ['药房', '<p>收银</p>']],
    skills: ['静脉穿刺', '英语', '心电图'],
    research: [],
    custom: [['科普文章', '作品'], ['短视频', '作品']],
  })
  expect(resumes.basic(id)).toMatchObject({ phone: '13900000002', wechat: 'liuhong', nowCityName: '武汉', headImg: 'a.png' })
  // A section that was hidden in the online resume stays hidden.
  expect(resumes.sections.find({ resumeId: id, delFlag: 1 }).map(row => row.resumeModule)).not.toContain('project')
  // The entry keeps its id, so that an open form can still save to it.
  expect(resumes.whole(copy).info[0].practice[2].id).toBe(clinic.id)
  expect(item('personal', copy).description).toBe('<p>做事细致</p>')

  // Employers need a phone number and a photo. If these are removed in the source, the online resume keeps them.
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: own.id, phone: '', headImg: '', headImgId: 0 })
  expect(await isCorrected()).toBe(false)

  // An entry that was removed in the source is removed in the online resume, too, once the owner agrees.
  await call('app/cv/updatePracticeExperience', { id: resumes.whole(own).info[0].practice[1].id, delFlag: 0 })
  expect(await files()).toMatchObject({ lost: ['诊所'] })
  await call('app/cv/takeCorrections', {})
  expect(read().work.map(([name]) => name)).toEqual(['药房', '市一医院', '药房'])

  // A new online resume takes over the photo and the gender of the former one if it has none.
  const { id: next } = await call(`app/copyCvReturnId/${own.id}`, {})
  expect(resumes.basic(next)).toMatchObject({ headImg: 'a.png', gender: 2 })
})

it('a copy of the online resume becomes its source for corrections', async () => {
  const { fetch, services } = createServer()
  const { resumes, sessions, store, users } = services
  const user = users.create({ tel: '13900000000', userName: '刘红' })
  const call = callsFrom(sessions.start(user), fetch)
  const online = resumes.create(user, {
    ...emptySource(0),
    info: { practice: [{ companyName: '市一医院', endTime: '2025-06', jobDescription: '<p>护里病人</p>' }] },
  }, { ifOnline: 1 })
  users.records.update(user.id, { onlineCvId: online.id })
  const workIn = (id: number) => resumes.whole(resumes.records.get(id)!).info[0].practice

  // A deleted copy doesn't stay the source.
  const { id: former } = await call(`app/cv/copyCv?id=${online.id}`)
  resumes.records.update(former, { delFlag: 0 })
  const { id } = await call(`app/cv/copyCv?id=${online.id}`)
  await call('app/cv/updatePracticeExperience', { id: workIn(id)[0].id, jobDescription: '<p>护理病人</p>' })
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: true, lost: [] })
  await call('app/cv/takeCorrections', {})
  expect(workIn(online.id).map(({ jobDescription }) => jobDescription)).toEqual(['<p>护理病人</p>'])

  // The online resume, too, begins with the latest job, even if only its dates were corrected.
  const { data: clinic } = await call('app/cv/addPracticeExperience', { resumeId: id, companyName: '诊所', endTime: '2024-06' })
  for (const [endTime, first] of [['2024-06', '市一医院'], ['2026-06', '诊所']]) {
    await call('app/cv/updatePracticeExperience', { id: clinic.id, endTime })
    await call('app/cv/takeCorrections', {})
    expect(workIn(online.id)[0].companyName).toBe(first)
  }
  // Each of the two resumes has its own order.
  await call('app/cv/sortPracticeExperience', { practice: workIn(id).toReversed().map(({ id }) => ({ id })) })
  expect(workIn(id)[0].companyName).toBe('市一医院')
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: false })

  // If the user corrects both resumes in the same way, nothing is left to apply.
  for (const work of [workIn(id)[0], workIn(online.id)[1]])
    await call('app/cv/updatePracticeExperience', { id: work.id, companyName: '市第一医院' })
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: false })

  // Older versions stored fewer personal fields of the source. A migration adds them.
  const origins = store.records('resumeOrigin')
  const { id: known, content } = origins.first({ resumeId: online.id })!
  origins.update(known, { content: { ...content, contacts: { phone: '' } } })
  resumes.basics.update(resumes.basic(id).id, { headImg: 'a.png' })
  change(services)
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: false })
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: id, nowCityName: '武汉' })
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: true })
})
