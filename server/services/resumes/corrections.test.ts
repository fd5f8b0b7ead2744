import type { SkillEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { change } from '../../steps/853-originals'
import { emptySource } from './resumes'

it('what is corrected in a resume reaches the copy that employers get, and takes nothing from it', async () => {
  const { fetch, services: { jobEmails, resumes, sessions, users } } = createServer()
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
  const item = (section: SectionKey, resume = own) => resumes.whole(resume).info[0][section][0]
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
        [customName, resumes.rows.get(customModuleId)!.customModuleName]),
    }
  }
  const files = () => call('app/filecollection/getMyAllFileList')
  const isCorrected = async () => (await files()).ifCorrected

  // Completed on the way to an application, and changed by hand.
  await call('app/cv/updateCvEducationById', { id: item('education', copy).id, honor: '<p>奖学金</p>' })
  const { practice: [, clinic, community] } = resumes.whole(copy).info[0]
  await call('app/cv/updatePracticeExperience', { id: clinic.id, jobDescription: '<p>分诊</p>' })
  await call('app/cv/updatePracticeExperience', { id: community.id, delFlag: 0 })
  await call('app/cv/insertSkillOrCert', { mainId: item('skillOrCert', copy).id, name: '英语' })
  await call(`app/cv/deleteSkillOrCert?id=${item('skillOrCert', copy).skillorcertInfoEntityList![1].id}`)
  await call('app/cv/updateResumeModule', { id: resumes.rows.first({ resumeId: id, resumeModule: 'project' })!.id, delFlag: 0 })
  resumes.basics.update(resumes.basic(id).id, { headImg: 'a.png', gender: 2 })
  expect(await isCorrected()).toBe(false)
  // Employers get nothing that has been hidden, and keep what they had.
  const hide = (resumeModule: SectionKey, delFlag: 0 | 1 = 0) =>
    call('app/cv/updateResumeModule', { id: resumes.rows.first({ resumeId: own.id, resumeModule })!.id, delFlag })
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
  expect(await files()).toMatchObject({ ifCorrected: true, replaced: [] })
  await call('app/cv/updatePracticeExperience', { id: item('practice', copy).id, jobDescription: '<p>护里病人和家属</p>' })
  expect(await files()).toMatchObject({ replaced: ['市一医院'] })
  // New work is told of in both, in other words; two times at one place stay two, and stand where the first one does.
  await call('app/cv/addPracticeExperience', { resumeId: id, companyName: '药房', jobDescription: '<p>配药</p>', sort: 1 })
  for (const jobDescription of ['<p>盘点</p>', '<p>收银</p>'])
    await call('app/cv/addPracticeExperience', { resumeId: own.id, companyName: '药房', jobDescription })
  expect(await files()).toMatchObject({ replaced: ['药房', '市一医院'] })
  // What is left for now comes along with the next correction.
  await call('app/cv/leaveCorrections', {})
  expect(await isCorrected()).toBe(false)
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: own.id, wechat: 'liuhong' })
  expect(await isCorrected()).toBe(true)
  const letterWith = (last: number) => ({
    emailTitle: `刘红_1390000000${last}`,
    emailBody: `<p>139-0000-000${last}，139 0000 000${last}，13900000001@139.com</p>`,
  })
  const owner = () => users.get(user.id)!
  const letter = jobEmails.create(owner(), { ...letterWith(1), lang: 0 })
  const letterNow = () => jobEmails.owned(letter.id, owner())
  const write = (emailTitle: string) => void jobEmails.update(owner(), { id: letter.id, emailTitle })
  await call('app/cv/takeCorrections', {})
  await call('app/cv/takeCorrections', {})
  expect(await isCorrected()).toBe(false)
  // Nobody is told an old number in the letter beside it, nor a mailbox that is somebody else's.
  expect(letterNow()).toMatchObject(letterWith(2))
  expect(read()).toEqual({
    schools: [['武汉大学', '2026-07', '<p>奖学金</p>']],
    work: [['药房', '<p>盘点</p>'], ['药房', '<p>收银</p>'], ['市一医院', '<p>护理病人</p>'], ['诊所', '<p>分诊</p>']],
    skills: ['静脉穿刺', '心电图', '英语'],
    research: [],
    custom: [['科普文章', '作品'], ['短视频', '作品']],
  })
  expect(resumes.basic(id)).toMatchObject({ phone: '13900000002', wechat: 'liuhong', nowCityName: '武汉', headImg: 'a.png' })
  // What its owner has hidden stays so.
  expect(resumes.rows.find({ resumeId: id, delFlag: 1 }).map(row => row.resumeModule)).not.toContain('project')
  // What is still being typed into an entry finds it.
  expect(resumes.whole(copy).info[0].practice[3].id).toBe(clinic.id)
  expect(item('personal', copy).description).toBe('<p>做事细致</p>')

  // Employers need a phone number and a photo: whoever takes theirs out of their own resume sends what they had.
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: own.id, phone: '', headImg: '', headImgId: 0 })
  expect(await isCorrected()).toBe(false)

  // What is removed there goes, too, and its owner hears of it first.
  await call('app/cv/updatePracticeExperience', { id: resumes.whole(own).info[0].practice[1].id, delFlag: 0 })
  expect(await files()).toMatchObject({ replaced: [], removed: ['诊所'] })
  await call('app/cv/takeCorrections', {})
  expect(read().work.map(([name]) => name)).toEqual(['药房', '药房', '市一医院'])

  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: id, phone: '13900000003' })
  expect(letterNow()).toMatchObject(letterWith(3))
  // Where a digit was missing, or there was one too many, the letter may have had the right number beside it.
  for (const phone of ['1390000000', '3900000003', '139000000033', '113900000003']) {
    resumes.basics.update(resumes.basic(id).id, { phone })
    write(`13900000003，${phone}`)
    await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: id, phone: '13900000003' })
    expect(letterNow().emailTitle).toBe('13900000003，13900000003')
  }
  // Nor does a referee's number or address change that ends like one's own.
  const reached = (phone: string, email: string) => `${phone}，+86${phone}，${email}，王老师18662345678，wangli@qq.com`
  const reach = (phone: string, email: string) => call('app/cv/updateCvBasicInfoByResumeId', { resumeId: id, phone, email })
  await reach('62345678', 'li@qq.com')
  write(reached('62345678', 'li@qq.com'))
  await reach('13900000003', 'lihong@qq.com')
  expect(letterNow().emailTitle).toBe(reached('13900000003', 'lihong@qq.com'))
  // Whoever adds to a number has often written it so before.
  await reach('+86 13900000003', 'lihong@qq.com')
  expect(letterNow().emailTitle).toBe(reached('13900000003', 'lihong@qq.com'))
  for (const phone of ['62345678', '010-62345678', '010-62345678-801']) {
    write(phone)
    await reach(phone, '')
    expect(letterNow().emailTitle).toBe(phone)
  }

  // What was given for applications goes along, where the resume itself has none.
  const { id: next } = await call(`app/copyCvReturnId/${own.id}`, {})
  expect(resumes.basic(next)).toMatchObject({ headImg: 'a.png', gender: 2 })
})

it('a resume that was made out of the online one is where that is corrected from then on', async () => {
  const { fetch, services } = createServer()
  const { resumes, sessions, store, users } = services
  const user = users.create({ tel: '13900000000', userName: '刘红' })
  const call = callsFrom(sessions.start(user), fetch)
  const online = resumes.create(user, {
    ...emptySource(0),
    info: { practice: [{ companyName: '市一医院', jobDescription: '<p>护里病人</p>' }] },
  }, { ifOnline: 1 })
  users.records.update(user.id, { onlineCvId: online.id })
  const workIn = (id: number) => resumes.whole(resumes.records.get(id)!).info[0].practice

  // One that was deleted since is corrected no more.
  const { id: former } = await call(`app/cv/copyCv?id=${online.id}`)
  resumes.records.update(former, { delFlag: 0 })
  const { id } = await call(`app/cv/copyCv?id=${online.id}`)
  await call('app/cv/updatePracticeExperience', { id: workIn(id)[0].id, jobDescription: '<p>护理病人</p>' })
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: true, replaced: [], removed: [] })
  await call('app/cv/takeCorrections', {})
  expect(workIn(online.id).map(({ jobDescription }) => jobDescription)).toEqual(['<p>护理病人</p>'])

  // Nothing is old where both were corrected alike.
  for (const resume of [id, online.id])
    await call('app/cv/updatePracticeExperience', { id: workIn(resume)[0].id, companyName: '市第一医院' })
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: false })

  // Older copies remember less of their owner.
  const origins = store.records('resumeOrigin')
  const { id: known, content } = origins.first({ resumeId: online.id })!
  origins.update(known, { content: { ...content, contacts: { phone: '' } } })
  resumes.basics.update(resumes.basic(id).id, { headImg: 'a.png' })
  change(services)
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: false })
  await call('app/cv/updateCvBasicInfoByResumeId', { resumeId: id, nowCityName: '武汉' })
  expect(await call('app/filecollection/getMyAllFileList')).toMatchObject({ ifCorrected: true })
})

it('letters follow the online resume, also to another one, and without it the one that they were written with', async () => {
  const { fetch, services: { jobEmails, sessions, users } } = createServer()
  const user = users.create({ tel: '13800000000', ifLifeMember: 1 })
  const call = callsFrom(sessions.start(user), fetch)
  const { id } = await call('app/cv/addResume?lang=0')
  const reach = (resumeId: number, phone: string) => call('app/cv/updateCvBasicInfoByResumeId', { resumeId, phone })
  await reach(id, '13800000000')
  const letter = jobEmails.create(user, { emailTitle: '13800000000', lang: 0 })
  await reach(id, '13900000001')
  const { id: other } = await call('app/cv/addResume?lang=0')
  const { id: deleted } = await call(`app/cv/copyCv?id=${id}`)
  await call('app/cv/updateResumeEntity', { id: deleted, delFlag: 0 })
  const named = () => jobEmails.owned(letter.id, users.get(user.id)!).emailTitle
  for (const phone of ['13900000003', '13900000001']) {
    await reach(other, phone)
    await reach(id, phone)
    expect(named()).toBe(phone)
  }
  await reach(other, '13900000002')
  expect(named()).toBe('13900000001')
  await call('app/user/perfectRecommentdInfo', { onlineCvId: id })
  expect(named()).toBe('13900000001')
  await call('app/user/perfectRecommentdInfo', { onlineCvId: other })
  expect(named()).toBe('13900000002')
})
