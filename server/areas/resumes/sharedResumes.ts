/*
 * Two routes work on a resume reached by its share id. Both call the same helper first, so reading
 * and copying agree on which resume is meant and whether it may be reused. Reading returns a
 * reduced view of it, while copying builds a new resume for the caller, and only after the reuse
 * and creation checks have passed.
 */
import type { Area } from '../../api'
import { refusals } from '@domain/money/memberships'
import { newResume } from '@domain/resumes/newResume'
import { Refusal, refuseIf } from '../../refusals'
import { personalized } from '../../services/resumes/owner'
import { seenByOthers, sharedResume } from '../../services/resumes/sharedResumes'

/** Shared resumes. Everybody with the link can read the resume, and copy it if its owner allows that. */
export const sharedResumes: Area = ({ guest, post }, { resumes, users, advice }) => {
  function shared(desId: string) {
    const resume = sharedResume(resumes, desId)
    // A missing owner record counts as no permission: the resume stays readable but can't be
    // copied.
    return { resume, reusable: !!users.get(resume.userId)?.cvPrivacy }
  }

  guest.get('app/cv/getSharedCv', ({ query }) => {
    const { resume, reusable } = shared(query.cvId)
    const visible = seenByOthers(resumes.toPrint(resume.id, { id: resume.userId }))
    // Fields are held back by name, so a field added to resumes later reaches readers unless it is
    // listed here too.
    const { userId, ranking, score, keptAfter, tmplId, ...shown } = visible.resume
    return {
      resume: shown,
      cvBasicEntity: visible.basic,
      ifUse: reusable,
    }
  })

  post('app/cv/useSharedCv', ({ user, body }) => {
    const { resume, reusable } = shared(body.cvId)
    if (!reusable)
      throw new Refusal('作者未开放此简历的使用权限')
    refuseIf(refusals.create(user, resumes.counts(user), resume.lang), 403)
    const { info: [info], ...rest } = resumes.shown(resume)
    // The empty basic object comes last and so replaces any personal details in the spread source.
    const copy = resumes.create(user, personalized({ ...rest, info, basic: {} }, user, { users, resumes }), {
      resumeName: newResume.resumeName,
      ifHideInfo: 0,
    })
    advice.check(copy)
    return { id: copy.id }
  })
}
