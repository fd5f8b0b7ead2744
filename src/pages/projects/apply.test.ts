/*
 * Follows applications for projects from the first choice of a term to admission, and also covers
 * visitors who only leave their contact details. The form saves each step on the server,
 * submission creates an entry in a staff queue, and the staff's decision changes what the
 * applicant sees. Most trouble is provoked on purpose: lost or delayed responses, a lost
 * connection, a second device and a clock that passes the start of a term. The tests check that
 * repeating a step adds nothing twice and that unsent input isn't lost.
 */
import type { Services } from '@server/services'
import { Buffer } from 'node:buffer'
import { projectStates } from '@domain/projects/projectApplications'
import { expect, it, vi } from 'vitest'
import { cardOf } from '@/common/shareCards'
import { openPage } from '@/platform/pages'
import { visiblePage } from '@/platform/stack'
import { codeTo } from '../../../tests/codes'
import { openApp, student } from '../../../tests/kit'

/**
 * A complete set of personal data, from which tests leave out or override single fields.
 * Characters 7 to 14 of idCard are 20050101 and have to agree with birthTime.
 */
const person = {
  userName: '王小红',
  firstName: 'WANG',
  lastName: 'XIAOHONG',
  sex: '女',
  idCard: '110101200501011234',
  birthTime: '2005-01-01',
  phone: '13800000000',
  email: 'xiaohong@example.com',
  wechat: 'xiaohong',
  address: '北京市学院路1号',
  emergencyContact: '王芳',
  emergencyContactRelation: '母亲',
  emergencyContactPhone: '010-62010000',
}

function printed({ printer }: Services) {
  // Replaces the printing of documents with a tiny buffer, so that submitting and admitting don't
  // depend on a real PDF being made.
  return vi.spyOn(printer, 'document').mockResolvedValue(Buffer.from('%PDF'))
}

/** Decides on the first entry of a queue. */
function decide({ desk, store }: Services, title: string, choice: string, remark = '') {
  // The queue must exist and have an entry waiting; otherwise this throws. Call it only after the
  // submission has reached the server.
  const queue = desk.queues.find(entry => entry.title === title)!
  store.transaction(() => queue.decide(queue.waiting()[0].id, choice, remark))
}

it('an application is interrupted, continued, refused, corrected and admitted', async () => {
  const app = await openApp('/pages/project/apply?projectId=1', { as: student, at: '2026-03-02T10:00:00', given: services => printed(services) })
  const { outbox, projectApplications: applications, projects } = app.services
  // The project needs two open terms: the first is chosen now and begins before the correction,
  // the second replaces it.
  const [first, second] = projects.openTerms(projects.get(1))
  // The pages show days with dots, so 2026-03-09 is found as 2026.03.09.
  const dotted = (day: string) => day.replaceAll('-', '.')

  await app.tap('保存，下一步')
  await app.sees('请选择时间段')
  await app.tap(dotted(first.gmtStart))
  app.loseResponse('submitProjectTermInfo')
  await app.tap('保存，下一步')
  await app.sees('网络不给力')
  await app.tap('保存，下一步')
  await app.sees('中文姓名')
  // The first attempt had created the application before its response was lost. The repeated one
  // must find it, so there is still one.
  expect(applications.records.count({ userId: app.user.id })).toBe(1)

  // An incomplete step is saved, too, even without a connection.
  await app.type('中文姓名', '王小')
  app.disconnect()
  await app.tap('返回')
  await app.tap('先离开')
  await app.at('pages/project/home')
  app.reconnect()
  // Both identifiers are needed: id links the education and English entries and is used for
  // editing, applyNo finds the application and what was submitted from it.
  const [{ id, applyNo }] = applications.records.find({ userId: app.user.id })
  await app.tap('我的')
  await app.tap('项目申请')
  await app.sees('未提交')
  await app.tap('给老街重画一百块招牌')
  await app.sees('王小')
  await app.type('中文姓名', '王小红')
  await app.tap('保存，下一步')
  await app.sees('请完善姓氏拼音')
  await app.tap('返回')
  await app.at('pages/project/myApply')
  // Fills in the remaining personal data through the service instead of typing each field. The
  // application has to be opened again to show it.
  applications.write(app.user, applications.getEditable(id, app.user), person)
  await app.tap('给老街重画一百块招牌')
  await app.sees('WANG')
  // The date of birth is taken from the identity card number.
  await app.type('身份证号码', '110101200502031234')
  // Characters 7 to 14, 20050203, become 2005.02.03. Typing person.idCard afterwards restores the
  // right date.
  await app.sees('2005.02.03')
  await app.type('身份证号码', person.idCard)
  await app.tap('保存，下一步')

  await app.tap('添加教育经历')
  for (const [school, degree] of [['河湾中学', '高中'], ['临江大学', '本科']]) {
    await app.type('学校', school)
    await app.type('专业', '设计')
    await app.tap('入学年份')
    await app.tap('确认')
    await app.tap('学历（本段）')
    await app.tap(degree)
    await app.tap('完成')
    await app.sees(school)
    // A subject was typed for the secondary school as well, but the list must not show it. The
    // form for the second school is opened only here, after the first entry is listed.
    if (degree === '高中') {
      await app.misses('设计')
      await app.tap('添加教育经历')
    }
  }
  await app.tap('临江大学')
  await app.type('绩点', '3.3/5.0')
  await app.tap('完成')
  await app.sees('设计 | 3.3/5.0')
  await app.tap('上移临江大学')
  // The move is saved in the background, so the order by `place` on the server is polled until the
  // university comes first.
  await vi.waitFor(() =>
    expect(
      applications.education.find({ applicationId: id }, { by: 'place' }).map(({ schoolName }) => schoolName),
    ).toEqual(['临江大学', '河湾中学']),
  )
  await app.tap('保存，下一步')
  await app.sees('英语水平')
  const exams = () => applications.english.find({ applicationId: id })
  // Enters an exam whose response gets lost, and returns once the server has it as the last entry.
  // The form is still open then, and the caller decides whether to go on editing or to go back.
  async function loseExam(examName: string) {
    await app.tap('添加英语成绩')
    await app.type('考试名称', examName)
    await app.type('分数', '512')
    await app.tap('考试时间')
    await app.tap('确认')
    app.loseResponse('submitProjectEngInfo')
    await app.tap('完成')
    await vi.waitFor(() => expect(exams().at(-1)).toMatchObject({ examName }))
  }
  await loseExam('四级')
  // The server has stored the English test, although its response got lost. Further changes belong to the same entry.
  await app.type('其他说明', '口语B')
  await app.tap('完成')
  await app.at('pages/project/apply')
  await app.sees('口语B')
  expect(exams()).toMatchObject([{ examName: '四级', remark: '口语B' }])
  // If the user goes back after a lost response, the stored entry is listed, and the next one is added to the list.
  for (const examName of ['六级', '雅思']) {
    await loseExam(examName)
    await app.tap('返回')
    await app.sees(examName)
  }
  expect(exams().map(({ examName }) => examName)).toEqual(['四级', '六级', '雅思'])
  await app.tap('保存，下一步')
  await app.sees('紧急联系人')
  // The emergency contact was written together with the personal data, so this step can be passed
  // without typing.
  await app.tap('保存，下一步')
  await app.sees('核对申请表')
  await app.tap('提交申请')
  await app.sees('请勾选保证信息真实性')
  await app.tap('我保证填写的信息真实')
  app.loseResponse('submitProjectInfoToAudit')
  await app.tap('提交申请')
  // The server has the submission, but the page doesn't know. Before the button is tapped again,
  // the page must have stopped waiting for the response.
  await vi.waitFor(() => expect(applications.get(applyNo, app.user).state).toBe(1))
  await app.misses('正在提交')
  await app.tap('提交申请')
  await app.sees('我们将于1-2个工作日内')
  // The submission was sent twice but counts as one applicant.
  expect(projects.withDetails(projects.get(1)).applyNum).toBe(1)

  decide(app.services, '项目申请', '不通过', '没有写会做哪一样')
  // After the decision, reloading the page that confirms the submission opens the result.
  await app.reload()
  await app.at('pages/project/myApply')
  await app.sees('申请未通过')
  await app.tap('给老街重画一百块招牌')
  await app.sees('未通过原因：没有写会做哪一样')
  await app.tap('修改申请表')
  // Meanwhile the first term begins.
  app.clock(`${first.gmtStart}T09:00:00`)
  // At nine o'clock on its first day a term is no longer open. The old choice can't be kept, and
  // the second term must be picked.
  await app.tap(dotted(second.gmtStart))
  await app.tap('核对申请表')
  await app.sees('临江大学')
  await app.tap('我保证填写的信息真实')
  app.loseResponse('submitProjectInfoToAudit')
  await app.tap('提交申请')
  // The refused application goes back to `submitted` when the correction arrives. Waiting for this
  // makes sure that the next tap is a repetition.
  await vi.waitFor(() => expect(applications.applied.first({ applyNo })!.state).toBe(projectStates.submitted))
  await app.misses('正在提交')
  await app.tap('提交申请')
  await app.at('pages/project/applyResult')
  await app.misses('请选择项目')
  await app.tap('返回')
  await app.at('pages/project/myApply')
  const [applied] = applications.applied.find({ applyNo })
  // The history has one step for each real event. Had the repeated submission counted again, there
  // would be a fourth step.
  expect(applied.steps.map(({ state }) => state)).toEqual([
    projectStates.submitted,
    projectStates.refused,
    projectStates.submitted,
  ])

  decide(app.services, '项目申请', '通过')
  // Approval sends the request for payment with the agreement attached. It also puts the
  // application into the queue for payments, so the two decisions can't change places.
  expect(outbox.lastTo(person.email)).toMatchObject({ subject: '缴费通知书：给老街重画一百块招牌', attachments: [{ name: '项目参与协议-给老街重画一百块招牌.pdf' }] })
  decide(app.services, '项目缴费', '已缴费，录取')
  // Admission is for the term chosen in the correction, not for the one that was submitted first.
  expect(applications.admission(applied.id, app.user).applied).toMatchObject({ gmtStart: second.gmtStart, ifPaid: 1 })
  await app.tap('给老街重画一百块招牌')
  await app.tap('我的申请')
  await app.sees('已录取')
  await app.tap('给老街重画一百块招牌')
  await app.at('pages/projectmanage/index')
})

it('an unfinished application is mentioned before a new one can be continued, even on a slow connection', async () => {
  const app = await openApp('/pages/project/home', { as: student, at: '2026-03-02T10:00:00' })
  const { projectApplications: applications, projects } = app.services
  const [{ id: termId }] = projects.openTerms(projects.get(1))
  const choices = [{ id: 1, termId }]
  applications.choose(app.user, { id: 0, applyNo: '20260301101112', projectCrowd: 0, shareUserId: 0, choices })
  const late = app.delayResponses('checkIfNotSubmitApplyProject')
  void openPage('/pages/project/apply', { projectId: 1 })
  // `late` collects the responses held back. One entry means that the page has asked about
  // unfinished applications and is still waiting, so the form must not be usable yet.
  await vi.waitFor(() => expect(late).toHaveLength(1))
  await app.misses('保存，下一步')
  // Releases the held response; only now can the page offer to continue the earlier application.
  late.forEach(answer => answer())
  await app.tap('继续填写')
  await app.at('pages/project/myApply')
})

it('after conflicting changes on two devices, the user chooses what to submit', async () => {
  const app = await openApp('/pages/project/home', { as: student, at: '2026-03-02T10:00:00' })
  printed(app.services)
  const { projectApplications: applications, projects } = app.services
  const [{ id: termId }] = projects.openTerms(projects.get(1))
  const applyNo = '20260304101112'
  const choices = [{ id: 1, termId }]
  const { id } = applications.choose(app.user, { id: 0, applyNo, projectCrowd: 0, shareUserId: 0, choices })
  // Fetches the application again for each write, so that a write starts from what is stored at
  // that moment.
  const saved = () => applications.getEditable(id, app.user)
  applications.write(app.user, saved(), person)
  void openPage('/pages/project/apply', { applyNo, step: 5 })
  // Typed on step 5 and left while offline, this name exists only on the device. Step 6 is the
  // summary from which the application is submitted.
  await app.type('姓名', '王小红')
  app.disconnect()
  await app.tap('返回')
  await app.tap('先离开')
  app.reconnect()
  void openPage('/pages/project/apply', { applyNo, step: 6 })
  await app.tap('我保证填写的信息真实')
  // The server gets a different name after the summary was opened. Both sides now differ from what
  // was last shared, and submitting must ask instead of silently picking one; the local name wins
  // here because the user chooses it.
  applications.write(app.user, saved(), { emergencyContact: '李明' })
  await app.tap('提交申请')
  await app.tap('用这里写的')
  await vi.waitFor(() => expect(applications.get(applyNo, app.user)).toMatchObject({ state: 1, emergencyContact: '王小红' }))
})

it('visitors can ask for a call, and open a free lesson with a verified number', async () => {
  const app = await openApp('/pages/project/sh_investment?share_link_id=9')
  const { courses, desk, outbox, store } = app.services
  await app.tap('提交申请')
  await app.sees('请输入你的姓名!')
  // The keys are the ends of the field labels: 你的姓名 is typed into 请输入你的姓名.
  const lead = { 你的姓名: '小红', 你的学校: '临江大学', 你的手机号: '13800000000', 你的微信号: 'xiaohong' }
  for (const [label, text] of Object.entries(lead))
    await app.type(`请输入${label}`, text)
  app.loseResponse('submitApply')
  await app.tap('提交申请')
  await app.sees('网络不给力')
  await app.tap('提交申请')
  await app.sees('申请成功!')
  // Two submissions, of which the first lost its response, leave one lead. Its referrer '9' comes
  // from share_link_id in the address.
  expect(store.records('programmeLead').find({})).toMatchObject([{ projectId: 1, userName: '小红', referrer: '9' }])
  const calls = desk.queues.find(({ title }) => title === '想了解项目的人')!
  expect(calls.waiting()[0].details).toContain('走进十二家德国小工厂')

  void openPage('/pages/project/qmrv')
  await app.type('请输入姓名', '小红')
  await app.type('请输入手机号', '13800000000')
  await app.tap('获取验证码')
  // The code can be read only after the message has arrived in the outbox.
  await vi.waitFor(() => expect(outbox.lastTo('13800000000')).toBeTruthy())
  await app.type('请输入短信验证码', codeTo('13800000000', { outbox }))
  await app.type('请输入微信号', 'xiaohong')
  await app.type('请输入在读或毕业学校', '临江大学')
  app.loseResponse('saveQMRVApply')
  await app.tap('提交, 开始试听')
  await app.sees('网络不给力')
  await app.tap('提交, 开始试听')
  await app.at('pages/course/webview')
  await app.sees(courses.records.first({ courseName: '不知道做什么，先听这一门' })!.courseName)
  // Without changes, users who come back need no new code. The shared link has no personal data.
  await app.tap('返回')
  // The address has to end with the path itself, so nothing typed into the form can follow it as a
  // parameter.
  expect(cardOf(visiblePage.value!).url).toMatch(/qmrv$/)
  await app.type('请输入姓名', '小明')
  await app.tap('提交, 开始试听')
  await app.sees('请输入验证码')
  // The verification belongs to the data it was given for: another name asks for a code, and
  // restoring the old name makes it valid again. It also survives the reload below.
  await app.type('请输入姓名', '小红')
  await app.tap('提交, 开始试听')
  await app.at('pages/course/webview')
  await app.reload()
  await app.tap('返回')
  await app.tap('提交, 开始试听')
  await app.at('pages/course/webview')
  // The page promises that the data is deleted on request.
  expect(calls.waiting()).toMatchObject([{}, { details: expect.stringContaining('想了解：免费试听') }])
  // Two entries are waiting, one from each page, with the same phone number. Deciding on the first
  // one must remove the records of both.
  calls.decide(calls.waiting()[0].id, '不想被联系，删除信息', '')
  expect(store.records('programmeLead').count()).toBe(0)
})

it('a guardian can only sign a complete application', async () => {
  const app = await openApp('/pages/project/contract?applyNo=202632100000', {
    as: student,
    given({ projectApplications: applications, projects }, user) {
      const [{ id }] = projects.records.find({ projectCrowd: 1 })
      const [{ id: termId }] = projects.openTerms(projects.get(id))
      // Only a project and a term are chosen, without personal data, so the page first asks for
      // the name. The project is one with projectCrowd 1, whose applications need a guardian's
      // signature.
      applications.choose(user!, { id: 0, applyNo: '202632100000', projectCrowd: 1, shareUserId: 0, choices: [{ id, termId }] })
    },
  })
  await app.sees('请完善中文姓名')
  const { projectApplications: applications } = app.services
  // The empty phone has to come after the spread of `person`, or the complete value would
  // overwrite it. It is the only thing missing, which leads the page to the guardian's details.
  applications.write(app.user, applications.get('202632100000', app.user), { ...person, schoolName: '河湾小学', schoolGrade: '六年级', emergencyContactPhone: '' })
  await app.reload()
  await app.sees('请完善监护人信息')
  await app.tap('去填写')
  await app.type('电话', person.emergencyContactPhone)
  await app.tap('我保证填写的信息真实')
  await app.tap('提交申请')
  // With the data complete, the signature is the last thing missing.
  await app.sees('请监护人签名')
  // The form was saved before, so the phone that signs has the guardian's name.
  expect(applications.get('202632100000', app.user)).toMatchObject(person)
  await app.tap('返回')
  await app.tap('签署并提交申请')
  await app.sees('请监护人签名')
  // The signature isn't valid for another guardian, whose name was entered on the computer meanwhile.
  applications.records.update(applications.get('202632100000', app.user).id, { signUrl: 'here.png' })
  await app.reload()
  await app.sees('删除签名')
  applications.write(app.user, applications.get('202632100000', app.user), { emergencyContact: '李明' })
  // The page still shows the signature for the former guardian, so the change is noticed only on
  // submitting, and the submission is refused.
  await app.tap('签署并提交申请')
  await app.sees('申请表刚刚改过')

  // A term begins before the signature.
  const { projects } = app.services
  app.clock(`${projects.openTerms(projects.records.first({ projectCrowd: 1 })!)[0].gmtStart}T09:00:00`)
  void openPage('/pages/project/applyV2', { applyNo: '202632100000', step: 4 })
  // At nine o'clock on the first day the chosen term has begun. Signing is withheld until another
  // term is chosen, since the signature would cover a term that can't be joined.
  await app.sees('重新选择后再签名')
  await app.misses('监护人签名')

  // The application was signed and submitted on the phone, while the form was still open on the computer.
  await app.tap('我保证填写的信息真实')
  applications.records.update(applications.get('202632100000', app.user).id, { state: 1 })
  // The form is out of date, yet the tap must end on the result page and not in an error about an
  // application already submitted.
  await app.tap('提交申请')
  await app.at('pages/project/applyResultV2')
})

it('a refused application can be submitted again without changes, although the first reply was lost', async () => {
  const applyNo = '202632100000'
  const app = await openApp(`/pages/project/applyReview?applyNo=${applyNo}`, {
    as: student,
    given(services, user) {
      printed(services)
      const { projectApplications: applications, projects } = services
      const [{ id: termId }] = projects.openTerms(projects.get(1))
      const choices = [{ id: 1, termId }]
      const begun = applications.choose(user!, { id: 0, applyNo, projectCrowd: 0, shareUserId: 0, choices })
      // These details are enough to submit to this project: no school or English exam is added in
      // this test.
      applications.records.update(begun.id, person)
    },
  })
  // Throws as long as nothing has been submitted, because `first` finds no record. vi.waitFor
  // takes that as a reason to try again.
  const state = () => app.services.projectApplications.applied.first({ applyNo })!.state
  // The summary was opened directly, so there is no form to return to.
  await app.tap('修改英语水平')
  await app.sees('添加英语成绩')
  await app.tap('核对申请表')
  await app.tap('我保证填写的信息真实')
  app.loseResponse('submitProjectInfoToAudit')
  await app.tap('提交申请')
  await vi.waitFor(() => expect(state()).toBe(projectStates.submitted))
  await app.misses('正在提交')
  // The refusal arrives while the page still believes that its first attempt failed. The next tap
  // is therefore a new submission and not a repetition of the old one, although the content is the
  // same.
  decide(app.services, '项目申请', '不通过', '电话打不通')
  await app.tap('提交申请')
  // The decision had set the state to refused, so finding `submitted` again shows that the second
  // attempt was accepted.
  await vi.waitFor(() => expect(state()).toBe(projectStates.submitted))
})
