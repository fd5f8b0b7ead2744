import { createApp } from 'vue'
import App from './App.vue'
import { renameDrafts } from './common/draftNames'
import * as filters from './common/filters'
import { rememberReferral, restoreLogin } from './common/login'
import { httpNoToken } from './common/service'
import { stashAfterLoginEnded } from './common/userStorage'
import { resolveAddress } from './platform/address'
import { reportError } from './platform/errors'
import { readLaunchAddress } from './platform/launch'
import { openPage } from './platform/pages'
import { isTab } from './platform/routes'
import { stack } from './platform/stack'

type Filters = typeof filters
declare module 'vue' {
  interface ComponentCustomProperties extends Filters {}
}

/** Mounts the app, restores the login, and then calls `openFirstPage`. */
export async function startApp(openFirstPage: () => Promise<unknown>) {
  const app = createApp(App)
  // Makes the text filters available in every template.
  Object.assign(app.config.globalProperties, filters)
  app.config.errorHandler = error => reportError(error)
  renameDrafts()
  const linkedPage = readLaunchAddress()
  app.mount('#app')
  await restoreLogin(() => httpNoToken.post('app/user/loginOnDevice'))
  stashAfterLoginEnded()
  await openFirstPage()
  // Uses the query of the lowest page, because a guest may already see the sign-in page on top of it.
  rememberReferral(stack[0]?.query)
  if (linkedPage) {
    rememberReferral(resolveAddress(linkedPage).query)
    void openPage(linkedPage)
  }
  // The same setting as `operator.launchPicture`, read here without loading that module.
  else if (import.meta.env.VITE_LAUNCH_PICTURE && stack[0] && isTab(stack[0].route.path)) {
    void openPage('/hybrid/html/advertise')
  }
  return app
}
