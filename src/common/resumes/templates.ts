import type { Lang, MallTemplate } from '@domain/records'
import { templateText } from '@domain/resumes/linkTexts'
import { templatePicture } from '@domain/resumes/templatePicture'
import {
  API_ADD_RESUME,
  API_CANCLECOLLECT_TOTMPL,
  API_CANCLELIKE_TOTMPL,
  API_COLLECT_TOTMPL,
  API_GET_TMPL_RESUMEINFO,
  API_GET_TMPL_RESUMEINFO_LOGIN,
  API_GIVELIKE_TOTMPL,
  CDN_FILE_URL,
  WEIXIN_SHARE_HOST,
} from '@/common/config'
import { offerMembership } from '@/common/money/memberGate'
import { forEveryone, http, httpNoToken } from '@/common/service'
import { useNavigation } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The list from which a template was opened. */
    tmplMallList: MallTemplate[]
    /** Whether the page of a resume shows its first steps: from the first one on this phone until they are closed. */
    cvHomeGuide: boolean
  }
}

/** Asks for a template with its sample; for a user also what they think of it. */
export function loadSample(tmplId: number) {
  const [client, path] = forEveryone(API_GET_TMPL_RESUMEINFO_LOGIN, API_GET_TMPL_RESUMEINFO)
  return client.get(path, { tmplId })
}

/** A dress that a user has made; nothing where there is none. */
export const loadDress = async (id?: string) =>
  (await httpNoToken.get('app/tmplmall/getCustomTmplInfo', { id })).universityTmplTemp

/** The university templates in a dress that a user has made, and the school it is for. */
export async function inOwnDress(id: string) {
  const [dress, { universityTmplList }] = await Promise.all([
    loadDress(id),
    httpNoToken.get('app/tmplmall/getBasicsUniversityTmplList'),
  ])
  if (!dress)
    return
  const { schoolName, universityMotto, universityTmplBg1, universityTmplBg2 } = dress
  return {
    schoolName,
    universityTmplList: universityTmplList.map(card => ({
      ...card,
      universityMotto,
      universityTmplBg1,
      universityTmplBg2,
    })),
  }
}

let underway = false

/**
 * Makes a resume of a template and opens it in place of this page.
 * `customTmplId` names a dress of the user's own that the resume puts on; `online` makes it the one that applications
 * use.
 */
export async function useTemplate(
  { tmplId, lang }: { tmplId: number, lang: Lang },
  { customTmplId, online = false }: { customTmplId?: string, online?: boolean } = {},
) {
  if (underway)
    return
  const { replacePage } = useNavigation()
  underway = true
  try {
    const wanted = { tmplId, lang, ifOnline: online ? 1 : undefined } as const
    const reply = await http.change(API_ADD_RESUME, wanted).catch(offerMembership)
    if (reply) {
      if (!online && storage.get('cvHomeGuide') === '')
        storage.set('cvHomeGuide', true)
      await (online
        ? replacePage('/pages/onlinecv/basic/basicInfo', { cvId: reply.id, from: 'step' })
        : replacePage('/pages/cv/home', { cvId: reply.id, customTmplId }))
    }
  }
  finally {
    underway = false
  }
}

const marks = {
  like: [API_GIVELIKE_TOTMPL, API_CANCLELIKE_TOTMPL],
  collect: [API_COLLECT_TOTMPL, API_CANCLECOLLECT_TOTMPL],
} as const

/** Likes or collects a template, or takes that back. */
export function markTemplate(kind: keyof typeof marks, tmplId: number, on: boolean) {
  const [add, remove] = marks[kind]
  return on ? http.post(add, { tmplResumeId: tmplId }) : http.change(remove, { id: tmplId })
}

/** What friends get to see of a template; `about` says for whom it is. */
export const templateShare = ({ tmplId, name }: Pick<MallTemplate, 'tmplId' | 'name'>, about = name) => ({
  title: name,
  text: templateText(about, WEIXIN_SHARE_HOST),
  line: `${name}推荐，上Velto简历（${WEIXIN_SHARE_HOST}），发现更多简历模板！`,
  url: `${WEIXIN_SHARE_HOST}/pages/packageA/mall/tmplMallDetailById?id=${tmplId}`,
  picture: CDN_FILE_URL + templatePicture(tmplId),
})
