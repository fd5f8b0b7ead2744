import type { OpenPage } from '@/platform/stack'
import { until } from '@vueuse/core'
import { ask } from '@/platform/dialogs'
import { reportError } from '@/platform/errors'
import { onBack, usePage } from '@/platform/pages'
import { stack, visiblePage } from '@/platform/stack'
import { OtherAccount } from './draftStorage'
import { withTimeout } from './loadForEditing'
import { isLoggedIn } from './login'

/**
 * Saves again until nothing has `changed`, because the user may go on typing during a slow save. Stops once the page is
 * closed: the rest remains a draft.
 */
export async function saveAll(changed: () => boolean, save: () => Promise<unknown>) {
  const page = usePage()
  do await save()
  while (changed() && stack.includes(page))
}

/** Saves when the user goes back. If that fails, the user decides whether to leave; the draft stays on the device. */
export function saveOnBack(changed: () => boolean, save: () => Promise<unknown>) {
  const page = usePage()
  onBack(async () => changed() && !await saveOrConfirmLoss(page, save, changed))
}

/**
 * Returns whether the page may close: it was saved, or the user agrees to leave without saving. The question to the
 * user closes by itself if a late response arrives and nothing is `changed` any more.
 */
export async function saveOrConfirmLoss(page: OpenPage, save: () => Promise<unknown>, changed: () => boolean) {
  let text = '内容已暂存在本机，下次打开可以继续编辑。'
  try {
    // Without a login, saving would open the sign-in page, which users don't need only to leave.
    if (isLoggedIn()) {
      await withTimeout(save())
      return true
    }
  }
  catch (error) {
    // The save button has already closed the page, or the sign-in page has opened because the login has expired.
    if (page !== visiblePage.value)
      return !stack.includes(page)
    if (error instanceof OtherAccount)
      text = '现在登录的是另一个账号，离开后这里写的就没有了。'
    else
      reportError(error)
  }
  const settled = until(changed).toBe(false)
  return !!await ask(text, { title: '还没有保存成功', yes: '先离开', no: '继续编辑', settled })
}
