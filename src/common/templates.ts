import type { Flag, Lang, MallTemplate } from '@domain/records'
import { refusals } from '@domain/memberships'
import { vibrate } from '@/platform/device'
import { replacePage } from '@/platform/pages'
import { API_ADD_RESUME, API_CANCLECOLLECT_TOTMPL, API_CANCLELIKE_TOTMPL, API_COLLECT_TOTMPL, API_GIVELIKE_TOTMPL, WEIXIN_SHARE_HOST } from './config'
import { signedIn } from './login'
import { allowed } from './memberGate'
import { accepted, http } from './service'
import { loadSession } from './session'

let underway = false

/**
 * Makes a resume of a template and opens it in place of this page. A guest signs in first, and comes back here.
 * `customTmplId` names a dress of the user's own that the resume puts on.
 */
export async function useTemplate({ tmplId, lang, ifMember }: { tmplId: number, lang: Lang, ifMember: Flag }, customTmplId?: string) {
  if (underway || !signedIn())
    return
  underway = true
  try {
    const { user, ...counts } = await loadSession()
    if (!user || (ifMember && !await allowed(refusals.memberTemplate(user))) || !await allowed(refusals.create(user, counts, lang)))
      return
    const reply = await http.get<{ id: number }>(API_ADD_RESUME, { tmplId, lang })
    if (accepted(reply))
      await replacePage('/pages/cv/home', { cvId: reply.id, customTmplId })
  }
  finally {
    underway = false
  }
}

const marks = {
  like: [API_GIVELIKE_TOTMPL, API_CANCLELIKE_TOTMPL],
  collect: [API_COLLECT_TOTMPL, API_CANCLECOLLECT_TOTMPL],
} as const

/** Likes or collects a template, or takes that back. Answers whether the server has noted it. */
export async function markTemplate(kind: keyof typeof marks, tmplId: number, on: boolean) {
  const [add, remove] = marks[kind]
  if (on)
    vibrate()
  return accepted(await (on ? http.post(add, { tmplResumeId: tmplId }) : http.get(remove, { id: tmplId })))
}

/** What friends get to see of a template; `about` says for whom it is. */
export const templateShare = ({ tmplId, name }: Pick<MallTemplate, 'tmplId' | 'name'>, about = name) => ({
  title: name,
  text: `本模板适用于${about}，更多大牛模板，请登录Velto简历（${WEIXIN_SHARE_HOST}）查看！`,
  url: `${WEIXIN_SHARE_HOST}/pages/packageA/mall/tmplMallDetailById?id=${tmplId}`,
})

export const templateShareTask = { path: 'app/taskuserfinish/templateShareIntegral', name: '分享简历模板' }
