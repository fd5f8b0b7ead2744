// @vitest-environment node
import { closeSync, openSync } from 'node:fs'
import { flag, Malformed, number, object, oneOf, optional, post, text } from '@domain/calls'
import { expect, it, vi } from 'vitest'
import { createServer } from './app'
import { changeRate, largeRequestLimits, maxStoragePerUser, userMailRate } from './limits'
import { requireOwn } from './refusals'
import { paginate } from './utils/pagination'

// The path without an endpoint logs a warning, which is muted here. Only that path gets HTTP
// status 404; the other refusals come with status 200 and carry their code in the body.
it('refused requests get a code and a message, never a stack trace', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { fetch, services } = createServer()
  const ask = async (path: string, init?: RequestInit) => {
    const reply = await fetch(new Request(`http://localhost/halvorin/${path}`, init))
    return [reply.status, await reply.json()]
  }
  const token = services.sessions.start(services.users.create({ tel: '13800000000' }))

  expect(await ask('app/no/such')).toEqual([404, { success: false, code: 404, msg: '没有这项功能' }])
  expect(await ask('app/user/getUserInfo')).toEqual([200, { success: false, code: 401, msg: '请先登录' }])
  expect(await ask('app/user/getUserInfo', { headers: { token: 'stale' } })).toEqual([200, { success: false, code: 401, msg: '登录已失效，请重新登录' }])
  // The token is valid here, so the refusal comes from the body, which is JSON cut off after the
  // colon.
  expect(await ask('app/upload/uploadHeardImg', { method: 'POST', headers: { token }, body: '{"a":' })).toEqual([
    200,
    { success: false, code: 400, msg: '请求格式不正确' },
  ])
  // With the prefix, this path has two doubled slashes, `/halvorin//app//user/getUserInfo`, which
  // the server reads as single ones.
  const [status, { user }] = await ask('/app//user/getUserInfo', { headers: { token } })
  expect([status, user.tel, user.pwd]).toEqual([200, '13800000000', ''])
  // Some clients expect the code as a string.
  expect(await ask('wx/common/getMemberInfo/1/13800000000')).toEqual([200, { success: false, code: '1', msg: '请先登录' }])
})

// Each row holds a path, a body and the expected `code`. With 0, the bad list entries are skipped
// and the call succeeds; with 400 or 413, the whole request is refused. The nested arrays are
// written as a string, because `JSON.stringify` could itself run out of stack at a depth of
// 100,000. In UTF-8 the long name takes three bytes per character, so about 3.3 MB.
it.each([
  ['app/user/userhomepage/addFollowFromRecommendList', { userHomepageVoList: [null] }, 0],
  ['app/common/feedbackinfo/save', { feedback: '闪退', tel: '13800000000', feedbackImgList: [null, 'x'] }, 0],
  ['app/cv/updateResumeEntity', { id: Array.from({ length: 40_000 }).fill(1) }, 400],
  ['app/cv/updateResumeEntity', `{"id":${'['.repeat(100_000)}${']'.repeat(100_000)}}`, 400],
  ['app/user/userhomepage/update', { name: {} }, 400],
  ['app/user/updateUserInfo', { userName: '长'.repeat(1_100_000) }, 413],
])('%s ignores or refuses malformed values', async (path, body, code) => {
  const { fetch, services } = createServer()
  const user = services.users.create({})
  const headers = { token: services.sessions.start(user) }
  const reply = await fetch(
    new Request(`http://localhost/halvorin/${path}`, {
      method: 'POST',
      headers,
      body: typeof body === 'string' ? body : JSON.stringify(body),
    }),
  )
  expect(await reply.json()).toMatchObject({ code })
  // Holds for each row, so neither an ignored nor a refused value may complete the profile.
  expect(services.profiles.isComplete(user)).toBe(false)
})

it('on a full disk, requests that only read still work', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { fetch, services: { deadlines, store } } = createServer()
  // This deadline has been due since 1970, so the next request tries to process it.
  deadlines.set('any', 1, new Date(0))
  // SQLite now refuses writes, as it would on a full disk. The error from the due deadline is
  // caught and logged before the request goes on, which is why `console.error` is muted.
  store.run('pragma query_only = 1')
  expect((await fetch(new Request('http://localhost/images/silence/1.wav'))).status).toBe(200)
})

it('fields accept values as older and newer phones send them', () => {
  const { read } = post({
    sort: number,
    status: optional(number),
    kind: optional(oneOf(0, 2)),
    about: optional(text),
    more: object({ ifRead: flag }),
  })
  // `true` counts as 1. An empty string leaves out an optional number or choice, stays as it is in
  // an optional text, and reads as an empty object in `more`, where the flag then becomes 0.
  expect(read({ sort: true, status: '', kind: '', about: '', more: '' })).toEqual({ sort: 1, about: '', more: { ifRead: 0 } })
  // Text is converted as well: '7' to 7, and 'false' and 'true' to 0 and 1, for numbers and flags
  // alike.
  expect(read({ sort: '7', status: 'false', kind: '2', more: { ifRead: 'true' } })).toEqual({ sort: 7, status: 0, kind: 2, more: { ifRead: 1 } })
  // Without `optional`, an empty string is an error, not a 0.
  expect(() => read({ sort: '' })).toThrow(Malformed)
})

// The message is sent without a token. Its contact has a country code, spaces and full-width
// digits, and must still be matched to the asker's plain number.
it('a desk item is decided once, and not by a form of another site', async () => {
  const { fetch, services } = createServer()
  const asker = services.users.create({ tel: '13800000000' })
  await fetch(
    new Request('http://localhost/halvorin/common/supportMessage', {
      method: 'POST',
      body: JSON.stringify({ content: '怎么改邮箱？', contact: '+86 138 0000 ００００' }),
    }),
  )
  const decide = async (origin: string, host = 'localhost') => {
    const body = new URLSearchParams({ choice: '已处理', remark: '在账号安全里' })
    return (await fetch(new Request(`http://${host}/desk/客服留言/1`, { method: 'POST', headers: { origin }, body }))).status
  }
  // The first call has an origin that differs from the host and gets 403. In the second they
  // agree, but the host isn't localhost, so it gets 401.
  expect([await decide('http://other.site'), await decide('http://other.site', 'other.site')]).toEqual([403, 401])
  // Neither of the two attempts may have sent a reply.
  expect(services.outbox.latest()).toEqual([])
  await decide('http://localhost')
  await decide('http://localhost')
  // `toMatchObject` also compares the length of an array, so two decisions must lead to exactly
  // one text message.
  expect(services.outbox.latest()).toMatchObject([{ to: '13800000000', text: '【Velto简历】客服回复：在账号安全里' }])
  expect(services.messages.unread(asker)).toMatchObject({ messageType0: 1 })
})

it('an uploaded file must match its extension, and only its secret path opens it', async () => {
  const { fetch, services } = createServer()
  const token = services.sessions.start(services.users.create({}))
  const upload = async (file: File) => {
    const body = new FormData()
    body.append('file', file)
    return (await fetch(new Request('http://localhost/halvorin/app/upload/uploadHeardImg', { method: 'POST', headers: { token }, body }))).json()
  }
  // The content has to fit the extension: this text isn't a PNG, so nothing is stored under that
  // name.
  expect(await upload(new File(['<script>'], 'me.png'))).toMatchObject({ code: 1 })
  const { fileInfo } = await upload(new File([new Uint8Array([0x89, 0x50, 0x4E, 0x47, 1])], 'me.png'))
  // Many pictures are named .jpg whatever their format is.
  expect(await upload(new File([new Uint8Array([0x89, 0x50, 0x4E, 0x47, 1])], 'me.jpg'))).toMatchObject({ name: 'me.png' })
  // A tiny file that claims to be a picture of 400 million pixels.
  const vast = Buffer.from('89504e470d0a1a0a0000000d4948445200004e2000004e20', 'hex')
  // Width and height in the header are 0x4e20, or 20,000 each, and their product is the 400
  // million. The file has just 24 bytes, so the refusal must come from these declared numbers, not
  // from its size.
  expect(await upload(new File([vast], 'vast.png'))).toMatchObject({ code: 1, msg: '图片尺寸过大，请缩小后再上传' })
  expect(fileInfo.url).toMatch(/^[0-9a-f]{32}\.png$/)
  expect((await fetch(new Request(`http://localhost/file/images/${fileInfo.url}`))).headers.get('content-type')).toBe('image/png')
  // `%2F` is an encoded slash. Decoded, the name would lead out of the folder of pictures, so it
  // must not be found.
  expect((await fetch(new Request('http://localhost/file/images/..%2Fvelto.db'))).status).toBe(404)

  const part = async (range: string) => {
    const reply = await fetch(new Request(`http://localhost/file/images/${fileInfo.url}`, { headers: { range } }))
    return [reply.status, reply.headers.get('content-range'), [...new Uint8Array(await reply.arrayBuffer())]]
  }
  // Both ends of a range are included, so 1-2 gives two of the five bytes.
  expect(await part('bytes=1-2')).toEqual([206, 'bytes 1-2/5', [0x50, 0x4E]])
  // A range without a start counts from the end: the last byte has index 4.
  expect(await part('bytes=-1')).toEqual([206, 'bytes 4-4/5', [1]])
  // Index 9 lies beyond the five bytes, so there is nothing to send.
  expect((await part('bytes=9-'))[0]).toBe(416)
})

it('a HEAD request leaves no file open', async () => {
  const { fetch, services } = createServer()
  const { url } = services.files.save(Buffer.alloc(1_000_000), '作品集.pdf', { id: 1 })
  /** The lowest free file descriptor. */
  const freeDescriptor = () => {
    // The system hands out the lowest free number, so files that stay open push this number up.
    const file = openSync(import.meta.filename, 'r')
    closeSync(file)
    return file
  }
  const before = freeDescriptor()
  for (let count = 0; count < 100; count++)
    await fetch(new Request(`http://localhost/file/images/${url}`, { method: 'HEAD' }))
  // Files may be closed shortly after the reply, so they get some time before the second
  // measurement.
  await new Promise(done => setTimeout(done, 200))
  // One leaked file per request would raise the number by about 100. The margin of 50 allows for
  // files that something else opens meanwhile.
  expect(freeDescriptor() - before).toBeLessThan(50)
})

it('hundreds of requests from one caller don\'t delay the others', async () => {
  const { fetch } = createServer()
  const answered: string[] = []
  const ask = async (from: string) => {
    // The body is broken JSON, so each request is refused, but a refusal is an answer too and
    // counts here.
    await fetch(new Request('http://localhost/halvorin/app/login', { method: 'POST', headers: { 'x-forwarded-for': from }, body: '{' }))
    answered.push(from)
  }
  await Promise.all([...Array.from({ length: 300 }, () => ask('10.0.0.1')), ask('10.0.0.2')])
  // The second caller asks last. In strict order of arrival it would be at index 300, so an index
  // below 20 shows that callers take turns.
  expect(answered.indexOf('10.0.0.2')).toBeLessThan(20)
})

it('large uploads don\'t fill the memory', async () => {
  const { fetch, services } = createServer()
  // The header declares 20 MB although the body turns out to be empty, so the test needs no large
  // data.
  const headers = { 'token': services.sessions.start(services.users.create({})), 'content-length': '20000000' }
  // Each body stays open for 200 ms, so that all the uploads overlap. If they ended at once, the
  // limit might never be reached.
  const slow = () => new ReadableStream({ start: end => void setTimeout(() => end.close(), 200) })
  const send = async () =>
    (
      await (
        await fetch(
          new Request('http://localhost/halvorin/app/upload/picture', {
            method: 'POST',
            headers,
            body: slow(),
            duplex: 'half',
          } as RequestInit),
        )
      ).json()
    ).msg
  const replies = await Promise.all(Array.from({ length: largeRequestLimits.maxPerCaller + 1 }, send))
  // One request more than the limit is sent. Admitted ones reach the endpoint and are told to
  // choose a file, as their body is empty; an excess one is told to wait. The set only proves that
  // both replies occur, not how often.
  expect(new Set(replies)).toEqual(new Set(['请选择文件', '操作太频繁了，请稍后再试']))
})

it('changes, mails and storage are limited for each user', async () => {
  const { fetch, services } = createServer()
  const member = () => {
    const user = services.users.create({ email: 'me@mail.cn' })
    const token = services.sessions.start(user)
    const ask = async (path: string, init: RequestInit = {}) =>
      (await (await fetch(new Request(`http://localhost/halvorin/app/${path}`, { ...init, headers: { token } }))).json()).code
    // A form must be passed on as it is, so that `Request` adds the content type with its
    // boundary.
    const post = (path: string, body: object) => ask(path, { method: 'POST', body: body instanceof FormData ? body : JSON.stringify(body) })
    const tell = () => post('common/feedbackinfo/save', { feedback: '闪退', tel: '13800000000' })
    return { user, post, tell, look: () => ask('user/getUserInfo') }
  }
  const [busy, other] = [member(), member()]
  // In a mail header, the line break in this title would begin a further header, `bcc`. It must
  // arrive as a space within the subject.
  const mail = { receivedBy: 'hr@work.cn', emailTitle: '求职\nbcc: all@work.cn', emailBody: '您好' }
  const mails = await Promise.all(Array.from({ length: 60 }, () => busy.post('email/sendemail/send', mail)))
  expect(mails.filter(code => code === 0)).toHaveLength(userMailRate[0][0])
  expect(services.outbox.lastTo('hr@work.cn')!.subject).toBe('求职 bcc: all@work.cn')
  const told = await Promise.all(Array.from({ length: 300 }, busy.tell))
  // All 60 mails count as changes, including the refused ones, so that many fewer reports succeed.
  // The last report gets 429.
  expect([told.filter(code => code === 0).length, told.at(-1)]).toEqual([changeRate[0][0] - 60, 429])
  // Reading isn't limited, even when the user has no changes left.
  expect(await busy.look()).toBe(0)

  // A single record that claims the full size uses up the storage without writing a file.
  services.store.records('file').insert({ userId: other.user.id, url: 'old', name: 'old', size: maxStoragePerUser })
  const form = new FormData()
  form.append('file', new File([new Uint8Array([0x89, 0x50, 0x4E, 0x47])], 'me.png'))
  // The report succeeds, so the limit of the busy user doesn't affect this one; only the upload is
  // refused.
  expect([await other.tell(), await other.post('upload/picture', form)]).toEqual([0, 1])
  // A new user can upload the very same form, so storage is counted per user.
  expect(await member().post('upload/picture', form)).toBe(0)
})

it('requireOwn() checks the owner, and paginate() returns the requested page', () => {
  expect(() => requireOwn({ id: 1, gmtCreate: '', gmtModify: '', userId: 2 }, { id: 1 })).toThrow('内容不存在')
  // Page 2 with two records per page starts after the first two, and five records make three
  // pages. The numbers arrive as strings, as in a query.
  expect(paginate([1, 2, 3, 4, 5], { page: '2', limit: '2' })).toMatchObject({ records: [3, 4], list: [3, 4], pages: 3, totalPage: 3, total: 5 })
})
