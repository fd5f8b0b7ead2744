// @vitest-environment node
import type { Kinds, Records } from '../../store'
import { expect, it } from 'vitest'
import { createServer } from '../../app'

/** The kinds of records that closing an account keeps. All others must be deleted. */
const keptKinds = `
  aiPointMovement cancellationRecord charge coinMovement comment evaluation file giftReceipt income invitation
  memberOrder message pointsMovement post projectApplication salesProduct schoolRightUse serviceItem tutorInfo tutorOrder
  userHomepage withdrawal`.trim().split(/\s+/)

it('closing an account deletes all records except these kinds, also records of new kinds', () => {
  const { services: { accountRecords, store, users } } = createServer()
  const user = users.create({})
  const records = (kind: keyof Kinds) => store.records(kind) as Records<any>
  // `accountRecords.remove` isn't what deletes the user itself: `Accounts.close` calls
  // `users.erase` for that.
  const kinds = store.kinds().filter(kind => kind !== 'user')
  // Kinds missing from a short list would go unchecked below, and the comparison could still
  // match.
  expect(kinds.length).toBeGreaterThan(100)
  // Such a bare record meets only empty conditions in `kept`. `articleInfo` has no status here, so
  // it is deleted and isn't in `keptKinds`. `schoolStudent` is kept, but passes to user 0 as
  // nobody claims it.
  kinds.forEach(kind => records(kind).insert({ userId: user.id, about: '' }))
  accountRecords.remove(user)
  expect(kinds.filter(kind => records(kind).count({ userId: user.id })).sort()).toEqual(keptKinds)
})

it('pictures in published content remain, those in drafts and private records are deleted', () => {
  const { services: { accountRecords, files, store, tutors, users } } = createServer()
  const user = users.create({})
  const picture = () => files.save(new Uint8Array([1]), 'picture.png', user).url
  const [shown, hidden, answer, complaint] = [picture(), picture(), picture(), picture()]
  // The user has answered a question as a tutor.
  const { id: tutorId } = tutors.add({ userId: user.id, status: 4 })
  store.records('serviceItem').insert({ tutorId, userId: 1, answerImages: [answer] } as any)
  // Has no `userId`, so `remove` passes it over and `shownFiles` looks it up by `askerId`.
  store.records('supportMessage').insert({ askerId: user.id, content: '', contact: '', images: [complaint], answered: 0 })
  const articles = store.records('articleInfo')
  const published = articles.insert({ userId: user.id, status: 1, content: `<img src="${shown}">` } as any)
  articles.insert({ userId: user.id, status: 0, content: hidden } as any)
  store.records('interviewReply').insert({ userId: user.id, status: 2 } as any)
  // Must run before `shownFiles`, which searches all articles that are left: the draft would still
  // count as a use of `hidden`.
  accountRecords.remove(user)
  expect(articles.find({ userId: user.id }).map(({ id }) => id)).toEqual([published.id])
  expect(store.records('interviewReply').count({ userId: user.id })).toBe(0)
  // In the order in which the files were saved, without `hidden`.
  expect(accountRecords.shownFiles(user)).toEqual([shown, answer, complaint])
})

it('a photo that a tutor has edited belongs to the customer: it only disappears with the customer\'s account', () => {
  const { services: { accounts, files, resumes, users } } = createServer()
  const [tutor, student] = [users.create({}), users.create({})]
  const { url } = files.save(new Uint8Array([1]), 'photo.png', tutor)
  resumes.create(student, { basic: { headImg: url }, sort: [], info: {} })
  // Closes the whole account, as `accountRecords.remove` keeps all `file` records. The résumé is
  // the student's, so `shownFiles(tutor)` doesn't list the photo.
  accounts.close(tutor)
  expect(files.find(url)).toBeTruthy()
  accounts.close(student)
  expect(files.find(url)).toBeUndefined()
})
