import { storage } from '@/platform/storage'

/** Moves what waits on the device under a former name, unless something newer waits already. */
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

/** Kinds that once shared a name with another one, what tells them apart, and how they begin now. */
const parted: [former: RegExp, isMeant: (draft: object, versions: object) => boolean, now: string][] = [
  [/^answer-(?=\d)/, has('answerQuestion'), 'tutorAnswer-'],
  [/^interview-(?=\d)/, has('replyInfo'), 'interviewAnswer-'],
  [/^interview-/, has('interviewCompany'), 'interviewFacts-'],
  [/^practice-(?=\d)/, has('content'), 'homework-'],
  [/^letter-(?=\d+$)/, (_, versions) => !Object.keys(versions).length, 'letter-template'],
  [/^letter-(?=\d+$)/, () => true, 'letter-own'],
  [/^mail-(?=\d+$)/, () => true, 'mail-own'],
]

/** What older versions of the app have left on the device gets the names of this one. */
export function renameDrafts() {
  for (const key of storage.keys<`draft.${string}`>('draft.')) {
    const name = key.slice('draft.'.length)
    const draft = storage.get(key)
    const { versions = {} } = storage.get(`draft.origin.${name}`) || {}
    const kind = parted.find(([former, isMeant]) => draft && former.test(name) && isMeant(draft, versions))
    if (kind)
      moveDraft(name, name.replace(kind[0], kind[2]))
  }
}
