/*
 * Serves a participant's workspace: progress and certificate, tasks, lessons, homework and help,
 * together with the staff's queues for them. A handler usually turns the request's ids and the
 * user into a place through `workspaces`, and passes that place on to the services; homework goes
 * by practice and user instead. In the queues, `waiting` lists records and `decide` carries out a
 * choice for the id of one of them.
 */
import type { CallInput } from '@domain/calls'
import type { Participation, ProjectClass, ProjectLesson } from '@domain/projects/workspace'
import type { User } from '@domain/records'
import type { Area } from '../../api'
import type { DeskQueue } from '../../services/desk'
import type { Place } from '../../services/projects/workspaces'
import { communityQuestionFault } from '@domain/community/writing'
import { formatDate } from '@domain/dates'
import { simpleHtml } from '@domain/outline'
import {
  certificateObstacle,
  isOnlineLesson,
  obstacleTexts,
  phases,
  projectTypes,
  submitStates,
  taskSections,
  workspaceTaskIds,
} from '@domain/projects/workspace'
import { isEmail } from '@domain/validators'
import { Refusal, refuseIf } from '../../refusals'
import { textAndPictures } from '../../services/desk'
import { certificateSvg } from '../../services/projects/workspaceCertificate'
import { byDay } from '../../services/projects/workspaceTasks'
import { orderRequest } from '../../services/tutors/tutorSales'
import { notEmpty, Since } from '../../store'

/** The workspace of a project: the participant's progress, and the certificate. */
export const workspaceArea: Area = ({ get, post, waiting }, services) => {
  const { desk, files, projectHomework, printer, projectClasses, userLabels, workspaces, workspaceTasks } = services

  // Homework is open if nothing was saved or the status is 0, as for a draft. Both cases are
  // falsy, so one test covers them.
  const openPractices = (place: Place) =>
    projectHomework.assignments(place).filter(({ projectPracticeSubmit }) => !projectPracticeSubmit?.status)
  // The last argument is 1 if no homework is open, which also holds for a class without any. The
  // page and the certificate both use this, so they can't disagree.
  const shown = (place: Place, user: User) => workspaces.shown(place, user, openPractices(place).length ? 0 : 1)

  get('app/project/projectadmittask/getProjectManageInfo/:applyNo/:applyId/:projectType', ({ user, params }) => {
    const place = workspaces.enter(user, params)
    const veltoProjectApply = shown(place, user)
    const { userName, ifConfirm, ifAgreement, ifGraduation } = veltoProjectApply
    // For a camp, `sourceId` is the id of the order. The client sends it back when the user
    // confirms the name.
    const { projectType, sourceId: id } = place.participation
    const projectAdmitTaskList = workspaceTasks.all(place)
    // `needNum` adds up `firstNum` for the tasks section only, so 4 and 5 there give 9 whatever
    // the other sections hold. Of the lessons, the next three that aren't over are grouped by day.
    // The homework shown is the open one that is due first, or null. Sorting it in place is
    // harmless, since `openPractices` returns a new array.
    return {
      veltoProjectApply,
      ...projectType === projectTypes.camp && {
        jobTrainingCampOrder: { id, userName, headImg: user.headImg, ifConfirm, ifAgreement, ifGraduation },
      },
      projectAdmitTaskList,
      needNum: projectAdmitTaskList
        .filter(({ showPosition }) => showPosition === taskSections.tasks)
        .reduce((sum, { firstNum }) => sum + firstNum, 0),
      projectAdmitCourseClassDateNeedList: byDay(
        projectClasses
          .lessons(place.group)
          .filter(({ ifEnd }) => ifEnd !== phases.over)
          .slice(0, 3),
      ),
      projectPracticalInfo: openPractices(place).sort((a, b) => a.gmtDue.localeCompare(b.gmtDue))[0] ?? null,
    }
  })
  // Stores a confirmed name, a signed agreement or both. The checks read the state from before the
  // update, so one request can carry the two together.
  function confirm(
    { participation, group, entry }: Place,
    { userName = '', ifConfirm, ifAgreement }: CallInput<'app/project/projectadmittask/jobtrainingcamporderupdate'>,
  ) {
    if (ifConfirm && !userName)
      throw new Refusal('请填写证书上的姓名')
    // The name on the certificate can be corrected until the user has signed the agreement, for example after a
    // request whose response was lost. Names from an application are final once they are confirmed.
    const isSettled = (place: Participation) => place.ifConfirm && (place.ifAgreement || entry.userName)
    // Without a name to confirm this is false, and spreading false adds no fields. If the name of
    // the requested order is settled, the other orders aren't changed through it either.
    const name = ifConfirm && !isSettled(participation) && { userName, ifConfirm }
    // The name applies to all of the user's orders for this camp, the agreement only to those for the same term.
    for (const other of workspaces.inSameCamp(participation)) {
      // Each order is checked by itself: one that is already settled keeps its name while the
      // others take the new one.
      workspaces.records.update(other.id, {
        ...ifAgreement && other.classId === group.id && { ifAgreement },
        ...!isSettled(other) && name,
      })
    }
  }
  post('app/project/projectadmittask/jobtrainingcamporderupdate', ({ user, body }) =>
    confirm(workspaces.ofOrder(body.id, user), body))
  post('app/project/projectadmittask/veltoprojectapplylinkprojectupdate', ({ user, body }) =>
    confirm(workspaces.ofApplyId(body.id, body.projectType ?? projectTypes.application, user), body))

  waiting.get('app/project/projectadmittask/downCert/:applyNo/:applyId/:projectType', async ({ user, caller, params, site }) => {
    const place = workspaces.enter(user, params)
    const workspace = shown(place, user)
    const obstacle = certificateObstacle(workspace, workspaceTasks.certificate(place))
    // Refusing comes before `certify`, so no certificate is issued while an obstacle remains.
    // Without an obstacle, the value is falsy and the call goes on.
    refuseIf(obstacle && obstacleTexts[obstacle])
    // The certificate needs its id before it is drawn, because the address in the picture contains
    // that id.
    const { certId } = workspaces.certify(place, workspace)
    const address = `${site}/pages/cert/cert?certId=${certId}`
    const picture = await printer.drawing(certificateSvg(workspace, certId, address), caller)
    return { downUrl: files.storeTemporary(picture, '证书.png', user).url, certId }
  })

  // Lets the staff correct the name on a certificate, because users can't change it after they have confirmed it.
  desk.queues.push({
    title: '结业证书上的姓名',
    lookup: '证书上现在的姓名',
    choices: ['更正'],
    remark: '正确的姓名，请先核对证件',
    ifAnytime: true,
    // Without an id or a name the list stays empty instead of showing every participant. A search
    // by name finds confirmed names only, while an id finds the record in any state.
    waiting: ({ id } = {}, limit, userName = '') =>
      (id || userName ? workspaces.records.find(id ? { id } : { userName, ifConfirm: 1 }, limit) : []).map(found => ({
        id: found.id,
        title: `${found.userName} · ${projectClasses.projectName(projectClasses.records.get(found.classId)!)}`,
        details: userLabels.of(found.userId),
      })),
    decide(id, _choice, remark) {
      const userName = remark.trim()
      if (!userName)
        throw new Refusal('请填写正确的姓名')
      // `rename` is used instead of a plain update, so that the user's other orders for the same
      // camp get the corrected name as well.
      workspaces.rename(workspaces.records.get(id)!, userName)
    },
  })
}

/** The tasks, tools and benefits of a workspace. */
export const workspaceTasksArea: Area = ({ get }, { projectClasses, workspaces, workspaceTasks }) => {
  get('app/project/projectadmittask/getProjectManageInfoByTaskId', ({ user, query: { projectType = projectTypes.application, linkId, taskId } }) => {
    // For questions, `linkId` is the id of a term, which needs the project type as well. For other
    // tasks it is the id of a participation.
    const place = taskId === workspaceTaskIds.questions
      ? workspaces.ofTerm(linkId, projectType, user)
      : workspaces.of(linkId, user)
    const projectAdmitTask = workspaceTasks.withContent(place, taskId)
    if (!projectAdmitTask)
      throw new Refusal('这个项目没有此项任务', 404)
    // Only some tasks have lesson dates; the others answer with an empty list, so the client can
    // always loop over it.
    return {
      projectAdmitTask,
      dateList: projectAdmitTask.projectAdmitCourseDateList?.map(({ classDate }) => classDate) ?? [],
    }
  })
  get('app/project/projectadmittask/takeMaterial/:linkId/:id', ({ user, params }) =>
    workspaceTasks.countDownload(workspaces.of(params.linkId, user), Number(params.id)))
  function timetable(lessons: ProjectLesson[]) {
    // The dates are taken from the grouped days and not from the lessons, so both lists match
    // entry by entry.
    const days = byDay(lessons)
    return { projectAdmitCourseClassDateNeedList: days, dateList: days.map(({ classDate }) => classDate) }
  }
  get('app/project/projectadmittask/getProjectManageInfoByTaskListAll', ({ user, query }) =>
    timetable(projectClasses.lessons(workspaces.enter(user, query).group)))
  get('app/project/projectadmittask/getProjectManageInfoByTaskListHistory', ({ user, query }) => {
    const lessons = projectClasses.lessons(workspaces.enter(user, query).group)
    // Turns the order round, so that the last finished lesson comes first. `filter` has made a new
    // array, so the service's list isn't reversed.
    return timetable(lessons.filter(({ ifEnd }) => ifEnd === phases.over).reverse())
  })
}

/** The homework of projects: what participants hand in, and the teachers' comments. */
export const homeworkArea: Area = ({ get, post, waiting }, services) => {
  const { desk, files, messages, outbox, projectHomework, printer, projectClasses, userLabels } = services

  get('app/project/projectadmittask/getPracticalInfoByIdAndIfSubmit', ({ user, query: { id, linkApplyId } }) =>
    ({ projectPracticalInfo: projectHomework.get(id, user, linkApplyId) }))
  get('app/project/projectadmittask/getPracticalInfoById', ({ user, query: { id, linkApplyId } }) =>
    ({ projectPracticalInfo: projectHomework.forEditing(id, user, linkApplyId) }))
  get('app/project/projectadmittask/getPracticalSubmitByIdPage', ({ user, query }) => ({ page: projectHomework.ofClass(query.practiceId, user, query) }))
  get('app/project/projectadmittask/getSubmitPracticalInfoById', ({ user, query }) => projectHomework.read(query.submitId, user))
  // Both paths save in the same way. `as const` keeps the exact texts, so that the type of the
  // composed path is still that of a known call.
  for (const path of ['projectPracticeSubmitSave', 'projectPracticeSubmitUpdate'] as const)
    post(`app/project/projectadmittask/${path}`, ({ user, body }) => ({ articleInfo: projectHomework.save(user, body) }))
  post('app/project/projectadmittask/projectpracticeSubmitfileSave', ({ user, body: { linkId, url, name } }) => {
    // The file is looked up by its address and the user, so the client decides only the name. An
    // empty name falls back to the stored one.
    const file = projectHomework.file(url, user)
    return projectHomework.addFile(linkId, user, { ...file, name: name || file.name })
  })
  post('app/project/projectadmittask/projectpracticesubmitfiledelete/:id', ({ user, params }) =>
    projectHomework.removeFile(Number(params.id), user))

  waiting.get('app/email/sendemail/sendProjectPracticalInfoFile', async ({ user, caller, query: { email, practiceId } }) => {
    // A missing address and a malformed one get different messages; undefined lets the request
    // continue.
    refuseIf(!email ? '请输入邮箱' : isEmail(email) ? undefined : '请输入正确邮箱')
    const { title, projectResourcesInfoList: materials } = projectHomework.get(practiceId, user)
    // Each material becomes a PDF made from its name and `jumpUrl`, which is used here as text and
    // not as a link. `Promise.all` keeps the order, and if one document fails, the mail isn't sent
    // at all.
    const attachments = await Promise.all(materials.map(async ({ name, jumpUrl }) => {
      const file = files.save(await printer.document(name, `<h1>${name}</h1>${simpleHtml(jumpUrl)}`, caller), `${name}.pdf`, user)
      return { name: file.name, url: file.url }
    }))
    outbox.mail(
      email,
      `作业附件：${title}`,
      `《${title}》的附件，共${attachments.length}个。`,
      { attachments, from: { id: user.id, email: user.email } },
    )
  })

  desk.queues.push({
    title: '待批改的项目作业',
    choices: ['批改'],
    remark: '评语，对方会看到',
    // The status applies even when an id is given, so homework that has been reviewed can't be
    // found here again.
    waiting: (byId, limit) =>
      projectHomework.submits
        .find({ status: submitStates.submitted, ...byId }, limit)
        .map((submit) => {
          const { id, userId, practiceId, title, content, projectPracticeSubmitFileList: list } = submit
          // The practice id is enough to find the project and the task, so the staff see what was
          // asked for next to what was handed in.
          const { projectName, practice } = projectClasses.practice(practiceId)
          return {
            id,
            title: `${practice.title} · ${userLabels.of(userId, projectHomework.authorName(submit))}`,
            details: [
              `项目：${projectName}`,
              `任务：${practice.task}`,
              `好作业：${practice.goal}`,
              `《${title}》`,
              textAndPictures(content),
              ...list.map(({ url }) => `/file/images/${url}`),
            ].join('\n'),
          }
        }),
    decide(id, _choice, remark) {
      const submit = projectHomework.submits.get(id)!
      // The new status takes the homework out of this queue. The update returns the record, whose
      // author and title go into the message.
      const { userId, title } = projectHomework.submits.updateQuietly(submit, { status: submitStates.reviewed, remark })
      // The colon appears only with a remark: 《三份投递》：写得好, but just 《三份投递》 without one.
      messages.notify(
        userId,
        '作业已批改',
        `《${title}》${remark && `：${remark}`}`,
        `/pages/projectmanage/practicalSubmit?submitId=${id}`,
      )
    },
  })
}

/** Help for participants: included tutors' services, and questions to the teachers. */
export const workspaceHelp: Area = ({ post }, services) => {
  const { communityMembers, projectClasses, questions, users, workspaces, workspaceServices } = services
  // `taskId` is the id of the participation. It is split off, because the rest of the body is an
  // ordinary order for a tutor's service.
  post('app/tutor/userserviceorder/v2/saveFromReservation', ({ user, body: { taskId, ...order } }) => ({
    orderId: workspaceServices.order(workspaces.of(taskId, user), users.get(user.id)!, orderRequest(order)),
  }))

  post('app/project/questioninfo/askQuestionFromProject', ({ user, ipTerritory, body: { question, questionDesc, ifAnonymous, begun, ...about } }) => {
    const { participation, group, projectOrCamp: { projectName } } = workspaces.ofQuestion(about, user)
    // The question is filed under the class, not the user's own order. That is why it also shows
    // in a workspace opened through another package of the same class.
    const { classId: linkApplyId, projectType } = participation
    const fields = { question, questionDesc, ifAnonymous: !!ifAnonymous, topics: [] }
    refuseIf(communityQuestionFault(fields))
    // If the same question is sent again, the client gets the id of the first one. Nothing is
    // asked twice, and the tutor isn't invited twice.
    const existing = questions.askedBefore(user, begun, fields)
    if (existing)
      return { questionId: existing.id }
    const asked = questions.ask(user, {
      ...fields,
      begun,
      ipTerritory,
      projectType,
      linkApplyId,
      linkProjectInfo: { projectType, projectName },
    })
    // The class's tutor is invited to answer; the id is undefined if the class has no tutor.
    communityMembers.invite(asked, projectClasses.tutorOf(group)?.userId)
    return { questionId: asked.id }
  })
}

/** Online lessons take place on other websites. The staff enter the link, and can change it until the last lesson. */
export const meetingLinks: Area = (_, services) => {
  const { desk, messages, now, orders, projectClasses, shownOrders, userLabels, workspaces } = services
  /** The next online lesson of a class; undefined if it has no participants any more. */
  const nextOnline = (group: ProjectClass) => workspaces.members(group).length
    ? projectClasses.lessons(group).find(({ ifEnd, address }) => ifEnd !== phases.over && isOnlineLesson(address))
    : undefined

  /** Participants' contacts, and what they have paid, in case a class is postponed or cancelled. */
  const participants = (group: ProjectClass) =>
    workspaces.members(group).map(({ projectType, sourceId, userId, userName }) => projectType === projectTypes.camp
      ? shownOrders.summary(orders.records.get(sourceId)!)
      : [userName, userLabels.of(userId)].filter(Boolean).join('，'))

  // Builds the shared part of both queues. An empty `meetingUrl` selects classes that still need a
  // link, `notEmpty` those that have one, and `title` heads the message to the participants.
  const classesWith = (meetingUrl: '' | Since, title: string): Pick<DeskQueue, 'remark' | 'waiting' | 'decide'> => ({
    remark: '会议链接，以 http 开头',
    // Classes that ended before today are left out by the search. Those without participants or
    // without an online lesson ahead drop out afterwards, as an empty array adds nothing in
    // `flatMap`.
    waiting: byId =>
      projectClasses.records.find({ meetingUrl, gmtEnd: new Since(formatDate(now())), ...byId }).flatMap((group) => {
        const next = nextOnline(group)
        return next
          ? [
              {
                id: group.id,
                title: projectClasses.projectName(group),
                details: `${group.gmtStart} 开始，下一节线上课：${next.classDate} ${next.startTime}\n${group.meetingUrl}`,
                context: ['参加的人：', ...participants(group)].join('\n'),
              },
            ]
          : []
      }),
    decide(id, _choice, remark) {
      // The spaces around the link are ignored, but one inside it is refused.
      if (!/^https?:\/\/\S+$/.test(remark.trim()))
        throw new Refusal('请填写会议链接，以 http 开头')
      // Relies on the class having an online lesson ahead, as `waiting` lists no others. The
      // message opens the day of that lesson.
      const { classDate } = nextOnline(projectClasses.records.get(id)!)!
      const group = projectClasses.records.update(id, { meetingUrl: remark.trim() })
      const text = `${projectClasses.projectName(group)}：从课程页面进入`
      const { userId: teacher } = projectClasses.tutorOf(group) ?? {}
      const members = workspaces.members(group).map(({ userId }) => userId)
      // The `Set` gives one message to a user who is in the class through two packages. The
      // teacher is added only if the class has one with a user id.
      for (const userId of new Set(teacher ? [...members, teacher] : members))
        messages.notify(userId, title, text, `/pages/service/user/taskList?chooseDate=${classDate}`)
    },
  })

  // Publishing a link moves a class from the first queue to the second, where the link can be
  // replaced as long as an online lesson is still to come.
  desk.queues.push(
    { title: '线上课的会议链接', choices: ['公布链接'], ...classesWith('', '线上课的会议链接已公布') },
    { title: '已公布的会议链接', choices: ['更换链接'], ifAnytime: true, ...classesWith(notEmpty, '线上课的会议链接已更换') },
  )
}
