/*
 * Connects the app's requests to the projectApplications service, which keeps the records and
 * decides whether an application can still be edited. A user picks projects with open terms, saves
 * the form in steps and then hands it in, which passes it to projectHandIns. Schools and exams are
 * separate records with a place that gives their order, and they can only change while their
 * application is editable. The last area merges applications, sold programmes and paid camps into
 * one list, newest first.
 */
import type { CallInput } from '@domain/calls'
import type { MyProject } from '@domain/calls/projectApplications'
import type { Area, Call } from '../../api'
import { firstError } from '@domain/forms'
import { orderTypes } from '@domain/money/orders'
import { orderStates } from '@domain/money/orderStates'
import { packageTitle } from '@domain/projects/camps'
import { entryForms } from '@domain/projects/projectApplicationForms'
import { projectApplicationStates } from '@domain/projects/projectApplications'
import { projectTypes } from '@domain/projects/workspace'
import { refuseIf, requireOwn } from '../../refusals'

/** Project applications, which are filled in step by step. Users can only see and change their own. */
export const projectApplicationsArea: Area = (
  { get, post, waiting, guest },
  { store, projectApplications: applications, projectHandIns, projects },
) => {
  // Projects without an open term are dropped, so even a request for a single project can return
  // an empty list.
  const openProjects = (where: { id: string } | { projectCrowd: 0 | 1 }) => ({
    list: projects.records
      .find(where)
      .map(applications.withOpenTerms)
      .filter(({ veltoProjectTermList }) => veltoProjectTermList.length),
  })
  get('app/veltoproject/getCanApplyProjectList', () => openProjects({ projectCrowd: 0 }))
  get('app/veltoproject/getCanApplyProjectListByHighSchool', () => openProjects({ projectCrowd: 1 }))
  guest.get('app/veltoproject/getCanApplyProjectListByProjectId/:projectId', ({ params }) =>
    openProjects({ id: params.projectId }))

  get('app/veltoproject/checkIfNotSubmitApplyProject', ({ user }) => ({
    ifNotSubmit: applications.records.count({ userId: user.id, state: projectApplicationStates.open }) > 0,
  }))

  // Without a projectId the result has all projects of the application. The id comes from the path
  // as text and is converted before it is compared.
  function applicationInfo(
    { user, params: { applyNo } }: Call<'app/veltoproject/getApplyProjectInfoByApplyNo/:applyNo'>,
    projectId?: string,
  ) {
    // This has to come first: it looks the application up for this user, while the queries below
    // go only by its id.
    const veltoProjectApply = applications.get(applyNo, user)
    const entries = { applicationId: veltoProjectApply.id }
    return {
      veltoProjectApply: applications.forForm(veltoProjectApply),
      veltoProjectApplyEduList: applications.education.find(entries, { by: 'place' }),
      veltoProjectApplyEngList: applications.english.find(entries, { by: 'place' }),
      veltoProjectInfoList: applications
        .projectsOf(veltoProjectApply)
        .filter(applied => !projectId || applied.projectId === Number(projectId))
        .map(applications.chosen),
    }
  }
  get('app/veltoproject/getApplyProjectInfoByApplyNo/:applyNo', call => applicationInfo(call))
  get('app/veltoproject/getApplyProjectInfoByApplyNoAndProjectId/:applyNo/:projectId', call =>
    applicationInfo(call, call.params.projectId))

  for (const path of [
    'app/veltoproject/submitProjectTermInfo',
    'app/veltoproject/submitProjectTermInfoAudit',
  ] as const) {
    // The number in the answer can differ from the one sent. If another user already has
    // 20260304101112, the application gets 20260304101113, so the app must go on with the returned
    // one.
    post(path, ({ user, body: { veltoProjectInfoList, ...choice } }) => {
      const { id, applyNo } = applications.choose(user, { ...choice, choices: veltoProjectInfoList })
      return { id, applyNo }
    })
  }
  post('app/veltoproject/submitProjectInfo', ({ user, body: { id, lastStep, ...typed } }) => {
    applications.write(user, applications.getEditable(id, user), typed, lastStep)
  })
  // Only the photo is taken from the request, so no other field can be changed this way.
  post('app/veltoproject/submitProjectInfoByApplyNo', ({ user, body: { applyNo, headImg } }) => {
    applications.write(user, applications.get(applyNo, user), { headImg })
  })

  waiting.post(
    'app/veltoproject/submitProjectInfoToAudit',
    async ({ user, body: { id, veltoProjectInfoList, ...typed } }) => {
      // The choice and the form are saved together or not at all. The application is read again
      // for the second step, because choosing another term may have emptied its signature. Handing
      // in is asynchronous and stays outside the transaction.
      const application = store.transaction(() => {
        applications.chooseProjects(applications.getEditable(id, user), veltoProjectInfoList)
        return applications.write(user, applications.getEditable(id, user), typed)
      })
      // With a list, only these projects are handed in, for example one of two that was refused.
      // Without it, handIn gets undefined and no such limit.
      await projectHandIns.handIn(user, application, veltoProjectInfoList?.map(({ id }) => id))
    },
  )
  // The signature is saved before the hand-in starts, because the contract is printed with it.
  waiting.post('app/veltoproject/submitProjectInfoToAuditFromSign', async ({ user, body: { id, ...signed } }) => {
    await projectHandIns.handIn(user, applications.write(user, applications.getEditable(id, user), signed))
  })

  get(
    'app/veltoproject/getApplyProjectStateByApplyNo/:applyNo/:applyLinkId',
    ({ user, params: { applyNo, applyLinkId } }) => {
      // Searching by both values makes sure that the applied project belongs to this application
      // number, not just to the user.
      const veltoProjectApplyLinkProject = requireOwn(applications.applied.first({ id: applyLinkId, applyNo }), user)
      return {
        veltoProjectApply: applications.get(applyNo, user),
        veltoProjectApplyLinkProject,
        veltoProjectApplyLinkProjectStateList: veltoProjectApplyLinkProject.steps,
      }
    },
  )
  get('app/veltoproject/getApplyProjectStateOnlyByApplyNo/:applyNo', ({ user, params: { applyNo } }) => ({
    veltoProjectApply: applications.get(applyNo, user),
  }))
}

/** Entries for schools and English exams, which are added to an application one by one. */
export const applicationEntries: Area = ({ post }, { projectApplications: applications }) => {
  // Both kinds work the same way, so the loop registers the same three routes for each. The
  // constant types keep the names literal, so the composed paths still match the declared calls.
  const kinds = [
    { name: 'Edu', records: applications.education, fields: entryForms.education },
    { name: 'Eng', records: applications.english, fields: entryForms.english },
  ] as const
  for (const { name, records, fields } of kinds) {
    post(`app/veltoproject/submitProject${name}Info`, ({ user, body: { projectApplyNo, id, begun, ...entry } }) => {
      const { id: applicationId } = applications.requireEditable(applications.get(projectApplyNo, user))
      // An id must belong to this very application. Without one, begun recognises an entry that an
      // earlier request has started, so a repeated request updates it instead of adding a second.
      // If neither matches, a new entry is made.
      const existing = id
        ? requireOwn(records.first({ id, applicationId }), user)
        : begun && records.first({ applicationId, begun })
      // Missing fields count as empty, stored values replace these, and newly typed ones win. The
      // check thus covers the whole entry even if the request has only a part of it.
      const blank = Object.fromEntries(fields.map(({ field }) => [field, '']))
      refuseIf(firstError(fields, { ...blank, ...existing, ...entry }))
      // Once an entry is saved by its id, begun is cleared, so the same value can't lead to this
      // entry any more. Without an id it stays, and further repeats still find the entry.
      if (existing)
        return void records.update(existing.id, { ...entry, ...id && { begun: '' } } as never)
      // Continues after the highest place, starting with 1. Gaps are kept: if 2 of the places 1, 2
      // and 3 was deleted, the next is 4.
      const last = records.first({ applicationId }, { by: 'place', latestFirst: true })
      const place = (last?.place ?? 0) + 1
      records.insert({ ...blank, ...entry, begun, applicationId, userId: user.id, place } as never)
    })
    post(`app/veltoproject/updateProject${name}Info`, ({ user, body }) => {
      // The type of the school call stands for both kinds, as only the values of the body are used
      // and not the name of the list.
      const { projectApplyNo, ...lists } = body as CallInput<'app/veltoproject/updateProjectEduInfo'>
      const { id: applicationId } = applications.requireEditable(applications.get(projectApplyNo, user))
      Object.values(lists)
        .flat()
        .forEach(({ id }, place) => {
          // Ids from elsewhere are skipped but still use up a number: 7, 99, 5 with an unknown 99
          // gives places 1 and 3, which keeps the order.
          if (records.count({ id, applicationId }))
            records.update(id, { place: place + 1 })
        })
    })
    post(`app/veltoproject/delProject${name}Info/:id`, ({ user, params }) => {
      const entry = requireOwn(records.get(params.id), user)
      // Called only for its check: it throws if the application is being reviewed, and then
      // nothing is deleted.
      applications.getEditable(entry.applicationId, user)
      records.remove({ id: entry.id })
    })
  }
}

/** Everything the user takes part in or has applied for. */
export const myProjects: Area = ({ get }, services) => {
  const { store, camps, orders, projectApplications: applications, workspaces } = services
  const products = store.records('salesProduct')

  get('app/veltoproject/getMyApplyListV2', ({ user }) => {
    const { id: userId } = user
    // Each entry is paired with a date that is used only for sorting and isn't sent.
    const applied = applications.records.find({ userId }).map(application => ({
      at: application.gmtCreate,
      entry: {
        projectType: projectTypes.application,
        applyNo: application.applyNo,
        userName: application.userName,
        state: application.state,
        projectCrowd: application.projectCrowd,
        veltoProjectApplyLinkProjectList: applications.projectsOf(application).map(applications.shown),
      },
    }))
    // A sold programme has no application number, so its projectId takes that place. It is sorted
    // by its last change, the others by creation.
    const bound = products.find({ userId }).map(({ gmtModify, projectId: applyNo, productName, productType }) => {
      const ids = { projectType: projectTypes.soldProgramme, applyId: 0, applyNo }
      const { group: { gmtStart, gmtEnd }, projectOrCamp } = workspaces.enter(user, ids)
      const details = { projectName: productName, coverImg: projectOrCamp.projectCoverImg, gmtStart, gmtEnd }
      return { at: gmtModify, entry: { projectType: projectTypes.soldProgramme, applyNo, productType, ...details } }
    })
    const bought = orders.records
      .find({ userId, orderType: orderTypes.camp, status: orderStates.paid })
      .map((order) => {
        const item = camps.packages.get(order.goodsId)!
        const camp = camps.get(item.campId)
        return {
          at: order.gmtCreate,
          entry: {
            projectType: projectTypes.camp,
            applyNo: order.outTradeNo,
            productType: item.id,
            projectName: packageTitle(camp, item),
            coverImg: camp.projectCoverImg,
            gmtStart: camps.firstDayOf(order),
          },
        }
      })
    const datedEntries: { at: string, entry: MyProject }[] = [...applied, ...bound, ...bought]
    // The dates are compared as text, so they must all have the same format with the year first.
    return { list: datedEntries.sort((a, b) => (a.at < b.at ? 1 : -1)).map(({ entry }) => entry) }
  })
}
