/*
 * Creates an answer with a like and a comment under its old id, runs the change, and checks that
 * everything refers to the new id.
 */
import { createServices } from '@server/services'
import { expect, it } from 'vitest'
import { change } from './440-interviewReplies'

it('answers to interview questions get new ids, and keep their likes, comments and messages', () => {
  const services = createServices()
  const { interviewReplies, messages, reactions, store, users } = services
  const [writer, reader] = [users.create({}), users.create({})]
  const reply = store.records('interviewReply').insert({ userId: writer.id, questionId: 1, status: 1 } as any)
  reactions.like('interviewAnswer', reply, reader)
  reactions.addComment('interviewAnswer', reply, reader, '记下了')
  change(services)

  const moved = interviewReplies.of(writer, 1)!
  // The new id is the old one plus a fixed offset.
  expect(moved.id).toBe(1_000_000_000 + reply.id)
  expect(reactions.of('interviewAnswer', moved.id, reader)).toMatchObject({ helpNum: 1, ifHelp: true, commentNum: 1 })
  // The like and the comment each sent the writer a message, and both must link to the moved
  // answer.
  expect(messages.records.find({ userId: writer.id }).map(({ linkId }) => linkId)).toEqual([moved.id, moved.id])
  // Ids given out later must continue above the moved ones, or they could collide.
  expect(store.records('interviewReply').insert({ userId: 0 } as any).id).toBeGreaterThan(moved.id)
})
