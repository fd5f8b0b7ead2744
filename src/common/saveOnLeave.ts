import type { OpenPage } from '@/platform/stack'
import { until } from '@vueuse/core'
import { ask } from '@/platform/dialogs'
import { reportError } from '@/platform/faults'
import { onBack, usePage } from '@/platform/pages'
import { stack, top } from '@/platform/stack'
import { OfAnother } from './draftKeeper'
import { withTimeout } from './loadForEditing'
import { isLoggedIn } from './login'

/**
 * Saves also what is typed meanwhile: on a slow line one types on. Once the page has closed the rest waits for the next
 * one: by then something else may be edited.
 */
export async function saveAll(changed: () => boolean, save: () => Promise<unknown>) {
  const page = usePage()
  do await save()
  while (changed() && stack.includes(page))
}

/** Going back saves first. Where that fails the user decides, and the draft stays on the device either way. */
export function saveOnBack(changed: () => boolean, save: () => Promise<unknown>) {
  const page = usePage()
  onBack(async () => changed() && !await saveOrConfirmLoss(page, save, changed))
}

/**
 * Whether the page may close: it was saved, or the user leaves all the same. Nobody is asked any more once nothing is
 * `changed`: an answer has come late.
 */
export async function saveOrConfirmLoss(page: OpenPage, save: () => Promise<unknown>, changed: () => boolean) {
  let text = '内容已暂存在本机，下次打开可以继续编辑。'
  try {
    // Whoever has signed out needn't sign in again only to leave.
    if (isLoggedIn()) {
      await withTimeout(save())
      return true
    }
  }
  catch (fault) {
    // The save button, tapped just before, has closed the page, or the login has ended and the sign-in lies over it.
    if (page !== top.value)
      return !stack.includes(page)
    if (fault instanceof OfAnother)
      text = '现在登录的是另一个账号，离开后这里写的就没有了。'
    // The question below says the rest.
    else
      reportError(fault)
  }
  const settled = until(changed).toBe(false)
  return !!await ask(text, { title: '还没有保存成功', yes: '先离开', no: '继续编辑', settled })
}
