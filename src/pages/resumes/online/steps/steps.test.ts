/*
 * Tests the steps that turn a resume into the online resume, and the same pages when they are
 * opened later for editing. With `from=step` a page leads on to the next one, with `from=edit` it
 * returns to where the user came from, and in both cases it first checks its own fields. Data
 * flows in two directions: fields missing in the resume are filled from the account, and some
 * answers are written back to the account. For this reason the tests compare the screen with both
 * the resume and the user's records.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { findSample } from '@domain/resumes/samples'
import { expect, it } from 'vitest'
import { closeAndBack, openPage } from '@/platform/pages'
import { openApp, student } from '../../../../../tests/kit'
import { withOnlineResume } from '../../../../../tests/onlineResume'

/**
 * The phone number is empty on purpose, so that the number of the account has to fill the gap.
 */
const person = { name: '小红', phone: '', email: 'hong@mail.cn', gender: 2, birthday: '2003-05-20' }

/** A resume whose last school has no major. */
function given({ resumes }: Services, user?: User) {
  // Both schools are built from the first one of the sample, so they differ only in the fields set
  // here. The missing major of 一中 is what the last step should find.
  const sample = findSample(785)!
  const [school] = sample.info.education!
  resumes.create(user!, {
    ...sample,
    basic: person,
    info: {
      ...sample.info,
      education: [
        { ...school, schoolName: '武汉大学', endTime: '2025-06' },
        { ...school, schoolName: '一中', specialtyName: '', endTime: '2021-06' },
      ],
    },
  })
}

it('a resume becomes the online resume in four steps, each of which checks its fields', async () => {
  const app = await openApp('/pages/cv/index', { as: student, given })
  const { resumes, users } = app.services
  await app.tap('去创建')
  await app.tap('下一步')
  await app.sees('请先选择一份本地简历')
  await app.tap('完整度')
  await app.tap('下一步')
  await app.at('pages/onlinecv/basic/basicInfo')
  const { onlineCvId, birthday } = users.get(app.user.id)!
  // The birthday reaches the account as soon as the resume goes online, before any step is
  // completed.
  expect(birthday).toBe(person.birthday)

  await app.sees(student.tel!)
  await app.type('请输入邮箱', 'hong@mail')
  await app.tap('下一步')
  await app.sees('请输入正确的邮箱')
  await app.type('请输入邮箱', 'hong@mail.com')
  await app.tap('下一步')
  await app.at('pages/onlinecv/basic/jobGoals0318')
  expect(resumes.basic(onlineCvId)).toMatchObject({ ...person, phone: student.tel, email: 'hong@mail.com' })

  await app.tap('实习')
  // The rows are in the order in which the page checks them: each tap on 下一步 names the first part
  // that is still missing. The remaining entries are taps in the picker. For industries, the first
  // tap opens a group and the second chooses from it.
  for (const [row, wanted, ...choices] of [['行业', '目标行业未完善', '互联网与软件', '电子商务'], ['职位', '期望岗位未完善', 'Java开发工程师'], ['城市', '目标城市未完善', '杭州']]) {
    await app.tap('下一步')
    await app.sees(wanted)
    // The label of the row for jobs starts with 期望, those of the other two with 目标.
    await app.tap(`${row === '职位' ? '期望' : '目标'}${row}`)
    for (const choice of choices)
      await app.tap(choice)
    await app.tap('保存')
    await app.at('pages/onlinecv/basic/jobGoals0318')
  }
  await app.tap('每周实习')
  await app.tap('4天')
  await app.tap('开始时间')
  // Confirming without moving the picker accepts the month that it starts with.
  await app.tap('确认')
  await app.tap('下一步')

  await app.at('pages/onlinecv/basic/basicPersonal')
  await app.tap('下一步')
  await app.sees('请完善个人优势')
  // The characters & and < show whether text is escaped exactly once: it is stored with entities,
  // but must look as typed on each page that shows it.
  await app.type('可以从性格', '细心 & 耐心\n会 <SQL>')
  await app.tap('下一步')

  await app.at('pages/onlinecv/basic/basicEdu')
  await app.tap('下一步')
  await app.sees('教育经历未完善：缺少专业')
  // Only the last school must be complete here.
  await app.tap('上移一中')
  await app.tap('下一步')
  await app.at('pages/onlinecv/onlineCv')
  // The step has let 一中 pass, but the editor still lists its missing major.
  await app.sees('一中：专业')
  void openPage('/pages/onlinecv/basic/basicEdu', { cvId: onlineCvId })
  await app.tap('添加一段教育经历')
  await app.sees('国外不够知名的院校')
  await app.tap('保存')
  await app.sees('请完善经历信息')
  // A school within a school is enough to save the entry, although its name is still missing.
  await app.type('学院', '夜校')
  await app.tap('保存')
  await app.sees('示例')
  await app.tap('下一步')
  // The initial hints don't count as a description.
  await app.sees('毕业时间、描述')
  const { education } = resumes.whole(resumes.records.get(onlineCvId)!).info[0]
  // Only the added entry still carries a borrowed text, namely the hints it was created with. The
  // user's own two descriptions must not be marked like this.
  expect(education.map(item => !!item.borrowedText)).toEqual([false, false, true])
  // The added entry has no name, so its button is labelled with the placeholder 学校名称.
  await app.tap('删除学校名称')
  await app.tap('确定')
  await app.tap('删除一中')
  await app.tap('确定')
  await app.misses('一中')
  await app.tap('下一步')
  await app.at('pages/onlinecv/onlineCv')
  await app.sees('会 <SQL>')
  await app.tap('个人优势')
  await app.at('pages/onlinecv/basic/basicPersonal')
  await app.sees('细心 & 耐心\n会 <SQL>')
  // Each value stems from a tap above: 2 stands for 实习, and 4 for four days a week.
  expect(users.jobInfo(app.user)).toMatchObject({ jobType: 2, onceAWeek: 4, preferenceCity: '杭州' })
  expect(users.get(app.user.id)).toMatchObject({ birthday: '2003-05-20', schoolName: '武汉大学', personalAdvantage: '细心 &amp; 耐心\n会 &lt;SQL&gt;' })
})

it('editing a part later requires a photo, and loses nothing without a connection', async () => {
  const app = await openApp('/pages/my/my', {
    as: student,
    given: (services, user) => {
      given(services, user)
      services.resumes.basics.update(services.resumes.basic(1).id, { grade: '大三' })
      services.onlineResumes.putOnline(services.resumes.records.get(1)!, user!)
    },
  })
  // Because of `from: 'edit'`, the button of these pages reads 完成, and finishing goes back instead
  // of on to the next step.
  const edit = (page: string) => void openPage(`/pages/onlinecv/basic/${page}`, { cvId: 1, from: 'edit' })
  edit('basicInfo')
  await app.sees(person.email)
  await app.type('微信号', 'xiaohong')
  // The page shows the value from an older resume, because employers would see it, too.
  await app.sees('大三')
  await app.tap('年级/状态')
  // The city is chosen on a page of its own, which writes it into the resume and then returns
  // here.
  await app.tap('现居城市')
  await app.tap('杭州')
  await app.at('pages/onlinecv/basic/basicInfo')
  await app.tap('完成')
  await app.sees('请上传证件照')
  await closeAndBack()
  await app.at('pages/my/my')
  // 完成 was refused because of the photo, yet the changes have already been saved. Leaving the page
  // therefore loses nothing.
  expect(app.services.resumes.basic(1)).toMatchObject({ wechat: 'xiaohong', grade: '', nowCityName: '杭州' })

  edit('basicPersonal')
  await app.type('可以从性格', '细心')
  app.disconnect()
  await app.tap('完成')
  await app.sees('网络不给力，请稍后再试')
  // The failed request must leave the text on the page, so that a second tap can send it.
  await app.sees('细心')
  app.reconnect()
  await app.tap('完成')
  await app.at('pages/my/my')
  expect(app.services.users.get(app.user.id)!.personalAdvantage).toBe('细心')
})

it('a summary in the resume is enough for employers, but not for the step about strengths', async () => {
  const app = await openApp('/pages/onlinecv/basic/jobGoals0318?cvId=1&from=step', {
    as: student,
    given: (services, user) => {
      withOnlineResume()(services, user)
      const { resumes, users } = services
      // Empties the strengths in the account, so that the summary in the resume, added below, is
      // the only text of this kind.
      users.records.update(user!.id, { personalAdvantage: '' })
      resumes.sections.update(resumes.sections.first({ resumeId: 1, resumeModule: 'personal' })!.id, { delFlag: 1 })
      resumes.replaceEntries(1, 'personal', [{ description: '<p>修过三千台手机。</p>' }])
    },
  })
  await app.tap('下一步')
  await app.at('pages/onlinecv/basic/basicPersonal')
  await app.tap('下一步')
  await app.sees('请完善个人优势')
  void openPage('/pages/onlinecv/onlineCv', { cvId: 1 })
  await app.sees('推荐我')
  await app.misses('待完善')
  // Splitting at a text that occurs once gives two parts. A length of three would mean that the
  // summary is shown twice, for instance also as the strengths.
  expect(document.body.textContent!.split('修过三千台手机')).toHaveLength(2)
  await app.tap('修过三千台手机。')
  await app.at('pages/packageA/personal/editDescribe')
})

it('an online resume that was created from a sample needs the user\'s own school', async () => {
  const app = await openApp('/pages/cv/newOnlineCv', { as: student })
  await app.tap('学生求职')
  await app.tap('中文简历')
  await app.at('pages/onlinecv/basic/basicInfo')
  void openPage('/pages/onlinecv/basic/basicEdu', { cvId: 1 })
  await app.sees('学校名称')
  await app.tap('添加一段教育经历')
  await app.type('学院', '附属部')
  await app.tap('保存')
  await app.at('pages/onlinecv/basic/basicEdu')
  // Saving the added school leaves a single active row, so no school from the sample stands beside
  // it.
  expect(app.services.resumes.entries.count({ section: 'education', resumeId: 1, delFlag: 1 })).toBe(1)
  await app.tap('下一步')
  await app.sees('教育经历未完善：缺少学校名')
  await app.tap('删除学校名称')
  await app.tap('确定')
  await app.tap('下一步')
  // Deleting the only school is no way around the check: an empty list is reported like a school
  // without a name and a major.
  await app.sees('教育经历未完善：缺少学校名、专业')
})

it('an internship can\'t end before it starts', async () => {
  const app = await openApp('/pages/onlinecv/basic/jobGoals0318?cvId=1&from=edit', {
    as: student,
    given(services, user) {
      given(services, user)
      // The stored end lies far in the past, so any start that the picker offers by default comes
      // after it.
      services.users.changeJobInfo(user!, { jobType: 2, internshipEnd: '2020-01' })
    },
  })
  await app.tap('开始时间')
  await app.tap('确认')
  await app.sees('结束时间早于开始时间')
  // The impossible end is not just reported but also removed from the page.
  await app.misses('2020.01')
})

it('each type of job keeps its own availability', async () => {
  const app = await openApp('/pages/onlinecv/basic/jobGoals0318?cvId=1&from=edit', {
    as: student,
    given(services, user) {
      given(services, user)
      // For this type of job, state 2 is shown as 在校-毕业后到岗. The number must not be carried over to
      // 全职, where it would appear as a choice that the user never made.
      services.users.changeJobInfo(user!, { jobType: 4, jobState: 2 })
    },
  })
  await app.sees('在校-毕业后到岗')
  await app.tap('全职')
  await app.misses('在职-考虑机会')
  // Going back to the first type brings its state back, so trying out another type loses nothing.
  await app.tap('应届求职')
  await app.sees('在校-毕业后到岗')
})

it('the salary picker starts with the shown value, and all job preferences are required when editing', async () => {
  const app = await openApp('/pages/onlinecv/basic/jobGoals0318?cvId=1&from=edit', {
    as: student,
    given(services, user) {
      given(services, user)
      // Industry, job and city are filled in, so the availability is the first part that the check
      // finds missing.
      services.users.changeJobInfo(user!, { jobType: 1, preferenceIndustry: '软件', preferenceJob: '测试', preferenceCity: '成都' })
    },
  })
  await app.tap('薪资要求')
  await app.sees('招聘方会在简历上看到')
  // Confirming at once must give the range that was already shown, so the picker has to open at
  // 6K-8K.
  await app.tap('确认')
  await app.sees('6K-8K')
  await app.tap('完成')
  await app.sees('求职状态未完善')
})
