/*
 * Brings users into projects for tests by taking the steps of an application: choose a project and
 * term, fill in the applicant, then set the state of the applied project to admitted. Both
 * functions work on the records of the given services and rely on a matching project with an open
 * term being there.
 */
import type { User } from '@domain/records'
import type { Services } from '@server/services'
import { addDays, formatDate } from '@domain/dates'
import { projectStates } from '@domain/projects/projectApplications'

/** Admits a user to a project that has started `daysAgo`. Returns the query that opens its workspace. */
export function joinProject({ now, projectApplications, projects }: Services, user: User, daysAgo = 5, projectName = '一个人管一家海外小店') {
  const { id } = projects.records.first({ projectName })!
  const [open] = projects.openTerms(projects.get(id))
  const application = projectApplications.choose(user, {
    id: 0,
    applyNo: '20260301093000',
    projectCrowd: 0,
    shareUserId: 0,
    choices: [{ id, termId: open.id }],
  })
  projectApplications.records.update(application.id, { userName: user.userName || '小红', email: 'hong@example.com' })
  const [applied] = projectApplications.projectsOf(application)
  // The application was made for an open term and now moves to one that has begun. With `daysAgo`
  // 5 and today the 10th, that term starts on the 5th. It takes over the price of the open term.
  const begun = projects.addTerm(id, formatDate(addDays(now(), -daysAgo)), open.price)
  const moved = projectApplications.applied.update(applied.id, { termId: begun.id })
  // Takes the result of the update, because `applied` was read before the term changed.
  projectApplications.setState(moved, projectStates.admitted)
  return { projectType: 0 as const, applyId: applied.id, applyNo: application.applyNo }
}

/** Admits a child through the parent's account, always to the same class. Returns the `applyId`. */
export function joinProjectAsChild({ projectApplications, projects }: Services, parent: User, userName: string) {
  const project = projects.records.first({ projectCrowd: 1 })!
  // The count at the end keeps the numbers of several children apart: with two applications there,
  // the next gets `202603012`.
  const { id: applicationId } = projectApplications.choose(parent, {
    id: 0,
    applyNo: `20260301${projectApplications.records.count()}`,
    projectCrowd: 1,
    shareUserId: 0,
    choices: [{ id: project.id, termId: projects.openTerms(project)[0].id }],
  })
  projectApplications.records.update(applicationId, { userName })
  const applied = projectApplications.applied.first({ applicationId })!
  return projectApplications.setState(applied, projectStates.admitted).id
}
