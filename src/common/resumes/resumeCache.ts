import type { CvBasic, Resume, ResumeSection } from '@domain/records'
import type { SectionKey } from '@domain/resumes/sections'
import { reactive, toRaw } from 'vue'
import { repeatIfStale } from '@/common/loadForEditing'
import { http } from '@/common/service'
import { message } from '@/platform/dialogs'
import { Cancelled, Refused } from '@/platform/errors'
import { reloadPage, switchTab, usePage } from '@/platform/pages'
import { keepPerTab, storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The resume that was opened last. */
    resume: Resume
    /** The personal details of the resume that was opened last. */
    cvBasicEntity: CvBasic
  }
}
keepPerTab('resume', 'cvBasicEntity')

/** Stores a resume on the device for the pages that edit it, and to show it until the server responds. */
export const cacheResume = (resume: Resume) => storage.set('resume', toRaw(resume))

/** Stores a resume again after a change, unless another one was opened meanwhile. */
export const cacheChanges = (resume: Resume) => storage.get('resume') === toRaw(resume) && cacheResume(resume)

/** Opens the list of resumes if the server refuses a request, for example because the resume was deleted. */
function returnToList(fault: unknown) {
  if (!(fault instanceof Refused))
    throw fault
  message(fault.message)
  void switchTab('/pages/cv/index')
}

/** Loads a resume and caches it. If it doesn't exist any more, the list of resumes opens. */
export async function loadResume(id: number | string = ''): Promise<Resume | undefined> {
  const reply = await repeatIfStale(() => http.get('app/cv/getCvInfo', { id })).catch(returnToList)
  if (!reply)
    return
  const cached = storage.get('resume')
  // Changes the same object, so that all open pages are updated.
  const resume = cached && cached.id === reply.resume.id ? Object.assign(reactive(cached), reply.resume) : reply.resume
  cacheResume(resume)
  return resume
}

/** Loads the personal details of a resume and caches them. If it doesn't exist any more, the list of resumes opens. */
export async function loadBasic(resumeId: number | string = ''): Promise<CvBasic | undefined> {
  const reply = await http.get('app/cv/getCvBasicInfo', { resumeId }).catch(returnToList)
  if (!reply)
    return
  storage.set('cvBasicEntity', reply.cvBasicEntity)
  return reply.cvBasicEntity
}

/** The last loaded version of a resume and its personal details, to show until the server responds. */
export function cachedResume(resumeId: number | string = '') {
  const [resume, basic] = [storage.get('resume'), storage.get('cvBasicEntity')]
  return {
    resume: resume && String(resume.id) === String(resumeId) ? reactive(resume) : undefined,
    basic: basic && String(basic.resumeId) === String(resumeId) ? basic : undefined,
  }
}

/**
 * The resume in the page's URL, or else the one that was opened last. If it has yet to be loaded, this throws and the
 * page starts again afterwards. If there is none, the list of resumes opens.
 */
export function editedResume(): Resume {
  const page = usePage()
  const { resumeId } = page.query
  const resume = storage.get('resume')
  if (resume && (!resumeId || Number(resumeId) === resume.id)) {
    // After a reload, the page still edits this resume, even if another one was opened meanwhile.
    page.query.resumeId = String(resume.id)
    return reactive(resume)
  }
  void (resumeId ? loadResume(resumeId).then(loaded => loaded && reloadPage(page)) : switchTab('/pages/cv/index'))
  throw new Cancelled('no resume is open')
}

/**
 * The title and state of a section. A resume can have several custom sections: returns the one with `customModuleId`,
 * or else the first.
 */
export function rowOf(
  resume: Resume,
  section: SectionKey,
  customModuleId?: number | string,
): ResumeSection | undefined {
  const rows = resume.sort.filter(row => row.resumeModule === section)
  return rows.find(row => row.id === Number(customModuleId)) ?? rows[0]
}
