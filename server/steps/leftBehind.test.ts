/*
 * Gives two users the same set of mails, files and sample pictures, then removes only what the
 * first one's data depends on. After the change, all that is checked for the first user must be
 * gone, and all of the second's must remain.
 */
import { Buffer } from 'node:buffer'
import { existsSync } from 'node:fs'
import { publishedIdOffset, templatePicture } from '@domain/resumes/templatePicture'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { change } from './854-leftBehind'

it('data that closed accounts left behind is deleted, but nothing of other users', async () => {
  const { services } = createServer()
  const { files, outbox, publishedSamples, store, users } = services
  const [closed, active] = await Promise.all([1, 2].map(async (number) => {
    const user = users.create({ tel: `1390000000${number}` })
    const write = (text: string, subject = '') => {
      const attachments = [files.save(Buffer.from('%PDF'), '简历.pdf', user)].map(({ name, url }) => ({ name, url }))
      const { id } = outbox.mail('hr@jiangwan.cn', subject, text, { attachments, from: { id: user.id, email: '' } })
      return { id, url: attachments[0].url }
    }
    // Only the second text contains the phrase by which the change recognizes mails about
    // submitted resumes.
    const [application, handedIn] = [write('您好'), write('宋佳怡交来了简历，见附件。')]
    store.records('message').update(application.id, { journey: 'sent' })
    const { id: sampleId } = publishedSamples.offered.insert({ userId: user.id, status: 'published', sample: {} } as any)
    const picture = templatePicture(publishedIdOffset + sampleId)
    await files.generateOnce(picture, async () => Buffer.from('a face'))
    // A function, because the state has to be read after the change has run.
    const remains = () => [
      ...[application, handedIn].map(({ id }) => !!outbox.get(id)),
      ...[application.url, picture].map(url => existsSync(files.path({ url }))),
    ]
    return { user, sampleId, handedIn, remains }
  }))
  // Sets the flag directly instead of closing the account through its service, so that the user's
  // data stays behind for the change to find.
  users.records.update(closed.user.id, { deleteFlag: -2 })
  publishedSamples.offered.remove({ id: closed.sampleId })
  // Deletes the file but not its mail, which the change must then remove because the attachment
  // can't be found.
  files.remove(closed.handedIn)
  change(services)
  expect([closed.remains(), active.remains()]).toEqual([[false, false, false, false], [true, true, true, true]])
})
