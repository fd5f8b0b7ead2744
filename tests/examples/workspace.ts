/*
 * Lets the user join a project, enter its workspace and leave traces there: homework, a question
 * and an invitation to answer it. A classmate joins the same project and adds homework and a
 * lesson evaluation, so that the pages also show the work of others. The returned pages mostly
 * share the query from joining, extended by the participation id and a task id.
 */
import type { SubjectExamples } from '.'
import { phases } from '@domain/projects/workspace'
import { joinProject } from '../participation'

/** The workspace of a project that started some days ago, with a finished lesson and submitted homework. */
export default ((services, user) => {
  const { evaluations, communityMembers, projectHomework, projectClasses, questions, users, workspaces } = services
  const query = joinProject(services, user)
  // The project includes a membership for all courses. It is removed here, so that the pages also show their prices.
  users.records.update(user.id, { gmtEndCourse: '' })
  // Entering needs the query that `joinProject` returned. The workspace then supplies the
  // participation, group, project and term used below.
  const workspace = workspaces.enter(user, query)
  workspaces.records.update(workspace.participation.id, { ifAgreement: 1 })
  const linkId = workspace.participation.id
  // The project needs at least two assignments: the first is handed in by both users, while the
  // second stays open for the page that publishes homework. With fewer, reading `next.id` would
  // throw.
  const [done, next] = projectHomework.assignments(workspace)
  const submit = projectHomework.save(user, { practiceId: done.id, title: '有三个人买错了', content: '<p>三百条评价读完，最意外的是左撇子。</p>', status: 3 })
  const question = questions.ask(user, {
    question: '工具坏了怎么办？',
    questionDesc: '',
    ifAnonymous: false,
    topics: [],
    projectType: 0,
    linkApplyId: workspace.group.id,
    linkProjectInfo: { projectType: 0, projectName: workspace.projectOrCamp.projectName },
  })
  // Lectures are left out, and the lesson must be over, as the classmate evaluates it below.
  const lesson = projectClasses.lessons(workspace.group)
    .find(({ ifEnd, ifLecture }) => ifEnd === phases.over && !ifLecture)!
  communityMembers.invite(question)
  // Another participant of the same class
  const classmate = users.create({ nickName: '阿拓' })
  joinProject(services, classmate)
  projectHomework.save(classmate, { practiceId: done.id, title: '一把剪刀，三种手', content: '<p>有人说握不住，有人说太轻。</p>', status: 3 })
  evaluations.addEvaluation(`lesson-${lesson.id}`, classmate, { userScore: 5, userEvaluation: '抽到修枝剪，拆了三遍才装回去', ifAnonymous: 0 })
  // Adds a task id to the shared query. The question page replaces `linkId` afterwards with the id
  // of the term, which works because later properties win in a spread.
  const task = (taskId: number) => ({ ...query, linkId, taskId })
  return {
    pages: {
      'pages/projectmanage/': { ...query, linkId },
      'pages/projectmanage/taskList': task(2),
      'pages/projectmanage/practical': { ...task(8), id: done.id, submitId: submit.id },
      'pages/projectmanage/publishPractical': { practiceId: next.id },
      'pages/projectmanage/publishArticle': { linkApplyId: query.applyId, projectName: workspace.projectOrCamp.projectName },
      'pages/projectmanage/reservationService': task(7),
      'pages/projectmanage/userOrder': { projectTaskId: linkId, tutorId: 0, services: 1 },
      'pages/projectmanage/onlineCourse': task(1),
      'pages/projectmanage/learningMaterials': task(12),
      'pages/projectmanage/books': task(15),
      'pages/projectmanage/software': task(14),
      'pages/projectmanage/projectQuestion': { ...task(13), linkId: workspace.entry.termId },
      'pages/projectmanage/askQuestionSuccess': { questionId: question.id },
      'pages/service/user/course': { courseId: lesson.id },
      'pages/service/tutor/courseInfo': { courseId: lesson.id },
      'pages/service/user/evaluateSuccess': { courseId: lesson.id, memberDays: 7 },
      'pages/service/user/lectureInfo': { lectureId: lesson.id },
    },
    redirects: { 'pages/service/user/courseLoading': 'pages/service/user/courseInfo' },
  }
}) satisfies SubjectExamples
