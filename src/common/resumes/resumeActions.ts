import type { ListedResume, Resume } from '@domain/records'
import type { Query } from '@/platform/address'
import { refusals } from '@domain/money/memberships'
import { resumeTitle } from '@domain/resumes/fileName'
import { resumePicture } from '@domain/resumes/linkTexts'
import { newResume } from '@domain/resumes/newResume'
import { CDN_FILE_URL, WEIXIN_SHARE_HOST } from '@/common/config'
import { isLoggedIn, openSignInPage, openWithLogin } from '@/common/login'
import { allowed } from '@/common/money/memberGate'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { share } from '@/platform/device'
import { ask, choose, message, toast, withSpinner } from '@/platform/dialogs'
import { chooseFiles } from '@/platform/files'
import { openPage } from '@/platform/pages'
import { confirmSending } from './confirmSending'
import { translationText } from './translation'

/** The two tabs of the app that list resumes. */
export type ResumeTab = 'home' | 'resumes'

/** An action in the menu of a listed resume. */
export interface ResumeAction {
  name: string
  icon: string
  /** The only tab that offers this action. If undefined, both tabs do. */
  onlyOn?: ResumeTab
  /** Runs the action. Returns true if the list of resumes has changed. */
  run: (resume: ListedResume, tab: ResumeTab) => unknown
}

/** Reloads the user, as their membership or the number of free imports may have changed. */
const currentUser = async () => (await loadSession()).user!

/**
 * If a resume still has its default name, offers to open the page for renaming it. Returns whether to continue with the
 * download.
 */
export async function readyToDownload(
  { id, resumeName, desId, ifOnline }: Pick<ListedResume, 'id' | 'resumeName' | 'desId'> & Partial<Pick<Resume, 'ifOnline'>>,
  open: (path: string, query: Query) => unknown = openPage,
) {
  // Files of the online resume are always named after the user.
  if (ifOnline || resumeName !== newResume.resumeName)
    return true
  const naming = await ask('检测到您的简历尚未命名，完整的简历名称可提升网申通过率！', { yes: '简历命名', no: '跳过' })
  if (naming)
    void open('/pages/cv/cvName', { resumeId: id, resumeName, from: 'down', resumeDesId: desId })
  return naming === false
}

async function copyResume({ id }: ListedResume) {
  return await allowed(refusals.copy(await currentUser())) && copyWithNotice(id, '复制成功')
}

async function copyWithNotice(id: number, note: string) {
  await http.change('app/cv/copyCv', { id })
  message(note, 'success')
  return true
}

async function translateResume({ id, lang }: ListedResume) {
  if (await allowed(refusals.translate(await currentUser()), translationText()))
    void openPage('/pages/cv/trans', { resumeId: id, lang })
}

async function downloadResume(resume: ListedResume, tab: ResumeTab) {
  if (!await readyToDownload(resume))
    return
  if (tab === 'home')
    void openPage('/pages/cv/downCvV3', { resumeId: resume.id, resumeDesId: resume.desId, cvDownloadSizeType: 0 })
  else
    void openPage('/pages/cv/previewCvNew', { resumeId: resume.id, from: 'down' })
}

async function shareResume({ id, desId, ...resume }: ListedResume) {
  if (!await confirmSending([id], { asLink: true }))
    return
  const title = resumeTitle(resume, (await http.get('app/cv/getCvBasicInfo', { resumeId: id })).cvBasicEntity)
  const url = `${WEIXIN_SHARE_HOST}/pages/cv/shareCv?cvId=${desId}`
  await share({ title, text: title, url, picture: CDN_FILE_URL + resumePicture })
}

async function deleteResume({ id, ifTmpl }: ListedResume) {
  const staying = ifTmpl ? '作为模板展示的那一份会留下，想撤下请联系在线客服。' : ''
  if (!await ask(`确认删除此简历？${staying}`))
    return false
  await http.post('app/cv/updateResumeEntity', { id, delFlag: 0 })
  return true
}

export const resumeActions: ResumeAction[] = [
  { name: '复制', icon: 'i-tabler-copy', run: copyResume },
  { name: '编辑名称', icon: 'i-tabler-edit', run: ({ id, resumeName }) => void openPage('/pages/cv/cvName', { resumeId: id, resumeName }) },
  { name: '一键翻译', icon: 'i-tabler-language', run: translateResume },
  { name: '标记', icon: 'i-tabler-tags', run: ({ id }) => void openPage('/pages/cv/cvTags', { resumeId: id }) },
  { name: '下载', icon: 'i-tabler-download', run: downloadResume },
  { name: '分享', icon: 'i-tabler-share-3', run: shareResume },
  {
    name: '模拟面试',
    icon: 'i-tabler-microphone',
    onlyOn: 'resumes',
    run: ({ id, resumeName }) =>
      void openPage('/pages/mockInterview/index', { chooseCvId: id, chooseCvName: resumeName }),
  },
  {
    name: '面试押题',
    icon: 'i-tabler-sparkles',
    onlyOn: 'resumes',
    run: ({ id, resumeName }) =>
      void openPage('/pages/interview/aiStep2', { chooseCvId: id, chooseCvName: resumeName }),
  },
  { name: '删除', icon: 'i-tabler-trash', run: deleteResume },
]

/** The menu of the online resume. `replace` lets the user choose a new one. Returns true if the list has changed. */
export async function chooseOnlineAction(onlineCvId: number, replace: () => unknown) {
  const entry = await choose(['更换在线简历', '生成一份本地简历', '隐私设置'])
  if (entry === '更换在线简历')
    void replace()
  if (entry === '隐私设置')
    void openPage('/pages/user/set/privacy')
  return entry === '生成一份本地简历' && await allowed(refusals.create(await currentUser(), session, 0)) && copyWithNotice(onlineCvId, '成功同步创建本地简历')
}

const completeOnline = (cvId: number) => void openPage('/pages/onlinecv/basic/basicInfo', { cvId, from: 'step' })

/** Copies a resume, makes the copy the online resume, and opens the form to complete it. */
export async function makeOnline(resumeId: number) {
  const reply = await http.post('app/copyCvReturnId/:id', { id: resumeId })
  completeOnline(reply.id)
  return true
}

/**
 * Makes a resume the online one without copying it. The previous online resume takes its place in the list of resumes,
 * so this also works if the list is full.
 */
async function putOnline(resumeId: number) {
  await http.post('app/user/perfectRecommentdInfo', { onlineCvId: resumeId })
  completeOnline(resumeId)
}

/** How to import a file from a WeChat chat, which web pages can't access. */
const fromChat = '在微信聊天里打开简历文件，点右上角“…”，选“保存到手机”或“存储到文件”，再回到这里选择它。'

/** Imports a file as a new resume. Returns its id and name. */
export async function importResume({ online = false } = {}) {
  if (!isLoggedIn())
    return void openSignInPage()
  if (!await allowed(refusals.import(await currentUser())))
    return
  const source = await choose(['手机文件', '微信'], '导入简历')
  if (!source || (source === '微信' && !await ask(fromChat, { title: '从微信导入', yes: '选择文件' })))
    return
  const [file] = await chooseFiles({ accept: '.docx,.pdf,.txt,.jpg,.jpeg,.png,.webp' })
  if (!file)
    return
  return withSpinner('简历解析中!', async () => {
    const { fileInfo: { url: cvUrl, name } } = await http.upload('app/upload/fileUploadImportCv', file)
    const { id } = await http.change('app/parsingCv', { cvUrl, cvName: name, lang: online ? 0 : undefined })
    return { id, name }
  })
}

/** Imports a file and opens the new resume, or makes it the online resume. */
export async function importAndOpen({ online = false } = {}) {
  const reply = await importResume({ online })
  if (!reply)
    return
  if (online)
    return session.user?.onlineCvId ? putOnline(reply.id) : makeOnline(reply.id)
  void openPage('/pages/cv/home', { cvId: reply.id })
  toast('内容已自动识别，请核对')
}

/** Opens the template store to create a resume. */
export const openTemplateStore = () => void openWithLogin('/pages/packageA/mall/tmplMall')
