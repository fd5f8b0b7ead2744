import { Buffer } from 'node:buffer'
import { existsSync } from 'node:fs'
import { publishedFrom, templatePicture } from '@domain/resumes/templatePicture'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { change } from './854-leftBehind'

it('what was left behind by whoever has closed their account goes, and nothing of whoever stays', async () => {
  const { services } = createServer()
  const { files, outbox, published, store, users } = services
  const [left, stays] = await Promise.all([1, 2].map(async (number) => {
    const user = users.create({ tel: `1390000000${number}` })
    const write = (text: string, subject = '') => {
      const attachments = [files.keep(Buffer.from('%PDF'), '简历.pdf', user)].map(({ name, url }) => ({ name, url }))
      const { id } = outbox.mail('hr@jiangwan.cn', subject, text, { attachments, from: { id: user.id, email: '' } })
      return { id, url: attachments[0].url }
    }
    const [application, handedIn] = [write('您好'), write('宋佳怡交来了简历，见附件。')]
    store.records('message').update(application.id, { journey: 'sent' })
    const { id: sampleId } = published.offered.insert({ userId: user.id, status: 'published', sample: {} } as any)
    const picture = templatePicture(publishedFrom + sampleId)
    await files.generateOnce(picture, async () => Buffer.from('a face'))
    const isLeft = () => [
      ...[application, handedIn].map(({ id }) => !!outbox.get(id)),
      ...[application.url, picture].map(url => existsSync(files.path({ url }))),
    ]
    return { user, sampleId, handedIn, isLeft }
  }))
  users.records.update(left.user.id, { deleteFlag: -2 })
  published.offered.remove({ id: left.sampleId })
  files.remove(left.handedIn)
  change(services)
  expect([left.isLeft(), stays.isLeft()]).toEqual([[false, false, false, false], [true, true, true, true]])
})
