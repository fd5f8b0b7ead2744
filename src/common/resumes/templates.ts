import type { Lang, MallTemplate } from '@domain/records'
import { templateText } from '@domain/resumes/linkTexts'
import { templatePicture } from '@domain/resumes/templatePicture'
import { CDN_FILE_URL, WEIXIN_SHARE_HOST } from '@/common/config'
import { offerMembership } from '@/common/money/memberGate'
import { chooseByLogin, http, httpNoToken } from '@/common/service'
import { useNavigation } from '@/platform/pages'
import { storage } from '@/platform/storage'

declare module '@/platform/storage' {
  interface Keys {
    /** The list from which a template was opened. */
    tmplMallList: MallTemplate[]
    /**
     * Whether the page of a resume shows an introduction: from the first resume on this device until the user closes
     * the introduction.
     */
    cvHomeGuide: boolean
  }
}

/** Loads a template with its sample and, for signed-in users, whether they like it. */
export function loadSample(tmplId: number) {
  const [client, path] = chooseByLogin('app/common/getTmplResumeInfoLogin', 'app/common/getTmplResumeInfo')
  return client.get(path, { tmplId })
}

/** A school theme that a user has created; undefined if it doesn't exist. */
export const loadCustomTheme = async (id?: string) =>
  (await httpNoToken.get('app/tmplmall/getCustomTmplInfo', { id })).universityTmplTemp

/** The university templates with a school theme that a user has created, and the name of the school. */
export async function loadCustomThemeTemplates(id: string) {
  const [theme, { universityTmplList }] = await Promise.all([
    loadCustomTheme(id),
    httpNoToken.get('app/tmplmall/getBasicsUniversityTmplList'),
  ])
  if (!theme)
    return
  const { schoolName, universityMotto, universityTmplBg1, universityTmplBg2 } = theme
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

let isCreating = false

/**
 * Creates a resume from a template, and opens it instead of the current page. `customTmplId` is a school theme that the
 * user has created; `online` makes it the online resume.
 */
export async function useTemplate(
  { tmplId, lang }: { tmplId: number, lang: Lang },
  { customTmplId, online = false }: { customTmplId?: string, online?: boolean } = {},
) {
  if (isCreating)
    return
  const { replacePage } = useNavigation()
  isCreating = true
  try {
    const wanted = { tmplId, lang, ifOnline: online ? 1 : undefined } as const
    const reply = await http.change('app/cv/addResume', wanted).catch(offerMembership)
    if (reply) {
      if (!online && storage.get('cvHomeGuide') === '')
        storage.set('cvHomeGuide', true)
      await (online
        ? replacePage('/pages/onlinecv/basic/basicInfo', { cvId: reply.id, from: 'step' })
        : replacePage('/pages/cv/home', { cvId: reply.id, customTmplId }))
    }
  }
  finally {
    isCreating = false
  }
}

const marks = {
  like: ['app/common/giveLikeToTmpl', 'app/common/cancleLikeToTmpl'],
  collect: ['app/common/collectToTmpl', 'app/common/cancleCollectToTmpl'],
} as const

/** Likes or collects a template, or undoes that. */
export function markTemplate(kind: keyof typeof marks, tmplId: number, on: boolean) {
  const [add, remove] = marks[kind]
  return on ? http.post(add, { tmplResumeId: tmplId }) : http.change(remove, { id: tmplId })
}

/** The content for sharing a template. `about` says for whom it is suitable. */
export const templateShare = ({ tmplId, name }: Pick<MallTemplate, 'tmplId' | 'name'>, about = name) => ({
  title: name,
  text: templateText(about, WEIXIN_SHARE_HOST),
  line: `${name}推荐，上Velto简历（${WEIXIN_SHARE_HOST}），发现更多简历模板！`,
  url: `${WEIXIN_SHARE_HOST}/pages/packageA/mall/tmplMallDetailById?id=${tmplId}`,
  picture: CDN_FILE_URL + templatePicture(tmplId),
})
