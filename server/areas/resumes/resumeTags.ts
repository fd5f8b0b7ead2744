/*
 * Lets users put short tags on their resumes and offers fixed suggestions. Tags are kept in the
 * store with the resume's id as `businessId`, and `useType` tells them apart from other tags.
 * Listing and adding first check that the resume belongs to the user, while deleting checks the
 * tag itself.
 */
import type { TagBusiness } from '@domain/records'
import type { Area } from '../../api'
import { characterCount } from '@domain/excerpts'
import { Refusal, requireOwn } from '../../refusals'

const limit = 5
/** The `useType` of tags on resumes. */
const forResumes = 4

/** Suggested tags, in two groups. */
const suggestions = [
  ['互联网', '金融', '咨询', '快消', '教育', '制造', '产品', '运营', '市场', '研发', '设计', '财务', '人力资源'],
  ['校招', '实习', '社招', '国企', '外企', '考研复试', '留学申请', '公务员'],
].flatMap((names, classify) => names.map(name => ({ name, classify })))

declare module '../../store' {
  interface Kinds {
    tagBusiness: TagBusiness
  }
}

/** Up to five tags for each resume. */
export const resumeTags: Area = ({ get, post, guest }, { idempotency, store, resumes }) => {
  const tags = store.records('tagBusiness')
  // A repeated request adds the tag again, because the user may have removed it since the first request.
  idempotency.validityChecks.set('app/common/saveTagBusiness', () => false)
  const tagsOf = (businessId: number) => tags.find({ businessId, useType: forResumes })

  guest.get('modulecases/tmplmalhotkeywords/getHotKeyWordsTagList', () => ({ tmplmalHotKeywordsList: suggestions }))
  get('app/common/getTopCvTags', () => ({ list: suggestions }))
  get('app/common/getMyCvTags', ({ user, query }) => ({ list: tagsOf(resumes.owned(query.resumeId, user).id) }))

  post('app/common/saveTagBusiness', ({ user, body: { businessId, name } }) => {
    resumes.owned(businessId, user)
    if (!name)
      throw new Refusal('标签不能为空~')
    // Exactly 15 characters are still accepted.
    if (characterCount(name) > 15)
      throw new Refusal('标签不得超过15字')
    const existing = tagsOf(businessId)
    const existingTag = existing.find(tag => tag.name === name)
    // The limit applies to new names. With five tags, sending one of their names again succeeds
    // and returns the stored tag, so no duplicate arises.
    if (!existingTag && existing.length >= limit)
      throw new Refusal('添加5个够了~')
    return { tagBusiness: existingTag ?? tags.insert({ userId: user.id, businessId, useType: forResumes, name }) }
  })

  get('app/common/deleteTagBusiness', ({ user, query }) => {
    // The owner is checked before anything is removed.
    tags.remove({ id: requireOwn(tags.get(query.id), user).id })
  })
}
