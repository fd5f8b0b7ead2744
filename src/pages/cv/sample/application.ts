import type { SampleApplication } from '@domain/records'
import { reactive, watch } from 'vue'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The application to make a sample of a resume; "" begins a new one. */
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
  watch(application, () => storage.set('nowApplyBigCowCv', { ...application }), { flush: 'sync' })
  return application
}
