import { storage } from '@/platform/storage'

/** Renames a stored draft, unless there is a newer one with the new name. */
export function moveDraft(former: string, name: string) {
  const [draft, origin] = [storage.get(`draft.${former}`), storage.get(`draft.origin.${former}`)]
  if (!draft)
    return
  if (!storage.get(`draft.${name}`)) {
    storage.set(`draft.${name}`, draft)
    storage.set(`draft.origin.${name}`, origin)
  }
  storage.remove(`draft.${former}`, `draft.origin.${former}`)
}

const has = (field: string) => (draft: object) => field in draft

/**
 * Renamed kinds of drafts. In older versions, different kinds shared the prefix `former`. `matches` recognizes a kind
 * by its content, and `prefix` is the new one.
 */
const renamed: [former: RegExp, matches: (draft: object, versions: object) => boolean, prefix: string][] = [
  [/^answer-(?=\d)/, has('answerQuestion'), 'tutorAnswer-'],
  [/^interview-(?=\d)/, has('replyInfo'), 'interviewAnswer-'],
  [/^interview-/, has('interviewCompany'), 'interviewFacts-'],
  [/^practice-(?=\d)/, has('content'), 'homework-'],
  [/^letter-(?=\d+$)/, (_, versions) => !Object.keys(versions).length, 'letter-template'],
  [/^letter-(?=\d+$)/, () => true, 'letter-own'],
  [/^mail-(?=\d+$)/, () => true, 'mail-own'],
]

/** Migrates drafts that were stored by older versions of the app. */
export function renameDrafts() {
  for (const key of storage.keys<`draft.${string}`>('draft.')) {
    const name = key.slice('draft.'.length)
    const draft = storage.get(key)
    const { versions = {} } = storage.get(`draft.origin.${name}`) || {}
    const match = renamed.find(([former, matches]) => draft && former.test(name) && matches(draft, versions))
    if (match)
      moveDraft(name, name.replace(match[0], match[2]))
  }
}
