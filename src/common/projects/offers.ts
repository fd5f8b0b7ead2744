/*
 * Counts a click on a project or camp and opens its page, awaiting neither. Camps share the page
 * of ordinary projects and differ by `projectType`.
 */
import type { ListedCamp, ListedProject } from '@domain/records'
import { projectKinds } from '@domain/projects/kinds'
import { httpNoToken } from '@/common/service'
import { openPage } from '@/platform/pages'

/** Opens a project from a list. Some projects have a page of their own. */
export function openProject({ id: projectId, projectCategory, projectType, jumpUrlApp }: ListedProject) {
  // A truthy `projectType` leads to the web view; otherwise `projectCategory` must be a code in
  // `projectKinds`, whose word goes to the page.
  httpNoToken.count('project/veltoprojectinfo/addClickNumById/:id', { id: projectId })
  void (projectType
    ? openPage('/pages/index/webview', { jumpUrl: JSON.stringify(jumpUrlApp) })
    : openPage('/pages/project/index', { projectId, projectType: projectKinds.find(({ code }) => code === projectCategory)!.word }))
}

export function openCamp({ id: projectId }: Pick<ListedCamp, 'id'>) {
  httpNoToken.count('project/jobtrainingcamp/addClickNumById/:id', { id: projectId })
  void openPage('/pages/project/index', { projectId, projectType: 'camp' })
}
