/*
 * Tests the calls that add, change, order and remove the entries of a resume, and their effects on
 * the account. Each test starts with `open`, which builds a server with two users and one resume,
 * then sends calls as the owner or as the stranger. Results are read back through `list` or
 * straight from the services, because the order and visibility that are stored matter more than
 * the answers. Entries carry `delFlag` 1 when shown and 0 when blank or deleted.
 */
import type { SectionEntry } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { samples } from '@domain/resumes/samples'
import { sectionEntries } from '@domain/resumes/sectionEntries'
import { sectionKeys, sections } from '@domain/resumes/sections'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'
import { emptySource } from '../../services/resumes/resumes'
import { change as showSchools } from '../../steps/590-onlineSchools'

/**
 * The clock can be replaced, because the profile tests depend on which dates have already passed.
 */
function open(now = () => new Date()) {
  const { fetch, services } = createServer({ now })
  const [user, other] = ['13800000000', '13900000000'].map(tel => services.users.create({ tel, ifLifeMember: 1 }))
  // The empty `info` replaces the one of the empty source, so that `list` returns just what a test
  // adds itself.
  const resume = services.resumes.create(user, { ...emptySource(0), info: {} })
  const as = (who: typeof user) => {
    const post = callsFrom(services.sessions.start(who), fetch)
    return { post, get: (path: string, query: object = {}) => post(`${path}?${new URLSearchParams(query as any)}`) }
  }
  // Fetches the record again on each call, since `resume` was captured before the test changed
  // anything.
  const list = <Key extends SectionKey>(section: Key) =>
    sectionEntries(services.resumes.whole(services.resumes.records.get(resume.id)!), section)
  return { services, resume, list, owner: as(user), stranger: as(other), user }
}

/**
 * Sections made of groups have other calls for their entries, which the test of skill groups
 * covers.
 */
const withEntries = sectionKeys.filter(key => sections[key].form !== 'groups')
it.each(withEntries)('%s: only the owner adds, changes, reads and removes entries', async (section) => {
  const { owner, stranger, resume, list, services } = open()
  const { paths, name, text, form } = sections[section]
  // With `delFlag` 0 the entry is stored blank: it has an id for later updates, but isn't listed
  // until an update shows it.
  const first = await owner.post(paths.addBlank ?? paths.add!, { resumeId: resume.id, sort: 1, delFlag: 0 })
  const { id } = first.data as SectionEntry
  expect(first[sections[section].entity].id).toBe(id)
  expect(list(section)).toEqual([])

  // Besides the new text, this sends a script to be sanitized and ids that must not move the entry
  // to another resume.
  const change = { id, [name]: '甲', [text]: '<p onclick="x()">写<script>alert(1)</script></p>', delFlag: 1, resumeId: 99, userId: 99 }
  expect((await stranger.post(paths.update, change)).code).toBe(404)
  // An entry can be changed only through the path of its own section. When the section is `skill`,
  // this is the right path, so the call succeeds and the next one just repeats it.
  expect((await owner.post(sections.skill.paths.update, change)).code).toBe(section === 'skill' ? 0 : 404)
  expect((await owner.post(paths.update, change)).code).toBe(0)
  // A certificate is compared by name, because its text isn't treated as rich text. The other
  // kinds must lose the handler and the script but keep the paragraph.
  expect(list(section)).toMatchObject([{ id, resumeId: resume.id, ...form === 'cert' ? { cert: '甲' } : { [text]: '<p>写</p>' } }])
  // Showing an entry also shows its section, otherwise the new text would stay invisible.
  expect(services.resumes.sections.first({ resumeId: resume.id, resumeModule: section })!.delFlag).toBe(1)

  expect((await owner.get(paths.read!, { id, resumeId: resume.id })).experience.id).toBe(id)
  expect((await stranger.get(paths.read!, { id, resumeId: resume.id })).code).toBe(404)
  // Deleting is an update too: the row stays and merely leaves the list.
  await owner.post(paths.update, { id, delFlag: 0 })
  expect(list(section)).toEqual([])
})

it('keeps the order that the user has chosen', async () => {
  const { owner, resume, list } = open()
  const ids: number[] = []
  for (const [index, companyName] of ['甲', '乙', '丙'].entries())
    ids.push((await owner.post('app/cv/addPracticeExperience', { resumeId: resume.id, companyName, sort: index + 1 })).data.id)
  const order = () => list('practice').map(item => item.companyName).join('')
  // `lastId` names the entry that is now above. 丙 moves from index 2 to the index of 乙, which is
  // 1, and 甲乙丙 becomes 甲丙乙.
  await owner.get('app/cv/updateMovePracticeExperience', { lastId: ids[2], nextId: ids[1] })
  expect(order()).toBe('甲丙乙')
  // The call names only two of three entries. 丙 isn't lost but follows the named ones.
  await owner.post('app/cv/sortPracticeExperience', { practice: [{ id: ids[1] }, { id: ids[0] }] })
  expect(order()).toBe('乙甲丙')
  // Without dates, the requested place counts: `sort` 1 is index 0, and the others move down.
  await owner.post('app/cv/addPracticeExperience', { resumeId: resume.id, companyName: '新', sort: 1 })
  expect(order()).toBe('新乙甲丙')
})

it('places a new entry by its date, unless the others have another order', async () => {
  const { owner, resume, list } = open()
  // Fills in an entry step by step like the editor: blank, then shown with a name, then a start
  // and an end. The start is the same for each, so only the end can decide the order.
  async function add(companyName: string, endTime: string) {
    const { paths } = sections.practice
    const { data: { id } } = await owner.post(paths.add!, { resumeId: resume.id, sort: list('practice').length + 1, delFlag: 0 })
    // Some users write the text first, so that the entry is shown before it has dates.
    await owner.post(paths.update, { id, companyName, delFlag: 1 })
    await owner.post(paths.update, { id, startTime: '2010-09' })
    await owner.post(paths.update, { id, endTime })
    return list('practice').map(item => item.companyName).join('')
  }
  await add('旧', '2012-03')
  await add('新', '2025-06')
  expect(await add('中', '2018-01')).toBe('新中旧')
  const [latest, , oldest] = list('practice')
  // Puts the oldest first and leaves out 中, which goes last. The list is now 旧新中 and no longer
  // runs from newest to oldest.
  await owner.post('app/cv/sortPracticeExperience', { practice: [oldest, latest].map(({ id }) => ({ id })) })
  // 末 has the latest end, but sorting by date would destroy the chosen order. It was added with
  // `sort` 4, so it is shown at index 3 and stays there when it gets its dates.
  expect(await add('末', '2026-01')).toBe('旧新中末')
})

it('keeps the entries of several custom sections apart', async () => {
  const { owner, resume, list, services } = open()
  const { cvModule } = await owner.post('app/cv/addResumeModule', { resumeId: resume.id, customModuleName: '志愿服务' })
  const add = (customName: string, customModuleId?: number) => owner.post('app/cv/addCustomInfo', { resumeId: resume.id, customName, customModuleId })
  // Without a section id, the entry goes to the first custom section, not to the one just created.
  const { data: first } = await add('甲')
  const { data: second } = await add('乙', cvModule.id)
  const { data: third } = await add('丙', cvModule.id)
  expect(first.customModuleId).not.toBe(cvModule.id)
  // `first` belongs to the other section. It must be ignored here, neither moved into this section
  // nor counted in its order.
  await owner.post(`app/cv/sortCustomInfo/${cvModule.id}`, { custom: [first, third, second] })
  expect(list('custom').filter(item => item.customModuleId === cvModule.id).map(item => item.customName)).toEqual(['丙', '乙'])
  expect((await add('丁', 9999)).code).toBe(404)

  // A section that was deleted on another device comes back when one of its entries is saved.
  await owner.post('app/cv/updateResumeModule', { id: cvModule.id, delFlag: -1 })
  await owner.post('app/cv/updateCustomInfo', { id: second.id, customName: '乙队', delFlag: 1 })
  expect(services.resumes.sections.get(cvModule.id)!.delFlag).toBe(1)
})

it('creates skill groups once, and sorts and deletes their entries', async () => {
  const { owner, stranger, resume, list } = open()
  const seed = {
    resumeId: resume.id,
    skillOrCert: [
      { type: '1', customName: '技能', skillorcertInfoEntityList: [{ name: 'Java', describe: '' }] },
      { type: '2', customName: '证书' },
    ],
  }
  await owner.post('app/cv/addSkillOrCert', seed)
  // The same call again must not create the groups a second time.
  await owner.post('app/cv/addSkillOrCert', seed)
  expect(list('skillOrCert').map(group => group.customName)).toEqual(['技能', '证书'])
  const mainId = list('skillOrCert')[0].id
  // A name of spaces counts as empty.
  expect((await owner.post('app/cv/insertSkillOrCert', { mainId, name: ' ' })).msg).toBe('请输入名称')
  const { cvSkillorcertInfo: python } = await owner.post('app/cv/insertSkillOrCert', { mainId, name: 'Python', describe: '熟练' })
  const names = () => list('skillOrCert')[0].skillorcertInfoEntityList!.map(entry => entry.name)
  // Only Python is named, so it comes first and Java follows.
  await owner.post('app/cv/sortCvSkillOrCertSon', { skillOrCertSon: [python] })
  expect(names()).toEqual(['Python', 'Java'])
  expect((await stranger.get('app/cv/deleteSkillOrCert', { id: python.id })).code).toBe(404)
  await owner.get('app/cv/deleteSkillOrCert', { id: python.id })
  expect(names()).toEqual(['Java'])
})

it('copies the latest school of the online resume to the profile', async () => {
  // The fixed date lies after 2026 but within 2027, which the years of graduation below rely on.
  const { owner, services, user } = open(() => new Date('2027-03-01'))
  const online = services.resumes.create(user, emptySource(0), { ifOnline: 1 })
  // The first school has no end and isn't marked as current, so it must not win. Of the other two,
  // 2024-06 is later than 2020-06.
  for (const [schoolName, endTime] of [['没有结束', ''], ['本科学校', '2024-06'], ['高中', '2020-06']]) {
    const { data } = await owner.post('app/cv/addEducationExperience', { resumeId: online.id })
    // The profile follows this update, not the adding of the blank entry before it. The level is
    // sent as a number, but the account keeps it as text.
    await owner.post('app/cv/updateCvEducationById', { id: data.id, schoolName, endTime, educationBackground: 4 })
  }
  expect(services.users.get(user.id)).toMatchObject({ schoolName: '本科学校', graduationYear: '2024-06', educationBackground: '4' })

  // Current students have no date of graduation.
  const { data } = await owner.post('app/cv/addEducationExperience', { resumeId: online.id })
  await owner.post('app/cv/updateCvEducationById', { id: data.id, schoolName: '研究生院', startTime: '2024-09', ifNow: 1, educationBackground: 5 })
  expect(services.users.get(user.id)).toMatchObject({ schoolName: '研究生院', graduationYear: '', educationBackground: '5' })
  // The account may contain the year of graduation, which may have passed although the resume still says 至今.
  for (const graduationYear of ['2027', '2026']) {
    services.users.records.update(user.id, { graduationYear })
    // Changes only the subject, so the year in the account must survive, whether it is still
    // running (2027) or over (2026).
    await owner.post('app/cv/updateCvEducationById', { id: data.id, specialtyName: '机械' })
    expect(services.users.get(user.id)).toMatchObject({ schoolName: '研究生院', graduationYear })
  }
  await owner.post('app/cv/updateCvEducationById', { id: data.id, endTime: '2026-06', ifNow: 0 })
  const { data: next } = await owner.post('app/cv/addEducationExperience', { resumeId: online.id })
  await owner.post('app/cv/updateCvEducationById', { id: next.id, schoolName: '商学院', startTime: '2026-09', ifNow: 1 })
  // The year is empty again: the date of the former school must not be carried over to the new
  // one.
  expect(services.users.get(user.id)).toMatchObject({ schoolName: '商学院', graduationYear: '' })
})

it('the education section of an online resume can\'t be hidden', async () => {
  const { owner, services, user } = open()
  const { sections } = services.resumes
  const online = services.resumes.create(user, emptySource(0), { ifOnline: 1 })
  const { id } = sections.first({ resumeId: online.id, resumeModule: 'education' })!
  expect((await owner.post('app/cv/updateResumeModule', { id, delFlag: 0 })).msg).toContain('不能隐藏')
  // Hides the section directly in the store, which the call has just refused, to check that the
  // step shows it again.
  sections.update(id, { delFlag: 0 })
  showSchools(services)
  expect(sections.get(id)!.delFlag).toBe(1)
})

const withCustom = samples.filter(({ info }) => info.custom?.length).map(sample => [sample.title, sample] as const)
it.each(withCustom)('%s keeps its custom section in a new resume', (_, sample) => {
  const { services, user } = open()
  // Spreads the sample into a new object, since the samples are shared between tests.
  const made = services.resumes.create(user, { ...sample })
  const copy = services.resumes.copy(made)
  for (const { info: [{ custom }], sort } of [made, copy].map(resume => services.resumes.whole(resume))) {
    const row = sort.find(({ resumeModule }) => resumeModule === 'custom')!
    // The entries must point to the section row of their own resume. If the copy kept the ids of
    // `made`, its entries would belong to a section elsewhere.
    expect(custom.map(({ customModuleId }) => customModuleId)).toEqual(sample.info.custom!.map(() => row.id))
    // Deletes the section but not its entries, which prepares the last check: another copy must
    // leave such entries out.
    services.resumes.sections.update(row.id, { delFlag: -1 })
  }
  expect(services.resumes.whole(services.resumes.copy(copy)).info[0].custom).toEqual([])
})

it('a resume also tells the owner\'s name to employers, and the wanted city to the job search', async () => {
  const { owner, resume, services, user } = open()
  // 火星 isn't a city, so only 成都 may reach the job search.
  await owner.post('app/cv/updateCvBasicInfoByResumeId', { resumeId: resume.id, name: '罗雨欣', targetCityName: '成都、火星' })
  expect(services.resumes.nameOf(user)).toBe('罗雨欣')
  expect(services.users.jobInfo(user)!.preferenceCity).toBe('成都')
  await owner.post('app/cv/updateCvBasicInfoByResumeId', { resumeId: resume.id, targetCityName: '北京' })
  // The wanted city is only filled in once. A later change in the resume doesn't replace what the
  // account already has.
  expect(services.users.jobInfo(user)!.preferenceCity).toBe('成都')
})
