import type { CvBasic, ListedResume, ResumeRecord, SectionItem, User } from '@domain/records'
import type { Area, Call } from '../../api'
import type { Users } from '../../services/people/users'
import { extname } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { textUpTo } from '@domain/calls'
import { parseLongDate } from '@domain/dates'
import { refusals, resumeLock } from '@domain/money/memberships'
import { ownResume } from '@domain/resumes/borrowed'
import { listedName } from '@domain/resumes/fileName'
import { isForMembers, settingsOf } from '@domain/resumes/mall'
import { newResume, onlineName } from '@domain/resumes/newResume'
import { templateOf } from '@domain/resumes/paper/templates'
import { mottos } from '@domain/tables/mottos'
import { userKey } from '../../caller'
import { check, Refusal } from '../../refusals'
import { pictures } from '../../services/files'
import { jobMeant } from '../../services/professions/professions'
import { newSource } from '../../services/resumes/owner'
import { schoolNamed } from '../../services/resumes/resumes'
import { translated } from '../../services/resumes/translation'
import { withSentences } from '../../services/resumes/translation/sentences'

/** What nobody has written by hand. */
const givenMottos = ['', ...Object.values(mottos)]

/** What the online resume is for isn't asked again. */
function noteAim({ expectJob, targetCityName }: CvBasic, user: User, users: Users) {
  const job = jobMeant(expectJob)
  if (job && !users.jobInfo(user)?.preferenceJob)
    users.changeJobInfo(user, { preferenceJob: job.nameThree, preferenceJobId: String(job.id) })
  users.lookIn(targetCityName, user)
}

/** The user's own resumes: to see, to change and to choose from. */
export const resumesArea: Area = ({ get, post, waiting }, services) => {
  const { advice, corrections, onlineResumes, store, users, resumes } = services
  const offered = store.records('sampleApplication')

  const list = async ({ user }: Call<'app/cv/getMyResumeList'>, online: ResumeRecord[] = []) => {
    const local = resumes.local(user)
    const { ifSetDefaultCv, ifUsable } = resumeLock(user, local)
    const applications = offered.find({ userId: user.id })
    const scored: ResumeRecord[] = []
    for (const { id } of [...online, ...local]) {
      // Checking many long ones takes seconds: others are answered in between, and the next may be changed or deleted.
      await setImmediate()
      const resume = resumes.remembered(id, user)
      if (resume)
        scored.push(advice.current(resume))
    }
    return {
      list: scored.map((resume): ListedResume => {
        const { id, desId, lang, styleId, themeColor, tmplCateg, ranking, score, gmtModify } = resume
        // One that was refused can be offered again.
        const states = applications.filter(({ resumeId }) => resumeId === id).map(({ status }) => status)
        return {
          ...{ id, desId, lang, styleId, themeColor, tmplCateg, ranking, score, gmtModify },
          resumeName: listedName(resume),
          ownerName: resumes.basic(id).name,
          ifUsable: resume.ifOnline ? 1 : ifUsable(resume),
          ifTmpl: states.includes('published') ? 1 : 0,
          ifShowDaniuTip: ranking >= 90 && !states.length,
        }
      }),
      ...resumes.counts(user),
      ifSetDefaultCv,
    }
  }
  waiting.get('app/cv/getMyResumeList', list)
  waiting.get('app/cv/getMyResumeListFromCvList', list)
  // Whatever is made out of a resume can be made out of the online one, too.
  waiting.get('app/getMyResumeList', call => list(call, resumes.records.find({ id: call.user.onlineCvId, delFlag: 1 })))

  /** Chooses what stays usable after the end of a membership. The choice of a language is made once. */
  post('app/cv/chooseDefaultResume', ({ user, body }) => {
    const resume = resumes.owned(body.id, user)
    if (resumes.local(user).some(({ lang, keptAfter }) => lang === resume.lang && keptAfter === user.gmtEnd))
      check(refusals.copy(user))
    resumes.records.note(resume, { keptAfter: user.gmtEnd })
  })

  // Which resumes the end of a membership closes is worked out whenever they are read: there is nothing to set.
  for (const path of ['app/cv/updateDefaultResume', 'app/cv/updateDefaultResumeFromDel', 'app/cv/updateDefaultResumeByDel'] as const)
    post(path, () => {})

  /** Makes a resume of the user's own the online one as it stands. */
  post('app/user/perfectRecommentdInfo', ({ user, body: { onlineCvId, ...school } }) => {
    users.records.update(user.id, school)
    if (onlineCvId === undefined)
      return
    const resume = resumes.changeable(onlineCvId, user)
    if (resume.lang)
      throw new Refusal('请选择一份中文简历')
    onlineResumes.putOnline(resume, user)
    noteAim(resumes.basic(resume.id), user, users)
  })

  const whole = ({ user, query }: Call<'app/cv/getCvInfo'>) => {
    const resume = resumes.owned(query.id, user)
    const whole = resumes.whole(resume)
    return { ...whole, ...advice.sides(resume, whole), ifUsable: resumes.isUsable(resume, user) }
  }
  get('app/cv/getCvInfo', (call) => {
    const resume = whole(call)
    return { resume, withheld: resume.ifOnline ? corrections.withheld(resume) : [] }
  })
  get('app/getResumeInfoById', call => ({ cv: whole(call) }))

  get('app/cv/getCvBasicInfo', ({ user, query }) => ({ cvBasicEntity: resumes.basic(resumes.owned(query.resumeId, user).id) }))

  const update = ({ user, body: { id, delFlag, ...changes } }: Call<'app/cv/updateResumeEntity'>) => {
    const deleted = delFlag === 0
    const resume = deleted ? resumes.owned(id, user) : resumes.changeable(id, user)
    if (changes.resumeName === '')
      throw new Refusal('请输入简历名称')
    if (changes.styleId !== undefined && !templateOf(changes.styleId))
      throw new Refusal('模板不存在')
    // Whoever dresses a resume by hand is asked before another template undresses it.
    const byHand = (changes.universityMotto || changes.universityTmplBg1) && changes.styleId === undefined
    const school = schoolNamed(changes.schoolBadge)
    resumes.records.update(resume.id, {
      ...(byHand && { changeUniversityNotice: 1 }),
      // Below another school's name its own motto stands, unless somebody wrote theirs.
      ...(school && givenMottos.includes(resume.universityMotto) && { universityMotto: mottos[school.name] ?? '' }),
      ...changes,
    })
    if (!deleted)
      return
    resumes.delete(resume.id)
    if (user.onlineCvId === resume.id)
      users.records.update(user.id, { onlineCvId: 0 })
  }
  post('app/cv/removeSamples', ({ user, body }) => {
    const resume = resumes.changeable(body.id, user)
    resumes.removeSamples(resume)
    resumes.touch(resume.id)
  })
  post('app/cv/updateResumeEntity', update)
  post('app/updateResumeEntity', update)
}

/** All ways to a new one: from a template or none, as a copy or a translation, out of a file. */
export const newResumes: Area = (
  { get, post, waiting },
  { advice, catalogue, corrections, files, aiTasks, onlineResumes, printer, idempotency, resumes, store, users },
) => {
  /**
   * Whoever never heard of a new resume and asks once more gets that one. Once it or its source was changed, or it was
   * deleted, they mean another.
   */
  function isMeant(
    { id, resumeId = id }: { id?: number, resumeId?: number },
    { query, params }: Record<'query' | 'params', { id?: unknown }>,
  ) {
    const made = resumes.records.get(resumeId)
    // The online one is named and bound in the moment in which it is made.
    if (!made?.delFlag || parseLongDate(made.gmtModify) > parseLongDate(made.gmtCreate) + 2000)
      return false
    const source = resumes.records.get(query.id ?? params.id)
    return !source || source.gmtModify <= made.gmtCreate
  }
  for (const path of [
    'app/cv/addResume',
    'app/cv/useSharedCv',
    'app/cv/copyCv',
    'app/newTransResumeInfo',
    'app/copyCvReturnId/:id',
    'app/parsingCv',
  ]) {
    idempotency.holding.set(path, isMeant)
  }

  const add = ({ user, query }: Call<'app/cv/addResume'>) => {
    const wanted = catalogue.published.find(query.tmplId)
    const beginning = wanted && catalogue.suited(wanted, users.jobInfo(user) ?? undefined)
    const lang = beginning?.lang ?? query.lang
    if (beginning && isForMembers(beginning))
      check(refusals.memberTemplate(user), 403)
    check(refusals.create(user, resumes.counts(user), lang), 403)
    const isOnline = query.ifOnline === 1 && lang === 0
    const source = newSource(lang, user, { users, resumes }, { beginning, online: isOnline })
    const look = beginning && { ...settingsOf(beginning), tmplId: beginning.tmplId }
    const resume = resumes.create(user, source, { ...look, lang })
    // Made, named and bound in one go, so that no half-made online resume is left behind.
    if (isOnline)
      onlineResumes.putOnline(resumes.records.update(resume.id, { resumeName: onlineName }), user)
    advice.check(resume)
    return { id: resume.id }
  }

  function copied(resume: ResumeRecord, changes?: Partial<ResumeRecord>) {
    const copy = resumes.copy(resume, changes)
    advice.check(copy)
    return copy
  }

  const nameOf = (resume: ResumeRecord, note: string) =>
    resume.resumeName === newResume.resumeName ? resume.resumeName : `${listedName(resume)}（${note}）`

  aiTasks.offers('translation', { name: '简历翻译', write: ({ lines }) => lines })

  const translate = async ({ user, query }: Call<'app/newTransResumeInfo'>) => {
    const resume = resumes.owned(query.id, user)
    check(refusals.translate(user))
    const to = resume.lang ? 0 : 1
    const whole = resumes.whole(resume)
    const words = translated(whole, resumes.basic(resume.id), to, user)
    const source = await withSentences(whole, words, lines => aiTasks.ask('translation', user, { lines, to }))
    return store.transaction(() => {
      const translation = resumes.create(user, source, { lang: to, resumeName: nameOf(resume, to ? '英文' : '中文') })
      advice.check(translation)
      return { resumeId: translation.id }
    })
  }

  /** Makes a resume out of a file that the user has uploaded. `lang` names the only language that is wanted. */
  const importFile = async ({ user, query }: Call<'app/parsingCv'>) => {
    check(refusals.import(user))
    const file = files.find(query.cvUrl, user)
    if (!file)
      throw new Refusal('请重新选择文件')
    const { readResume } = await import('../../services/resumes/importer')
    const source = pictures.includes(extname(file.url))
      ? await readResume(await printer.written(file.url, userKey(user)), file.name.replace(/\.\w+$/, '.pdf'), user)
      : await readResume(files.path(file), file.name, user)
    if (query.lang === 0 && source.lang)
      throw new Refusal('请上传一份中文简历!')
    return store.transaction(() => {
      // Another file may have been quicker.
      const current = users.get(user.id)!
      check(refusals.import(current))
      const resume = resumes.create(user, source, { resumeName: textUpTo(50)(file.name.replace(/\.\w+$/, '')) || newResume.resumeName })
      advice.check(resume)
      if (!current.ifMember)
        users.records.update(user.id, { importNum: current.importNum - 1 })
      return { id: resume.id, lang: source.lang }
    })
  }

  const copy = ({ user, query }: Call<'app/cv/copyCv'>) => {
    const resume = resumes.owned(query.id, user)
    check(resume.ifOnline ? refusals.create(user, resumes.counts(user), resume.lang) : refusals.copy(user))
    const made = copied(resume, { resumeName: nameOf(resume, '副本') })
    if (resume.ifOnline)
      corrections.follow(made, resume)
    return { id: made.id }
  }

  get('app/cv/addResume', add)
  waiting.get('app/newTransResumeInfo', translate)
  get('app/cv/copyCv', copy)
  waiting.get('app/parsingCv', importFile)

  post('app/copyCvReturnId/:id', ({ user, params }) => {
    const resume = resumes.owned(params.id, user)
    if (resume.lang)
      throw new Refusal('请选择一份中文简历')
    const part = ownResume(resumes.whole(resume))
    if (!part.info[0].education.length)
      part.info[0].education = newSource(0, user, { users, resumes }, { online: true }).info.education as SectionItem[]
    // It will tell more: what was spread to fill a page would reach a second one.
    const copy = resumes.copy(resume, {
      lineHeight: Math.min(resume.lineHeight, newResume.lineHeight),
      moduleMargins: Math.min(resume.moduleMargins, newResume.moduleMargins),
    }, part)
    corrections.remember(copy, resume)
    onlineResumes.putOnline(copy, user)
    noteAim(resumes.basic(copy.id), user, users)
    advice.check(copy)
    return { id: copy.id }
  })
  // Once more brings what was changed since an answer got lost, or nothing.
  idempotency.holding.set('app/cv/takeCorrections', () => false)
  post('app/cv/takeCorrections', ({ user }) => corrections.take(user))
  post('app/cv/leaveCorrections', ({ user }) => corrections.leave(user))
}
