import type { CvBasic, ListedResume, ResumeRecord, SectionEntry, User } from '@domain/records'
import type { Area, Call } from '../../api'
import type { Users } from '../../services/people/users'
import { extname } from 'node:path'
import { setImmediate } from 'node:timers/promises'
import { textUpTo } from '@domain/calls'
import { parseLongDate } from '@domain/dates'
import { refusals, resumeLock } from '@domain/money/memberships'
import { withoutBorrowed } from '@domain/resumes/borrowed'
import { listedName } from '@domain/resumes/fileName'
import { initialSettings, isForMembers } from '@domain/resumes/mall'
import { newResume, onlineName } from '@domain/resumes/newResume'
import { templateOf } from '@domain/resumes/paper/templates'
import { mottos } from '@domain/tables/mottos'
import { userKey } from '../../http/caller'
import { Refusal, refuseIf } from '../../refusals'
import { pictures } from '../../services/files'
import { jobMeant } from '../../services/professions/jobsMeant'
import { newSource } from '../../services/resumes/owner'
import { schoolOfBadge } from '../../services/resumes/resumes'
import { translatedResume } from '../../services/resumes/translation'
import { translateSentences } from '../../services/resumes/translation/sentences'

/** Mottos that no user has written. */
const defaultMottos = ['', ...Object.values(mottos)]

/** Copies the wanted job and city of the online resume to the account, so that the user isn't asked again. */
function copyJobGoals({ expectJob, targetCityName }: CvBasic, user: User, users: Users) {
  const job = jobMeant(expectJob)
  if (job && !users.jobInfo(user)?.preferenceJob)
    users.changeJobInfo(user, { preferenceJob: job.nameThree, preferenceJobId: String(job.id) })
  users.addPreferredCities(targetCityName, user)
}

/** The user's own resumes: reading, changing and choosing them. */
export const resumesArea: Area = ({ get, post, waiting }, services) => {
  const { advice, corrections, onlineResumes, store, users, resumes } = services
  const offered = store.records('sampleApplication')

  const list = async ({ user }: Call<'app/cv/getMyResumeList'>, online: ResumeRecord[] = []) => {
    const others = resumes.exceptOnline(user)
    const { ifSetDefaultCv, ifUsable } = resumeLock(user, others)
    const applications = offered.find({ userId: user.id })
    const scored: ResumeRecord[] = []
    for (const { id } of [...online, ...others]) {
      // Checking many long resumes takes seconds. Other requests run in between, and may change or delete resumes.
      await setImmediate()
      const resume = resumes.findOwned(id, user)
      if (resume)
        scored.push(advice.withCurrentScore(resume))
    }
    return {
      list: scored.map((resume): ListedResume => {
        const { id, desId, lang, styleId, themeColor, tmplCateg, ranking, score, gmtModify } = resume
        // A resume may have been offered as a public sample several times, because users can try again after a refusal.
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
  // The list from which users choose a resume, for example for a mock interview. It includes the online resume.
  waiting.get('app/getMyResumeList', call => list(call, resumes.records.find({ id: call.user.onlineCvId, delFlag: 1 })))

  /** Chooses the resume that stays usable when the membership ends: one resume for each language. */
  post('app/cv/chooseDefaultResume', ({ user, body }) => {
    const resume = resumes.owned(body.id, user)
    if (resumes.exceptOnline(user).some(({ lang, keptAfter }) => lang === resume.lang && keptAfter === user.gmtEnd))
      refuseIf(refusals.copy(user))
    resumes.records.updateQuietly(resume, { keptAfter: user.gmtEnd })
  })

  // These calls do nothing: whether a resume is locked is computed whenever it is read.
  for (const path of ['app/cv/updateDefaultResume', 'app/cv/updateDefaultResumeFromDel', 'app/cv/updateDefaultResumeByDel'] as const)
    post(path, () => {})

  /** Makes one of the user's own resumes the online resume. */
  post('app/user/perfectRecommentdInfo', ({ user, body: { onlineCvId, ...school } }) => {
    users.records.update(user.id, school)
    if (onlineCvId === undefined)
      return
    const resume = resumes.changeable(onlineCvId, user)
    if (resume.lang)
      throw new Refusal('请选择一份中文简历')
    onlineResumes.putOnline(resume, user)
    copyJobGoals(resumes.basic(resume.id), user, users)
  })

  const fullResume = ({ user, query }: Call<'app/cv/getCvInfo'>) => {
    const resume = resumes.owned(query.id, user)
    const content = resumes.whole(resume)
    return { ...content, ...advice.partialScores(resume, content), ifUsable: resumes.isUsable(resume, user) }
  }
  get('app/cv/getCvInfo', (call) => {
    const resume = fullResume(call)
    return { resume, withheld: resume.ifOnline ? corrections.withheld(resume) : [] }
  })
  get('app/getResumeInfoById', call => ({ cv: fullResume(call) }))

  get('app/cv/getCvBasicInfo', ({ user, query }) => ({ cvBasicEntity: resumes.basic(resumes.owned(query.resumeId, user).id) }))

  const update = ({ user, body: { id, delFlag, ...changes } }: Call<'app/cv/updateResumeEntity'>) => {
    const deleted = delFlag === 0
    const resume = deleted ? resumes.owned(id, user) : resumes.changeable(id, user)
    if (changes.resumeName === '')
      throw new Refusal('请输入简历名称')
    if (changes.styleId !== undefined && !templateOf(changes.styleId))
      throw new Refusal('模板不存在')
    // If users have chosen a motto or background themselves, the app asks before another template replaces it.
    const byHand = (changes.universityMotto || changes.universityTmplBg1) && changes.styleId === undefined
    const school = schoolOfBadge(changes.schoolBadge)
    resumes.records.update(resume.id, {
      ...(byHand && { changeUniversityNotice: 1 }),
      // Another school brings its own motto, unless the user has written one.
      ...(school && defaultMottos.includes(resume.universityMotto) && { universityMotto: mottos[school.name] ?? '' }),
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

/** Creates resumes: from a template or empty, as a copy or a translation, or from a file. */
export const newResumes: Area = (
  { get, post, waiting },
  { advice, catalogue, corrections, files, aiTasks, onlineResumes, printer, idempotency, resumes, store, users },
) => {
  /**
   * Whether a repeated call returns the resume that the first call has created. If that resume was changed or deleted
   * since, or if its source was changed, the call creates another resume.
   */
  function isStillWanted(
    { id, resumeId = id }: { id?: number, resumeId?: number },
    { query, params }: Record<'query' | 'params', { id?: unknown }>,
  ) {
    const created = resumes.records.get(resumeId)
    // An online resume is changed right after its creation, when it gets its name and is linked to the account.
    if (!created?.delFlag || parseLongDate(created.gmtModify) > parseLongDate(created.gmtCreate) + 2000)
      return false
    const source = resumes.records.get(query.id ?? params.id)
    return !source || source.gmtModify <= created.gmtCreate
  }
  for (const path of [
    'app/cv/addResume',
    'app/cv/useSharedCv',
    'app/cv/copyCv',
    'app/newTransResumeInfo',
    'app/copyCvReturnId/:id',
    'app/parsingCv',
  ]) {
    idempotency.validityChecks.set(path, isStillWanted)
  }

  const add = ({ user, query }: Call<'app/cv/addResume'>) => {
    const wanted = catalogue.published.find(query.tmplId)
    const template = wanted && catalogue.withBestSample(wanted, users.jobInfo(user) ?? undefined)
    const lang = template?.lang ?? query.lang
    if (template && isForMembers(template))
      refuseIf(refusals.memberTemplate(user), 403)
    refuseIf(refusals.create(user, resumes.counts(user), lang), 403)
    const isOnline = query.ifOnline === 1 && lang === 0
    const source = newSource(lang, user, { users, resumes }, { template, online: isOnline })
    const style = template && { ...initialSettings(template), tmplId: template.tmplId }
    const resume = resumes.create(user, source, { ...style, lang })
    // All in one transaction, so that no unfinished online resume is left behind.
    if (isOnline)
      onlineResumes.putOnline(resumes.records.update(resume.id, { resumeName: onlineName }), user)
    advice.check(resume)
    return { id: resume.id }
  }

  function copyAndCheck(resume: ResumeRecord, changes?: Partial<ResumeRecord>) {
    const copy = resumes.copy(resume, changes)
    advice.check(copy)
    return copy
  }

  const nameOf = (resume: ResumeRecord, note: string) =>
    resume.resumeName === newResume.resumeName ? resume.resumeName : `${listedName(resume)}（${note}）`

  aiTasks.offers('translation', { name: '简历翻译', write: ({ lines }) => lines })

  const translate = async ({ user, query }: Call<'app/newTransResumeInfo'>) => {
    const resume = resumes.owned(query.id, user)
    refuseIf(refusals.translate(user))
    const to = resume.lang ? 0 : 1
    const content = resumes.whole(resume)
    const translatedContent = translatedResume(content, resumes.basic(resume.id), to, user)
    const source = await translateSentences(content, translatedContent, lines => aiTasks.generate('translation', user, { lines, to }))
    return store.transaction(() => {
      const translation = resumes.create(user, source, { lang: to, resumeName: nameOf(resume, to ? '英文' : '中文') })
      advice.check(translation)
      return { resumeId: translation.id }
    })
  }

  /** Creates a resume from an uploaded file. If `lang` is 0, the file must be in Chinese. */
  const importFile = async ({ user, query }: Call<'app/parsingCv'>) => {
    refuseIf(refusals.import(user))
    const file = files.find(query.cvUrl, user)
    if (!file)
      throw new Refusal('请重新选择文件')
    const { importResume } = await import('../../services/resumes/importer')
    const source = pictures.includes(extname(file.url))
      ? await importResume(await printer.recognizedText(file.url, userKey(user)), file.name.replace(/\.\w+$/, '.pdf'), user)
      : await importResume(files.path(file), file.name, user)
    if (query.lang === 0 && source.lang)
      throw new Refusal('请上传一份中文简历!')
    return store.transaction(() => {
      // Another import may have finished meanwhile.
      const current = users.get(user.id)!
      refuseIf(refusals.import(current))
      const resume = resumes.create(user, source, { resumeName: textUpTo(50)(file.name.replace(/\.\w+$/, '')) || newResume.resumeName })
      advice.check(resume)
      if (!current.ifMember)
        users.records.update(user.id, { importNum: current.importNum - 1 })
      return { id: resume.id, lang: source.lang }
    })
  }

  const copy = ({ user, query }: Call<'app/cv/copyCv'>) => {
    const resume = resumes.owned(query.id, user)
    refuseIf(resume.ifOnline ? refusals.create(user, resumes.counts(user), resume.lang) : refusals.copy(user))
    const newCopy = copyAndCheck(resume, { resumeName: nameOf(resume, '副本') })
    if (resume.ifOnline)
      corrections.replaceSource(newCopy, resume)
    return { id: newCopy.id }
  }

  get('app/cv/addResume', add)
  waiting.get('app/newTransResumeInfo', translate)
  get('app/cv/copyCv', copy)
  waiting.get('app/parsingCv', importFile)

  post('app/copyCvReturnId/:id', ({ user, params }) => {
    const resume = resumes.owned(params.id, user)
    if (resume.lang)
      throw new Refusal('请选择一份中文简历')
    const part = withoutBorrowed(resumes.whole(resume))
    if (!part.info[0].education.length)
      part.info[0].education = newSource(0, user, { users, resumes }, { online: true }).info.education as SectionEntry[]
    // The user will add to the online resume. With wide spacing, it would soon need a second page.
    const copy = resumes.copy(resume, {
      lineHeight: Math.min(resume.lineHeight, newResume.lineHeight),
      moduleMargins: Math.min(resume.moduleMargins, newResume.moduleMargins),
    }, part)
    corrections.remember(copy, resume)
    onlineResumes.putOnline(copy, user)
    copyJobGoals(resumes.basic(copy.id), user, users)
    advice.check(copy)
    return { id: copy.id }
  })
  // Repeating the call does no harm: it only applies corrections made since the first one.
  idempotency.validityChecks.set('app/cv/takeCorrections', () => false)
  post('app/cv/takeCorrections', ({ user }) => corrections.apply(user))
  post('app/cv/leaveCorrections', ({ user }) => corrections.decline(user))
}
