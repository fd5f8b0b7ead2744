import type { OpenPlace } from '@domain/resumes/openPlaces'
import type { Query } from '@/platform/address'
import { ownResume } from '@domain/resumes/borrowed'
import { titleOf } from '@domain/resumes/fileName'
import { API_GET_CV_BASIC_INFO, API_GET_CV_INFO } from '@/common/config'
import { http } from '@/common/service'
import { loadSession, session } from '@/common/session'
import { ask } from '@/platform/dialogs'
import { openPage, returnTo } from '@/platform/pages'
import { stack, top } from '@/platform/stack'
import { storage } from '@/platform/storage'
import { openSection } from './editedEntry'
import { editorOf } from './editor'
import { loadResume } from './editSession'

declare module '@/platform/storage' {
  interface Keys {
    /** What was still open in a resume when its owner sent it all the same. */
    letOut: string[]
  }
}

/** The resume as it is printed; `isSent` to somebody by the app. */
export async function printed(id: number, isSent = false) {
  const [{ resume, withheld }, { cvBasicEntity: basic }, { user, userJobInfo }] = await Promise.all([
    http.get(API_GET_CV_INFO, { id }),
    http.get(API_GET_CV_BASIC_INFO, { resumeId: id }),
    loadSession(),
  ])
  if (!resume.ifOnline || !user)
    return { resume, basic }
  const { employersCopy } = await import('@domain/resumes/employersCopy')
  const own = { ...ownResume(resume), ...isSent && { ifHideInfo: 0 as const } }
  return { ...employersCopy({ resume: own, basic }, user, userJobInfo), withheld: isSent ? withheld : [] }
}

interface Way {
  /** Whom it goes to. */
  reader?: string
  /** Whoever has it reads the resume as it stands. */
  asLink?: boolean
  /** Their owner takes the file along. What the app sends of the online resume always bears its owner's contacts. */
  toKeep?: boolean
  /** Whoever gets it answers to the address of its sender. */
  byMail?: boolean
  /** What else the question is to say. */
  lacking?: string
}

/**
 * The online resume is a copy: what its owner has corrected since in the other one goes along, unless they would rather
 * send it as it is. Answers false where they do neither.
 */
async function withCorrections(ids: number[]) {
  const { user } = await loadSession()
  if (!user || !ids.includes(user.onlineCvId))
    return true
  const { ifCorrected, lost } = await http.get('app/filecollection/getMyAllFileList')
  if (!ifCorrected)
    return true
  const losses = lost.length ? `。用新的，会换掉或去掉在线简历里原来的${lost.map(name => `“${name}”`).join('、')}` : ''
  const taking = await ask(`你改过简历，在线简历里还是旧内容${losses}`, { yes: '用新的内容发出', no: '仍用旧的' })
  if (taking !== undefined)
    await http.post(taking ? 'app/cv/takeCorrections' : 'app/cv/leaveCorrections')
  return taking !== undefined
}

/**
 * Before resumes leave the app, their owner hears of all that isn't finished in them, in one question: of each place
 * until they send it all the same. Answers whether they may leave; otherwise the first one was opened to be mended.
 */
export async function mayLeave(
  ids: (number | string | undefined)[],
  { reader = '招聘方', asLink, toKeep, byMail, lacking = '' }: Way = {},
) {
  const leaving = [...new Set(ids.map(Number).filter(Boolean))]
  const isSent = !asLink && !toKeep
  if (isSent && !await withCorrections(leaving))
    return false
  // It reads rich text, which the lists of resumes do without.
  const { openPlaces, sayOpen } = await import('@domain/resumes/openPlaces')
  const isAnswerable = !byMail || !!(await http.get('app/email/emailbody/select')).senderEmail
  const letOut = storage.get('letOut') || []
  const keyOf = (id: number, { fault, name }: OpenPlace) => [id, fault, name].join(' ')
  const resumes = await Promise.all(leaving.map(async (id) => {
    const whole = await printed(id, isSent)
    const places = openPlaces(whole, { forEmployers: reader === '招聘方', isAnswerable, graduationYear: session.user?.graduationYear })
      // Contacts may be hidden for a link alone: whoever applies without them is asked each time.
      .filter(place => (isSent && place.fault === 'hidden') || !letOut.includes(keyOf(id, place)))
    return { id, title: titleOf(whole.resume, whole.basic), places }
  }))
  const unfinished = resumes.filter(({ places }) => places.length)
  // Files alone have no address in them, either: it can be bound to the account.
  const unanswerable = isAnswerable || resumes.length ? [] : sayOpen([{ fault: 'unanswerable', name: '' }], reader)
  if (!unfinished.length && !lacking && !unanswerable.length)
    return true

  const texts = unfinished.map(({ title, places }) =>
    [...resumes.length > 1 ? [`「${title}」`] : [], ...sayOpen(places, reader)].join('\n'))
  const mending = await ask([lacking, ...unanswerable, ...texts].filter(Boolean).join('\n'), { title: '还有地方没准备好', yes: '去修改', no: toKeep ? '仍要下载' : '仍要发出' })
  if (mending && unfinished.length)
    void mend(unfinished[0])
  else if (mending && !lacking && unanswerable.length)
    void openPage('/pages/user/set/updateEmail')
  if (mending === false)
    storage.set('letOut', [...letOut, ...unfinished.flatMap(({ id, places }) => places.map(place => keyOf(id, place)))])
  return mending === false
}

/**
 * Whoever comes from the resume goes back to it; anyone else finds what they were about to send below it. The first
 * entry that was named is open.
 */
async function mend({ id, places }: { id: number, places: OpenPlace[] }) {
  const [{ fault, rowId, itemId, cvId = id }] = places
  // Contacts are shown and hidden where files are made.
  const [path, query]: [string, Query] = places.every(({ fault }) => fault === 'hidden')
    ? ['pages/cv/downCvV3', { resumeId: id }]
    : [editorOf(cvId), { cvId }]
  const resume = itemId ? await loadResume(cvId) : undefined
  const row = resume?.sort.find(row => row.id === rowId)
  if (!stack.some(({ route }) => route.path === path))
    void openPage(path, query)
  else if (top.value?.route.path !== path)
    await returnTo(path)
  if (row)
    void openSection(resume!, row, { itemId, ofText: fault === 'gap' })
}
