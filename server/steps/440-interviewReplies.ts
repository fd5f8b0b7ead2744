import type { Step } from '.'
import { maxCommunityAnswerId } from '../services/questions/interviewRecords'

/**
 * Answers to interview questions had the same ids as answers in the community. Now their ids are above
 * `maxCommunityAnswerId`. Updates the likes, comments and messages that refer to them.
 */
export const change: Step = ({ messages, reactions, store }) => {
  store.records('interviewReply').startIdsAfter(maxCommunityAnswerId)
  const likes = store.records('liked_interviewAnswer')
  likes.find().forEach(like => likes.updateQuietly(like, { linkId: like.linkId + maxCommunityAnswerId }))
  reactions.comments.find({ kind: 'interviewAnswer' }).forEach((comment) => {
    const linkId = comment.linkId + maxCommunityAnswerId
    reactions.comments.updateQuietly(comment, { linkId, about: `interviewAnswer-${linkId}` })
  })
  messages.records.find({ about: 'interviewAnswer' })
    .forEach(message => messages.records.updateQuietly(message, { linkId: message.linkId + maxCommunityAnswerId }))
}
