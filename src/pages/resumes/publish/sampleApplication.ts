import type { SampleApplication } from '@domain/records'
import { reactive, watch } from 'vue'
import { onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The draft of a request to publish a resume as a sample. */
    nowApplyBigCowCv: SampleApplication
  }
}

const empty: SampleApplication = {
  id: 0,
  name: '',
  industry: '',
  job: '',
  lang: 0,
  school: '',
  apply: '',
  applyId: '',
  ifHideEduInfo: 0,
  ifHideEduTime: 0,
  ifHideJobInfo: 0,
  ifHideJobTime: 0,
  ifHideProjectInfo: 0,
  ifHideHeadImgInfo: 0,
}

/** The draft of the request, which the pages in this folder share. Each change is stored on the device at once. */
export function useApplication() {
  const application = reactive({ ...empty, ...storage.get('nowApplyBigCowCv') || {} })
  // Another page may have changed the draft.
  onShow(() => Object.assign(application, storage.get('nowApplyBigCowCv')))
  watch(application, () => storage.set('nowApplyBigCowCv', { ...application }), { flush: 'sync' })
  return application
}

/** Starts a request for this resume, unless there already is a draft for it. */
export function startApplication(application: SampleApplication, id: number) {
  if (application.id !== id)
    Object.assign(application, { ...empty, id })
}
