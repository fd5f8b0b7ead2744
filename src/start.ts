import { createApp } from 'vue'
import App from './App.vue'
import { renameDrafts } from './common/draftNames'
import * as filters from './common/filters'
import { rememberOrigin, restoreLogin } from './common/login'
import { httpNoToken } from './common/service'
import { stashAfterLoginEnded } from './common/userStorage'
import { locate } from './platform/address'
import { reportError } from './platform/faults'
import { takeLaunchAddress } from './platform/launch'
import { openPage } from './platform/pages'
import { isTab } from './platform/routes'
import { stack } from './platform/stack'

type Filters = typeof filters
declare module 'vue' {
  interface ComponentCustomProperties extends Filters {}
}

/** Puts the app on the screen; `firstPage` opens what is seen first. */
export async function startApp(firstPage: () => Promise<unknown>) {
  const app = createApp(App)
  // Every view can write a time or a count in the app's words.
  Object.assign(app.config.globalProperties, filters)
  app.config.errorHandler = fault => reportError(fault)
  renameDrafts()
  const linked = takeLaunchAddress()
  app.mount('#app')
  await restoreLogin(() => httpNoToken.post('app/user/loginOnDevice'))
  stashAfterLoginEnded()
  await firstPage()
  // A guest may have been led on to the sign-in already.
  rememberOrigin(stack[0]?.query)
  if (linked) {
    rememberOrigin(locate(linked).query)
    void openPage(linked)
  }
  // As `operator` names it, which not everybody needs to load.
  else if (import.meta.env.VITE_LAUNCH_PICTURE && stack[0] && isTab(stack[0].route.path)) {
    void openPage('/hybrid/html/advertise')
  }
  return app
}
