// @vitest-environment node
import { Buffer } from 'node:buffer'
import { blankApplicant, projectStates } from '@domain/projects/projectApplications'
import { createServer } from '@server/app'
import { emptySource } from '@server/services/resumes/resumes'
import { expect, it, vi } from 'vitest'

/**
 * The server reads its clock from this variable, so a test moves time by assigning to it. All
 * tests share the one server, so a test that moves the clock has to set it back to 4 March 2026,
 * or terms that later tests choose would already have begun.
 */
let time = new Date('2026-03-04T10:00:00')
const { services } = createServer({ now: () => time })
const {
  desk,
  earnings,
  files,
  outbox,
  printer,
  projectApplications: applications,
  projectHandIns,
  projects,
  promoters,
  resumes,
  users,
} = services

/**
 * The guardian's name contains a tag on purpose: the contract test checks that it reaches the
 * printer escaped.
 */
const pupil = {
  ...blankApplicant,
  userName: '阿哲',
  firstName: 'LIN',
  lastName: 'ZHE',
  sex: '男',
  idCard: '110101201401011234',
  birthTime: '2014-01-01',
  phone: '13800000000',
  email: 'azhe@example.com',
  wechat: 'azhe',
  ifDrugAllergy: '青霉素',
  schoolName: '河湾小学',
  schoolGrade: '六年级',
  emergencyContact: '林<b>海',
  emergencyContactRelation: '父亲',
  emergencyContactPhone: '010-62010000',
}
/**
 * The form is written without cvId; the test about a deleted resume adds one of its own.
 */
const { cvId: _, ...typed } = pupil

const named = (name: string) => projects.records.first({ projectName: name })!
/**
 * Picks the first project for pupils whose earliest listed open term costs something. This runs
 * once, at the starting time of the clock, and needs every project of that group to have an open
 * term then.
 */
const [priced] = projects.records.find({ projectCrowd: 1 }).filter(project => projects.openTerms(project)[0].price)
/**
 * Takes the first term that is open at the current test time, so the same project can give another
 * term after the clock has moved.
 */
const choice = ({ id }: { id: number }) => ({ id, termId: projects.openTerms(projects.get(id))[0].id })
/**
 * Starts a new application (id 0) with the user as stored now, not as the test first received it.
 * The default number has at most 16 characters: a random 0.52718281828459 gives
 * "20260.52718281828459", and without the dot, cut off, "2026052718281828".
 */
const begin = (
  user: { id: number },
  projectCrowd: 0 | 1,
  chosen: { id: number }[],
  applyNo = `2026${Math.random()}`.replace('.', '').slice(0, 16),
) =>
  applications.choose(users.get(user.id)!, {
    id: 0,
    applyNo,
    projectCrowd,
    shareUserId: 0,
    lastStep: 1,
    choices: chosen.map(choice),
  })
/**
 * Decides on the last entry of all applied projects, whichever test has made it. A test must
 * therefore add its own application before it calls this, and no other after that.
 */
const decide = (title: string, choice: string) =>
  desk.queues.find(queue => queue.title === title)!.decide(applications.applied.find({}).at(-1)!.id, choice, '')

it('contact data of a closed account is kept until the project is over and the fee can be refunded', () => {
  const user = users.create({})
  // This application is never handed in, so closing the account removes it, while the paid one
  // below has to stay.
  const { id: other } = begin(user, 0, [projects.records.first({ projectCrowd: 0 })!])
  const { id: applicationId } = applications.write(user, begin(user, 1, [priced]), typed, 2)
  const [{ id }] = applications.applied.find({ applicationId })
  // Sets the outcome directly, without handing in or any decision at the desk. Fees are counted in
  // hundredths of a yuan, so this is ¥100.
  applications.applied.update(id, { state: projectStates.admitted, ifPaid: 1, fee: 100_00 })
  services.accounts.close(user)
  expect(applications.records.get(other)).toBeUndefined()
  const { phone, ifDrugAllergy, emergencyContactPhone } = pupil
  const kept = () => applications.records.get(applicationId)
  // The number of the identity card goes at once, but whatever is needed during the project stays.
  expect(kept()).toMatchObject({ phone, ifDrugAllergy, emergencyContactPhone, idCard: '' })
  time = new Date('2027-03-04T10:00:00')
  services.deadlines.runDue()
  // A year later the health data and the emergency contact are cleared too. The phone number is
  // still there, and the mail below shows that the address is as well.
  expect(kept()).toMatchObject({ phone, ifDrugAllergy: '', emergencyContactPhone: '' })
  time = new Date('2026-03-04T10:00:00')
  decide('项目参加者', '已退费')
  expect(outbox.lastTo(pupil.email)).toMatchObject({ text: expect.stringContaining('项目费已退还') })
})

it('a guardian signs the contract of a pupil, who is admitted, and refunded', async () => {
  // No real PDF is made. The spy also records the HTML that would have been printed, which is
  // checked below.
  const print = vi.spyOn(printer, 'document').mockResolvedValue(Buffer.from('%PDF'))
  const promoter = users.create({})
  promoters.saveDetails(promoter, { name: '陈', phone: '13800000009', wechat: 'chen', title: '' })
  promoters.decide(promoters.application(promoter)!.id, true, '')
  promoters.chooseModel(promoter, 1)
  // The application itself names no sharer (begin passes 0), so the promoter's reward below
  // depends on this link between the accounts.
  const user = users.create({ shareLinkId: promoter.id })
  const begun = begin(user, 1, [priced])
  const written = applications.write(user, begun, typed, 2)
  await expect(projectHandIns.handIn(user, written)).rejects.toThrow('第4步：请监护人签名')
  // An image that someone else has uploaded is refused as if it didn't exist.
  const stranger = files.save(Buffer.from('1'), 'a.png', users.create({}))
  expect(() => applications.write(user, written, { signUrl: stranger.url })).toThrow('图片不存在')

  const { url: signUrl } = files.save(Buffer.from('ink'), 'sign.png', user)
  await projectHandIns.handIn(user, applications.write(user, written, { signUrl }))
  // The second argument of the first call is the HTML of the contract. The signature is embedded
  // in it as a data URL.
  expect(print.mock.calls[0][1]).toContain(`林&lt;b&gt;海（父亲）签名：<img src="data:image/png;base64,${Buffer.from('ink').toString('base64')}"`)
  expect(() => applications.getEditable(begun.id, user)).toThrow('正在审核')

  decide('项目申请', '通过')
  const [{ fee, termId }] = applications.projectsOf(begun).map(applications.shown)
  // Prices are in yuan and fees in hundredths, hence the factor 100. This user gets no reduction.
  expect(fee).toBe(projects.terms.get(termId)!.price * 100)
  expect(desk.queues.find(({ title }) => title === '项目缴费')!.waiting()[0].title).toContain(`¥${fee / 100}`)
  expect(outbox.lastTo(pupil.email)).toMatchObject({
    text: expect.stringContaining(`/pages/project/applyResultV2?applyNo=${begun.applyNo}`),
    attachments: [{ name: `中小学生项目合同-${priced.projectName}.pdf` }],
  })
  // The project is accepted but not paid yet, so the admission must still be closed.
  const [applied] = applications.projectsOf(begun)
  expect(() => applications.admission(applied.id, user)).toThrow('还没有被这个项目录取')
  decide('项目缴费', '已缴费，录取')
  expect(applications.admission(applied.id, user).application.userName).toBe('阿哲')
  // The reward is 3% of the fee, converted to yuan: a fee of 500000 (¥5000) would give 500000 * 3
  // / 10000 = 150.
  expect(earnings.rewards(promoter)).toBe(applications.applied.get(applied.id)!.fee * 3 / 100_00)
  decide('项目参加者', '已退费')
  expect(earnings.rewards(promoter)).toBe(0)
  expect(() => applications.admission(applied.id, user)).toThrow('项目费已退还')

  // The contract promises that health data is deleted.
  time = new Date('2027-03-04T10:00:00')
  // The deletion also covers a project that has been refunded; the name remains.
  services.deadlines.runDue()
  expect(applications.get(begun.applyNo, user)).toMatchObject({ userName: '阿哲', ifDrugAllergy: '' })
  time = new Date('2026-03-04T10:00:00')
})

it('a guardian must sign again if the term or a name in the contract changes', async () => {
  const user = users.create({ tel: '13800000007' })
  const begun = begin(user, 1, [priced])
  const [first, later] = projects.openTerms(projects.get(priced.id))
  const { url: signUrl } = files.save(Buffer.from('ink'), 'sign.png', user)
  const form = () => applications.getEditable(begun.id, user)
  // signedTerms names the terms that the guardian has seen while signing. They are compared with
  // the terms chosen at that moment.
  const sign = (termId: number) => applications.write(user, form(), { signUrl, signedTerms: [termId] }).signUrl
  const choose = (termId: number) => applications.chooseProjects(form(), [{ id: priced.id, termId }])
  expect(sign(first.id)).toBe(signUrl)
  // Choosing the same term again changes nothing in the contract, so the signature survives;
  // another term empties it.
  choose(first.id)
  expect(form().signUrl).toBe(signUrl)
  choose(later.id)
  expect(form().signUrl).toBe('')
  // The guardian signs a page that still shows the first term, although the later one has been
  // chosen meanwhile.
  expect(() => sign(first.id)).toThrow('刚刚改过')
  expect(sign(later.id)).toBe(signUrl)
  // The signature is only valid for this guardian's name.
  expect(applications.write(user, form(), { emergencyContactPhone: '13900000000' }).signUrl).toBe(signUrl)
  expect(applications.write(user, form(), { emergencyContact: '陈静' }).signUrl).toBe('')
})

it('an application can\'t be submitted with a term that has begun or a deleted resume', async () => {
  const user = users.create({ tel: '13800000008' })
  const project = named('一个人管一家海外小店')
  const begun = begin(user, 0, [project])
  const resume = resumes.create(user, { ...emptySource(0), resumeName: '投递版' })
  const written = applications.write(user, begun, { ...typed, cvId: resume.id, address: '北京', schoolName: '' })
  // A delFlag of 0 marks the resume as deleted. The record stays, so the message can still name
  // it.
  resumes.records.update(resume.id, { delFlag: 0 })
  await expect(projectHandIns.handIn(user, written)).rejects.toThrow('第6步：所附的简历「投递版」已经删除')
  time = new Date('2026-12-04T10:00:00')
  // The resume is still deleted here, yet the message is about step 1: the terms are checked
  // before the attachment.
  await expect(projectHandIns.handIn(user, written)).rejects.toThrow(`第1步：请重新选择「${project.projectName}」的时间段`)
  time = new Date('2026-03-04T10:00:00')
})

it('a refused project is submitted again only once, even from two devices at the same time', async () => {
  vi.spyOn(printer, 'document').mockResolvedValue(Buffer.from('%PDF'))
  const user = users.create({ tel: '13800000010' })
  const two = projects.records.find({ projectCrowd: 0 }).slice(0, 2)
  const form = applications.write(user, begin(user, 0, two), { ...typed, address: '北京' })
  await projectHandIns.handIn(user, form)
  applications.projectsOf(form).forEach(project => applications.setState(project, projectStates.refused))
  // Only the first of the two refused projects is handed in again. This function isn't async, so
  // an error from getEditable would end the test instead of rejecting; both calls must get past
  // it, and the second has to fail inside handIn.
  const again = () => projectHandIns.handIn(user, applications.getEditable(form.id, user), [two[0].id])
  const sent = await Promise.allSettled([again(), again()])
  expect(sent.map(({ status }) => status)).toEqual(['fulfilled', 'rejected'])
  // The first project was submitted, refused and submitted again, which makes three steps. The
  // other stays at two.
  expect(applications.projectsOf(form).map(({ steps }) => steps.length)).toEqual([3, 2])
})

it('the same person can\'t apply twice for a term, except after a refund', async () => {
  vi.spyOn(printer, 'document').mockResolvedValue(Buffer.from('%PDF'))
  const [mother, father] = ['13800000011', '13800000012'].map(tel => users.create({ tel }))
  const [project] = projects.records.find({ projectCrowd: 0 })
  const apply = (idCard = '11010120140101123X', by = mother) => {
    const form = applications.write(by, begin(by, 0, [project]), { ...typed, address: '北京', idCard })
    return projectHandIns.handIn(by, form).then(() => applications.projectsOf(form)[0])
  }
  // The card number ends in a small x here and in a capital X in the next call. Both must count as
  // the same person.
  const first = await apply('11010120140101123x')
  await expect(apply()).rejects.toThrow('阿哲已经申请过')
  // One account may apply for several people, so another card number is accepted and gives the
  // staff no note.
  const { id } = await apply('110101201501011234')
  const noteOf = (id: number) => desk.queues.find(({ title }) => title === '项目申请')!.waiting({ id })[0].context
  expect(noteOf(id)).not.toContain('另一份申请')
  // The same person applying from another account isn't stopped, but the staff are told about it.
  expect(noteOf((await apply(undefined, father)).id)).toContain('另一份申请')
  applications.setState(first, projectStates.refunded)
  await apply()
})

it('applicants for a free project are admitted at once, and listed for the staff', () => {
  const user = users.create({})
  const begun = begin(user, 0, [named('一个人管一家海外小店')])
  // Skips handing in, as only the decision of the staff matters here.
  applications.setState(applications.projectsOf(begun)[0], projectStates.submitted)
  decide('项目申请', '通过')
  expect(applications.projectsOf(begun)[0]).toMatchObject({ state: projectStates.admitted, ifPaid: 0 })
  // The lengths of the arrays must match as well, so participants admitted in earlier tests have
  // to be refunded by now. The entry is read-only because nothing was paid that could be refunded.
  expect(desk.queues.find(({ title }) => title === '项目参加者')!.waiting()).toMatchObject([{ isReadOnly: true }])
})

it('a second application takes over the data of the first, but not the signature', () => {
  const user = users.create({ tel: '13800000003', userName: '林海' })
  const first = begin(user, 1, [priced])
  // The phone number comes from the account, but the account's name doesn't, as the applicant is a
  // pupil.
  expect(first).toMatchObject({ userName: '', phone: '13800000003' })
  applications.write(user, first, { ...typed, signUrl: '' })
  const entry = { applicationId: first.id, userId: user.id, schoolName: '河湾小学', place: 1 }
  applications.education.insert(entry as never)
  const second = begin(user, 1, [priced])
  // Health data has to be typed again, like the signature, and the form starts at its first step.
  expect(second).toMatchObject({ userName: '阿哲', idCard: typed.idCard, ifDrugAllergy: '', signUrl: '', lastStep: 1 })
  expect(applications.education.find({ applicationId: second.id })).toMatchObject([{ schoolName: '河湾小学' }])
})

it('an application is for one or two projects for the same age group, whose terms haven\'t begun', () => {
  const user = users.create({})
  const [one, two, three] = projects.records.find({ projectCrowd: 0 })
  expect(() => begin(user, 0, [one, two, three])).toThrow('最多仅支持选择2个项目')
  expect(() => begin(user, 0, [priced])).toThrow('有自己的申请表')
  expect(() => begin(user, 0, [])).toThrow('请选择项目')
  // The term is picked before the clock moves; afterwards choice would look for one that is still
  // open.
  const late = choice(one)
  time = new Date('2026-09-01T10:00:00')
  expect(() => applications.choose(user, { id: 0, applyNo: '20260901101112', projectCrowd: 0, shareUserId: 0, choices: [late] })).toThrow('已经开始')
  time = new Date('2026-03-04T10:00:00')

  // First a retry with the same application number, then another user's request with that number.
  const first = begin(user, 0, [one], '20260304101112')
  // The retry returns the existing application even though it chooses more projects. For another
  // user the number is taken, so it goes up by one.
  expect(begin(user, 0, [one, two], '20260304101112').id).toBe(first.id)
  expect(begin(users.create({}), 0, [one], '20260304101112').applyNo).toBe('20260304101113')
})
