import type { SampleApplication } from '@domain/records'
import { reactive, watch } from 'vue'
import { onShow } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The application to make a sample of a resume, as far as it is filled in. */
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

/** The application that the pages of this folder fill in together. Each change is kept on the device at once. */
export function useApplication() {
  const application = reactive({ ...empty, ...storage.get('nowApplyBigCowCv') || {} })
  // The other page may have added to it.
  onShow(() => Object.assign(application, storage.get('nowApplyBigCowCv')))
  watch(application, () => storage.set('nowApplyBigCowCv', { ...application }), { flush: 'sync' })
  return application
}

/** Begins an application for this resume. One that is half filled in goes on. */
export function applyWith(application: SampleApplication, id: number) {
  if (application.id !== id)
    Object.assign(application, { ...empty, id })
}
