/*
 * Tests workspaces from purchase to refund, partly through the services and partly through calls
 * made as a signed-in user. Each test builds its own server with `setUp`, joins a project or buys
 * a package, and enters the workspace before it checks counts, homework, names or messages. The
 * clock stands still until a test moves it, and the expected dates depend on it.
 */
import type { User } from '@domain/records'
import type { Services } from '../../services'
import { orderTypes } from '@domain/money/orders'
import { projectStates } from '@domain/projects/projectApplications'
import { noCustomer } from '@domain/tutors/orderForm'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { withOnlineResume } from '../../../tests/onlineResume'
import { joinProject, joinProjectAsChild } from '../../../tests/participation'
import { createServer } from '../../app'

/**
 * Starts a server with a fixed clock. The time has no zone, so it is read as local time and the
 * date is the same on every machine.
 */
function setUp() {
  let time = new Date('2026-03-06T09:00:00')
  // The server gets a function that reads `time` at each call. Passing the date itself would leave
  // the server at the first date after `clock` has replaced it.
  const { fetch, services } = createServer({ now: () => time })
  // Creates a user with a session, so that `ask` calls the server as that user. The last two
  // digits of the number become the user name, such as 01.
  const member = (tel: string) => {
    const user = services.users.create({ tel, userName: tel.slice(-2) })
    const call = callsFrom(services.sessions.start(user), fetch)
    /** Calls a path of the workspace, or any other one that begins with "/". */
    const ask = (path: string, body?: object) =>
      call(path.startsWith('/') ? path.slice(1) : `app/project/projectadmittask/${path}`, body)
    return { user, ask }
  }
  return { services, member, clock: (text: string) => time = new Date(text) }
}

/**
 * Turns the task list into an object such as `{ 7: [1, 0] }`, from task id to both numbers. With
 * `toMatchObject`, a test then names only the tasks it cares about.
 */
const counts = ({ workspaces, workspaceTasks }: Services, user: User, way: Parameters<typeof workspaces.enter>[1]) =>
  Object.fromEntries(
    workspaceTasks
      .all(workspaces.enter(user, way))
      .map(({ taskId, firstNum, secondNum }) => [taskId, [firstNum, secondNum]]),
  )

it('applications, sold programmes and camps open a workspace until they are refunded', async () => {
  const { services, member } = setUp()
  const { camps, courses, desk, aiTasks, orders, projectClasses, orderRefunds, store, users, workspaces } = services
  const { projectApplications } = services
  const { user, ask } = member('13800000001')

  const excel = courses.records.first({ courseName: 'Excel够用课' })!
  // The course is bought before the project that includes it, so the user has two grounds for the
  // same right. Refunding one must leave the other.
  const ownCourse = orders.pay(orders.create(user, { orderType: orderTypes.course, goodsId: excel.id }))
  const applied = joinProject(services, user)
  expect(counts(services, user, applied)).toMatchObject({ 2: [4, 3], 8: [5, 0], 1: [12, 0], 7: [1, 0], 19: [0, 1] })
  expect(counts(services, user, applied)).toMatchObject({ 22: [0, 0], 23: [0, 0] })
  // The project includes a course that the user had bought before. The course stays after a refund of that purchase.
  orderRefunds.refund(ownCourse)
  // This and `isMember` are functions because the values are compared before and after the refund.
  // A stored value couldn't show the change.
  const mocks = () => aiTasks.paymentOptions(user, 'mockInterview').userEquityNum
  const isMember = () => {
    const { ifMember, ifCourseMember } = users.get(user.id)!
    return [ifMember, ifCourseMember]
  }
  // The project alone now grants the course, one mock interview and both member flags.
  expect([!!courses.right(user, excel.id), mocks(), isMember()]).toEqual([true, 1, [1, 1]])
  // With the project refunded too, no ground is left: the right, the mock interview and both flags
  // go.
  projectApplications.setState(projectApplications.applied.get(applied.applyId)!, projectStates.refunded)
  expect([!!courses.right(user, excel.id), mocks(), isMember()]).toEqual([false, 0, [0, 0]])
  expect(() => workspaces.enter(user, applied)).toThrow('项目费已退还')

  // The programme is put straight into the store, without an order. Its `projectId` is the
  // `applyNo` with which the workspace is entered below.
  store.records('salesProduct').insert({ projectId: 'secret', productName: '', productType: 2, userId: user.id })
  const programme = { projectType: 1, applyId: 0, applyNo: 'secret' } as const
  expect(counts(services, user, programme)).toMatchObject({ 3: [8, 0], 5: [0, 1] })
  // Entering can be repeated: the second call has to find the same participation instead of making
  // a new one.
  expect(workspaces.enter(user, programme).participation.id).toBe(workspaces.enter(user, programme).participation.id)
  const { list: [joined] } = await ask('/app/veltoproject/getMyApplyListV2')
  expect(joined).toMatchObject({ applyNo: 'secret', gmtStart: workspaces.enter(user, programme).group.gmtStart })
  const links = desk.queues.find(({ title }) => title === '线上课的会议链接')!
  // Publishing fills the class's `meetingUrl`, which moves the class from this queue to the one
  // for published links.
  links.waiting().forEach(({ id }) => links.decide(id, '公布链接', 'https://example.com/romo'))
  const published = desk.queues.find(({ title }) => title === '已公布的会议链接')!
  published.waiting().forEach(({ id }) => published.decide(id, '更换链接', 'https://example.com/room'))
  // The first link was announced under another title, so this counts only the replacement, which
  // must reach the user once.
  expect(store.records('messageInfo').count({ userId: user.id, title: '线上课的会议链接已更换' })).toBe(1)
  // The message links to a day with a lesson.
  const { page } = store.records('messageInfo').first({ userId: user.id, title: '线上课的会议链接已公布' })!
  // The part after `chooseDate=` is the day that the message opens. It has to be one of the days
  // in the user's own schedule.
  expect(workspaces.schedule(user).map(({ classDate }) => classDate)).toContain(page.split('chooseDate=')[1])
  // Tutors are notified, too.
  const teachers = projectClasses.records.find().flatMap(group => projectClasses.tutorOf(group)?.userId ?? [])
  expect(teachers.every(userId => store.records('messageInfo').count({ userId, title: '线上课的会议链接已公布' }))).toBe(true)
  // Comparing with nine equal links checks two things at once: the number of lessons, and that
  // none kept the link published first.
  expect(workspaces.schedule(user).map(({ address }) => address)).toEqual(Array.from({ length: 9 }, () => 'https://example.com/room'))
  const owned = orders.records.find({ userId: user.id, orderType: orderTypes.course, status: 1 })
  // The user's own purchase was refunded above, so a course order that still has status 1 must
  // come from a package and be free.
  expect(owned.every(({ totalFee }) => !totalFee)).toBe(true)

  const small = camps.packages.first({ packageName: '小班版' })!
  const order = orders.pay(orders.create(user, { orderType: orderTypes.camp, goodsId: small.id }))
  // The order number leads to the workspace of a camp. Other tests pass 0 as `applyId` and enter
  // just as well.
  const camp = { projectType: 2, applyId: small.id, applyNo: order.outTradeNo } as const
  expect(counts(services, user, camp)).toMatchObject({ 3: [12, 0], 7: [1, 0], 18: [3, 0] })
  expect(courses.right(user, courses.records.first({ courseName: '面试前一周' })!.id)).toBeTruthy()
  // The teacher is looked up before the refund, because entering the workspace is refused
  // afterwards.
  const teacher = projectClasses.tutorOf(workspaces.enter(user, camp).group)!.userId!
  // Counts the lessons in the teacher's schedule and the classes that wait for a link. The refund
  // below has to bring both to zero.
  const awaited = () => [workspaces.schedule({ id: teacher }).length, links.waiting().length]
  expect(awaited()).toEqual([18, 1])
  orderRefunds.refund(order)
  expect(() => workspaces.enter(user, camp)).toThrow('已经退款')
  // If a class has no participants, the staff have no lessons to prepare.
  expect(awaited()).toEqual([0, 0])
})

it('lessons appear in the calendar', async () => {
  const { services, member } = setUp()
  const { user, ask } = member('13800000001')
  services.workspaces.enter(user, joinProject(services, user))
  const [lesson] = services.workspaces.schedule(user)
  // The calendar call lies outside the workspace paths, hence the leading slash. It is asked for
  // the lesson's own day, so its first entry must be that lesson.
  const { userServiceOrderTaskList: [first], dateList } = await ask(
    `/app/serviceorder/tutor/userServiceWechatTaskList?chooseDate=${lesson.classDate}`,
  )
  expect(first).toMatchObject({ id: lesson.id, serviceType: 11, reservationStart: lesson.startTime })
  expect(dateList).toContain(lesson.classDate)
})

it('an included service costs nothing, as often as it is included', async () => {
  const { services, member } = setUp()
  const { orders, users, tutorWork, workspaces } = services
  const { user, ask } = member('13800000001')
  const way = joinProject(services, user)
  const { participation } = workspaces.enter(user, way)
  withOnlineResume()(services, user)
  // The id is read from the store after the resume was added, as the order has to name a resume.
  const userSubmitCvId = users.get(user.id)!.onlineCvId
  const customer = { ...noCustomer, userName: '小红', userPhone: '13800000001', userWechat: 'hong', workYear: 1, targetIndustry: '互联网', targetPosition: '运营' }
  // The client sends a fee of 100 although the service is included. The total of 0 below shows
  // that the price doesn't come from the request.
  const order = (serviceId: number) => ({
    taskId: participation.id,
    outTradeNo: '20261224',
    orderFee: 100,
    tutorServiceProvidedList: [{ id: serviceId, userSubmitCvId }],
    userOrderRelateInfoEntity: customer,
  })
  const reserve = '/app/tutor/userserviceorder/v2/saveFromReservation'
  // Service 3 isn't part of this project, so the request is refused before an order exists.
  expect((await ask(reserve, order(3))).msg).toBe('项目不包含这项服务')
  // This reservation is never completed with `orders.create`, so it doesn't use up the service
  // either.
  await ask(reserve, order(1))
  // The same form can also send a paid order, with the same order number. This doesn't use up the included service.
  const ownOrder = await ask('/app/tutor/userserviceorder/v2/save', { ...order(1), userOrderRelateInfoEntity: { ...customer, remark: '想转行' } })
  orders.pay(orders.place(user, { orderType: orderTypes.tutorService, goodsId: ownOrder.orderId }))
  // Task 7 still has one use left, after an unfinished reservation and a paid order for the same
  // service.
  expect(counts(services, user, way)[7]).toEqual([1, 0])
  const { orderId } = await ask(reserve, order(1))
  // Creating the order is enough here: it has status 1 at once, without `orders.pay`, and the
  // tutor gets one piece of work.
  const bought = orders.create(user, { orderType: orderTypes.tutorService, goodsId: orderId })
  expect([bought.totalFee, bought.status, tutorWork.records.count({ orderId })]).toEqual([0, 1, 1])
  expect(counts(services, user, way)[7]).toEqual([0, 1])
  // The count has gone from `[1, 0]` to `[0, 1]`, so another reservation is refused.
  expect((await ask(reserve, order(1))).msg).toBe('项目包含的次数已用完')
})

it('an included service stays available if its tutor stops offering it', () => {
  const { services, member } = setUp()
  const { camps, orders, tutorMarket, workspaces, workspaceServices } = services
  const { user } = member('13800000001')
  const { id: goodsId } = camps.packages.first({ packageName: '小班版' })!
  const { outTradeNo: applyNo } = orders.pay(orders.create(user, { orderType: orderTypes.camp, goodsId }))
  // The offer is removed after the purchase. What the package promised must not depend on the
  // tutor's current offers.
  tutorMarket.offers.remove({ serviceName: '群面小组实战' })
  // The service is still listed, with both uses left, but with the id 0 as no offer stands behind
  // it any more.
  expect(workspaceServices.of(workspaces.enter(user, { projectType: 2, applyId: 0, applyNo })))
    .toContainEqual(expect.objectContaining({ id: 0, serviceName: '群面小组实战', left: 2 }))
})

it('a refund takes back what a package included, but nothing that belongs to another package', async () => {
  const { services, member } = setUp()
  const { articles, camps, certificates, orders, projectHomework, orderRefunds } = services
  const { store, tutorWork, workspaces, workspaceTasks } = services
  const { user, ask } = member('13800000001')
  withOnlineResume()(services, user)
  const buy = (packageName: string) =>
    orders.pay(orders.create(user, { orderType: orderTypes.camp, goodsId: camps.packages.first({ packageName })!.id }))
  const enter = ({ outTradeNo }: { outTradeNo: string }) =>
    workspaces.enter(user, { projectType: 2, applyId: 0, applyNo: outTradeNo })
  // Both packages belong to the same camp and share a class. That is why what hangs on the class
  // must survive the first refund, and what hangs on the larger package must not.
  const [small, large] = [buy('跟课版'), buy('小班版')]
  enter(small)
  const place = enter(large)
  const { entry } = place
  // Articles and questions about the camp count for all its packages, even after one is refunded.
  const content = '<p>第三份投出去的那天晚上，我把手机放在枕头底下。</p>'
  articles.submit(user, { title: '第三份投递', content, from: 2, linkApplyId: entry.applyId, projectType: 2 })
  const asked = { question: '第一天要带什么？', ifAnonymous: 0, projectType: 2, linkId: entry.applyId, termId: entry.termId }
  await ask('/app/project/questioninfo/askQuestionFromProject', asked)
  // Reads the article and the question through the smaller package, although they were written
  // through the larger one. It is called again after the refund, when only the smaller one can be
  // entered.
  const written = () => {
    const other = enter(small)
    return [workspaces.reflection(other)?.title, workspaceTasks.withContent(other, 13)?.questionInfoList?.[0]?.question]
  }
  expect(written()).toEqual(['第三份投递', '第一天要带什么？'])
  // `certify` is called directly, so the obstacles that the download call checks first play no
  // part. The 0 stands for homework that is still open.
  const { certId } = workspaces.certify(place, workspaces.shown(place, user, 0))
  // Practices are numbered within their class: the first one of class 12 has the id 12001.
  const practiceId = place.group.id * 1000 + 1
  // Status 3 hands the homework in, while 0 only keeps a draft.
  projectHomework.save(user, { practiceId, title: '三份投递', content: '<p>都投了</p>', status: 3 })

  const { orderId } = await ask('/app/tutor/userserviceorder/v2/saveFromReservation', {
    taskId: place.participation.id,
    userOrderRelateInfoEntity: {
      ...noCustomer,
      userName: '小红',
      userPhone: '13800000001',
      userWechat: 'hong',
      workYear: 1,
      targetIndustry: '互联网',
      targetPosition: '运营',
    },
    orderFee: 100,
    tutorServiceProvidedList: [{ id: 1, userSubmitCvId: services.users.get(user.id)!.onlineCvId }],
  })
  // Creating the order completes the reservation, so that the refund has a tutor's work to take
  // back.
  orders.create(user, { orderType: orderTypes.tutorService, goodsId: orderId })
  expect([!!certificates.find(certId), tutorWork.records.count({ orderId })]).toEqual([true, 1])

  // The staff see in the refund's details which services were ordered from the package before they
  // decide.
  const [{ details }] = services.desk.queues.find(({ title }) => title === '退款')!.waiting({ id: large.id })
  expect(details).toContain('中文简历修改 学员下单')
  orderRefunds.refund(large)
  expect(written()).toEqual(['第三份投递', '第一天要带什么？'])
  // The certificate and the tutor's work came from the larger package, so they go with it.
  expect([certificates.find(certId), tutorWork.records.count({ orderId, serviceStatus: -1 })]).toEqual([null, 0])
  // The homework stays, because the smaller package still gives access to the same class. The
  // outer title is the practice's own, not the participant's.
  expect(projectHomework.get(practiceId, user)).toMatchObject({ title: '投出去三份', projectPracticeSubmit: { status: 3 } })
  orderRefunds.refund(small)
  // Users can still read their homework.
  const { page } = store.records('messageInfo').first({ userId: user.id, title: '你写的作业还能看' })!
  // The message's link carries the query for the homework, so this opens what the user would open
  // from the message, after both packages are refunded.
  const { projectPracticalInfo } = await ask(`getSubmitPracticalInfoById?${page.split('?')[1]}`)
  expect(projectPracticalInfo.projectPracticeSubmit.content).toBe('<p>都投了</p>')
})

it('a user who buys a larger package during a camp stays in the same class', () => {
  const { services, member, clock } = setUp()
  const { camps, orders, projectHomework, orderRefunds, workspaces } = services
  const { user } = member('13800000001')
  // Buys a package and enters its workspace at the clock's current time, which decides the class
  // that the user joins.
  const take = (packageName: string) => {
    const { id: goodsId } = camps.packages.first({ packageName })!
    const order = orders.pay(orders.create(user, { orderType: orderTypes.camp, goodsId }))
    return { order, group: workspaces.enter(user, { projectType: 2, applyId: 0, applyNo: order.outTradeNo }).group }
  }
  const { order: small, group } = take('每日任务')
  const practiceId = group.id * 1000 + 1
  projectHomework.save(user, { practiceId, title: '删了三行', content: '<p>轻多了</p>', status: 3 })
  clock('2026-03-09T09:00:00')
  // Three days into the camp, the start offered for a larger package is that of the running class,
  // not a later one.
  expect(camps.startFor(user, camps.packages.first({ packageName: '有人陪' })!)).toBe(group.gmtStart)
  const { order: large } = take('有人陪')
  // The smaller package is refunded after the larger one was bought, so the user never leaves the
  // class and the homework remains.
  orderRefunds.refund(small)
  expect(projectHomework.get(practiceId, user)).toMatchObject({ projectPracticeSubmit: { title: '删了三行' } })
  expect(camps.firstDayOf(large)).toBe(group.gmtStart)
  clock('2026-03-30T09:00:00')
  // Three weeks later, a purchase no longer leads back to the earlier class. The new one starts on
  // the day after the clock's date.
  expect(take('每日任务').group.gmtStart).toBe('2026-03-31')
})

it('the name on the certificate is confirmed for all terms of a camp that were bought before', async () => {
  const { services, member } = setUp()
  const { camps, orders, workspaces } = services
  const { user, ask } = member('13800000001')
  // The package name occurs in several terms of the camp, and the first two are bought. The orders
  // share the name on the certificate, but not the agreement.
  const [first, second] = camps.packages.find({ packageName: '小班版' }).map(({ id: goodsId }) =>
    orders.pay(orders.create(user, { orderType: orderTypes.camp, goodsId })))
  // The user corrects the name before signing the agreement.
  await ask('jobtrainingcamporderupdate', { id: first.id, userName: '王小红', ifConfirm: 1 })
  await ask('jobtrainingcamporderupdate', { id: first.id, userName: '王晓红', ifConfirm: 1 })
  await ask('jobtrainingcamporderupdate', { id: first.id, ifAgreement: 1 })
  // After the agreement this name is ignored without an error, so the check has to look at the
  // stored name.
  await ask('jobtrainingcamporderupdate', { id: first.id, userName: '别人', ifConfirm: 1 })
  const other = () => workspaces.records.first({ sourceId: second.id })!
  // The other term has the corrected name and its confirmation. Its agreement is still 0, because
  // that counts for one term only.
  expect(other()).toMatchObject({ userName: '王晓红', ifConfirm: 1, ifAgreement: 0 })
  // `rename` is the way in which the staff correct a name. It works even after the agreement, and
  // reaches the other term too.
  workspaces.rename(workspaces.records.first({ sourceId: first.id })!, '王晓虹')
  expect(other().userName).toBe('王晓虹')
})

it('the name on the certificate is asked for once per camp, even if the user takes part again later', () => {
  const { services, member, clock } = setUp()
  const { camps, orders, workspaces } = services
  const { user } = member('13800000001')
  const take = (packageName: string) => {
    const { id: goodsId } = camps.packages.first({ packageName })!
    const { outTradeNo: applyNo } = orders.pay(orders.create(user, { orderType: orderTypes.camp, goodsId }))
    return workspaces.enter(user, { projectType: 2, applyId: 0, applyNo }).participation
  }
  // The name is written straight to the record, as if the user had confirmed it in the workspace.
  workspaces.records.update(take('有人陪').id, { userName: '王晓红', ifConfirm: 1 })
  // In another camp, the name is only suggested: the user still has to confirm it.
  expect(take('小班版')).toMatchObject({ userName: '王晓红', ifConfirm: 0 })
  clock('2026-04-30T09:00:00')
  // This is the first camp again, in a later term, so the confirmation is carried over together
  // with the name.
  expect(take('每日任务')).toMatchObject({ userName: '王晓红', ifConfirm: 1 })
})

it('homework can only be read by classmates who have handed in their own', async () => {
  const { services, member } = setUp()
  const { projectHomework, workspaces } = services
  const [author, classmate, stranger] = ['13800000001', '13800000002', '13800000003'].map(member)
  const way = joinProject(services, author.user)
  const { participation, group } = workspaces.enter(author.user, way)
  // The classmate joins the same project and so the same class. The stranger has an account but
  // joins nothing.
  joinProject(services, classmate.user)
  const practiceId = group.id * 1000 + 1
  const { id } = projectHomework.save(author.user, { practiceId, title: '我的作业', content: '<p>写完了</p>', status: 3 })
  // A later draft must not replace what was handed in: the classmate still reads the first title
  // and text below.
  projectHomework.save(author.user, { practiceId, title: '没写完的第二稿', content: '', status: 0 })

  const read = `getSubmitPracticalInfoById?submitId=${id}`
  expect((await classmate.ask(read)).msg).toBe('提交作业后可查看其他同学的作业！')
  await classmate.ask('projectPracticeSubmitSave', { practiceId, title: '我也写完了', content: '<p>好</p>', status: 3 })
  const seen = await classmate.ask(read)
  expect(seen.projectPracticalInfo.projectPracticeSubmit).toMatchObject({ title: '我的作业', content: '<p>写完了</p>' })

  const list = `getPracticalSubmitByIdPage?practiceId=${practiceId}`
  // `toMatchObject` also compares the length of arrays, so the classmate's own homework must be
  // missing from the list.
  expect((await classmate.ask(list)).page.records).toMatchObject([{ id }])
  // With `submitId`, the homework that is being read is left out, and here nothing else remains.
  expect((await classmate.ask(`${list}&submitId=${id}`)).page.records).toEqual([])

  // These addresses name the author's class, participation or application, so they would work for
  // the author. The stranger must get an error from each.
  const paths = [
    read,
    `getPracticalInfoById?id=${practiceId}`,
    list,
    `getProjectManageInfoByTaskId?linkId=${participation.id}&taskId=8`,
    `getProjectManageInfo/${way.applyNo}/${way.applyId}/0`,
    `downCert/${way.applyNo}/${way.applyId}/0`,
    `/app/serviceorder/user/getCourseInfoById/${group.id * 1000 + 2}`,
  ]
  // The path is part of both arrays, so that a failure shows which call answered with code 0.
  for (const path of paths)
    expect([path, (await stranger.ask(path)).code]).not.toEqual([path, 0])
  expect((await stranger.ask('projectPracticeSubmitSave', { practiceId, title: '混进来', content: '<p>好</p>', status: 3 })).code).not.toBe(0)
})

it('a user who joins a class again finds their old homework', async () => {
  const { services, member } = setUp()
  const { projectApplications: applications, workspaces } = services
  const { user, ask } = member('13800000001')
  const applyId = joinProjectAsChild(services, user, '林小雨')
  const practiceId = workspaces.enter(user, { projectType: 0, applyId, applyNo: '' }).group.id * 1000 + 1
  await ask('projectPracticeSubmitSave', { practiceId, title: '酸梅汤', content: '<p>好</p>', status: 0 })
  applications.setState(applications.applied.get(applyId)!, projectStates.refunded)
  // The new application uses the same child's name. The draft is found through that name, not
  // through the application that was refunded.
  joinProjectAsChild(services, user, '林小雨')
  expect((await ask(`getPracticalInfoById?id=${practiceId}`)).projectPracticalInfo.projectPracticeSubmit?.title).toBe('酸梅汤')
})

it('siblings who share an account have separate homework, and their names aren\'t used for the parent\'s certificate', async () => {
  const { services, member } = setUp()
  const { camps, messages, orders, projectApplications: applications, workspaces } = services
  const { user, ask } = member('13800000001')
  const [sister, brother] = ['林小雨', '林小晨'].map(userName => joinProjectAsChild(services, user, userName))
  // Both siblings are in the same class, so they share the practice id. Only `linkApplyId` tells
  // their homework apart.
  const practiceId = workspaces.enter(user, { projectType: 0, applyId: sister, applyNo: '' }).group.id * 1000 + 1
  for (const [linkApplyId, title] of [[sister, '酸梅汤'], [brother, '打气筒']])
    await ask('projectPracticeSubmitSave', { practiceId, linkApplyId, title, content: '<p>好</p>', status: 3 })
  const read = (applyId: number) => ask(`getPracticalInfoById?id=${practiceId}&linkApplyId=${applyId}`)
  expect((await read(sister)).projectPracticalInfo.projectPracticeSubmit.title).toBe('酸梅汤')
  expect((await read(brother)).projectPracticalInfo.projectPracticeSubmit.title).toBe('打气筒')
  const queue = services.desk.queues.find(({ title }) => title === '待批改的项目作业')!
  // The part after the dot names the author: the child's name comes before the account's number,
  // so the staff can tell siblings apart.
  expect(queue.waiting().map(({ title }) => title.split(' · ')[1])).toEqual(['林小雨 13800000001', '林小晨 13800000001'])
  // After one sibling has left the project, the account can still read that sibling's homework.
  applications.setState(applications.applied.get(sister)!, projectStates.refunded)
  expect(messages.records.count({ userId: user.id, title: '你写的作业还能看' })).toBe(1)
  // Reading by the application that was left is refused, although the message above still leads to
  // the homework itself.
  expect((await read(sister)).code).toBe(404)
  // Another sibling starts without homework.
  applications.setState(applications.applied.get(brother)!, projectStates.refunded)
  expect((await read(joinProjectAsChild(services, user, '林小雪'))).projectPracticalInfo.projectPracticeSubmit).toBe(null)

  const { id: goodsId } = camps.packages.first({ packageName: '小班版' })!
  const { outTradeNo: applyNo } = orders.pay(orders.create(user, { orderType: orderTypes.camp, goodsId }))
  // Names from another camp are suggested for a certificate, but the children's names must not be,
  // so the field stays empty.
  expect(workspaces.enter(user, { projectType: 2, applyId: 0, applyNo }).participation.userName).toBe('')
})
