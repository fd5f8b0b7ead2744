import type { RequestListener } from 'node:http'
import type { SMTPServerOptions } from 'smtp-server'
import type { Settings } from '.'
import { mkdtempSync } from 'node:fs'
import { createServer as createHttpServer } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { SMTPServer } from 'smtp-server'
import { afterEach, expect, it, vi } from 'vitest'
import { codeTo } from '../../tests/codes'
import { createServer } from '../app'
import { mailLimits } from '../limits'
import { isMailServer, isSmsServer } from './postman'

const folder = mkdtempSync(join(tmpdir(), 'velto-mail-'))
const open: SMTPServer[] = []
const { replyTimeout, batch } = mailLimits
afterEach(() => void Object.assign(mailLimits, { replyTimeout, batch }))
afterEach(() => Promise.all(open.splice(0).map(server => new Promise<void>(done => server.close(done)))))

/** A local mail server that stores what it receives. */
async function mailServer(options: SMTPServerOptions = {}, port = 0) {
  const taken: string[] = []
  const server = new SMTPServer({
    disabledCommands: ['STARTTLS'],
    allowInsecureAuth: true,
    disableReverseLookup: true,
    closeTimeout: 1,
    onAuth: ({ username, password }, _, done) =>
      done(password === 'geheim/1' ? null : new Error(`no entry for ${username} ${password}`), { user: username }),
    onData(stream, _, done) {
      const pieces: Buffer[] = []
      stream.on('data', piece => pieces.push(piece))
      stream.on('end', () => {
        taken.push(Buffer.concat(pieces).toString())
        done()
      })
    },
    ...options,
  })
  server.on('error', () => {})
  open.push(server)
  await new Promise<void>(ready => server.listen(port, '127.0.0.1', ready))
  const at = (server.server.address() as { port: number }).port
  return {
    taken,
    port: at,
    address: (password = 'geheim/1') =>
      `smtp://velto%40mail.cn:${encodeURIComponent(password)}@127.0.0.1:${at}?socketTimeout=300&greetingTimeout=300`,
  }
}

const minute = 60_000
const start = Date.parse('2026-03-02T10:00:00+08:00')
/** A server with an adjustable clock. */
function begin(settings: Settings) {
  let time = start
  const { fetch, services } = createServer({ now: () => new Date(time), ...settings })
  const later = (minutes: number) => {
    time += minutes * minute
    return services.postman.round()
  }
  return { ...services, fetch, later }
}

it('a mail with attachments arrives complete, even after the mail server was offline', async () => {
  // With STARTTLS, for which the test server has a self-signed certificate.
  const own = { disabledCommands: [] }
  const { taken, port, address } = await mailServer(own)
  const { files, outbox, store, users, later } = begin({ smtp: address() })
  await new Promise<void>(done => open.pop()!.close(done))
  const from = { id: users.create({ tel: '13800000000' }).id, email: 'song@mail.cn' }
  const attachments = ['简历', '成绩单'].map(name => ({
    name: `${name}.pdf`,
    url: files.save(Buffer.from(`%PDF ${name}`.repeat(9000)), name, from).url,
  }))
  const { id } = outbox.mail(
    'hr@firma.cn',
    '应聘运营\nbcc: all@firma.cn',
    '<p>您好，<b>附件</b>是我的简历。</p>\n.\n<p>宋佳怡</p>',
    { ifHtml: true, attachments, from },
  )
  const sample = outbox.mail('jobs@firma.example', '应聘', '您好')
  expect(() =>
    store.transaction(() => {
      outbox.mail('hr@firma.cn', '没有写完', '')
      throw new Error('undone')
    }),
  ).toThrow('undone')
  await later(0)
  expect(outbox.get(id)).toMatchObject({
    journey: 'waiting',
    tries: 1,
    trouble: expect.stringContaining('ECONNREFUSED'),
  })

  const back = await mailServer(own, port)
  await later(1)
  await later(1)
  expect([taken, back.taken.length, outbox.get(id)!.journey, outbox.get(sample.id)!.journey]).toEqual([
    [],
    1,
    'sent',
    undefined,
  ])
  outbox.mail('hr@firma.cn', '接受面试邀请', '您好', { from, after: id })
  await later(0)
  const [letter, answer] = back.taken
  const header = (name: string, mail = letter) =>
    new RegExp(`^${name}: (.+(?:\\r\\n .+)*)`, 'm')
      .exec(mail)![1]
      .replace(/\r\n /g, '')
      .replace(/=\?UTF-8\?Q\?(.*?)\?=/g, (_, code) =>
        decodeURIComponent(code.replaceAll('=', '%').replaceAll('_', ' ')))
  expect(['To', 'Reply-To', 'Subject'].map(name => header(name))).toEqual([
    'hr@firma.cn',
    'song@mail.cn',
    '应聘运营 bcc: all@firma.cn',
  ])
  expect(header('In-Reply-To', answer)).toBe(header('Message-ID'))
  expect(letter).not.toMatch(/^bcc:/im)
  const parts = letter
    .split(/\r\n--\S+/)
    .map(part => Buffer.from(part.split('\r\n\r\n')[1] ?? '', 'base64').toString())
  expect(parts.filter(part => part.startsWith('%PDF'))).toEqual(
    ['简历', '成绩单'].map(name => `%PDF ${name}`.repeat(9000)),
  )
})

const refuse = (responseCode: number) => (_: unknown, __: unknown, done: (fault: Error) => void) =>
  done(Object.assign(new Error('not this one'), { responseCode }))
const breakOff = () => open.forEach(({ connections }) => connections.forEach(one => one.close()))

it.each<[string, SMTPServerOptions & { password?: string }, soon: string, atLast: string]>([
  ['rejects the address', { onRcptTo: refuse(550) }, 'returned', 'returned'],
  ['is busy', { onRcptTo: refuse(451) }, 'waiting', 'returned'],
  ['doesn\'t reply', { onMailFrom: () => {} }, 'waiting', 'returned'],
  ['disconnects during the mail', { onData: stream => void stream.once('data', breakOff) }, 'waiting', 'returned'],
  ['doesn\'t confirm the mail', { onData: stream => void stream.resume() }, 'unsure', 'unsure'],
  ['rejects the login and repeats the password', { password: 'falsch/2' }, 'waiting', 'returned'],
])('a mail server %s: the sender and the desk are told', async (_, { password, ...options }, soon, atLast) => {
  const { address } = await mailServer(options)
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { outbox, files, messages, later, fetch } = begin({ smtp: address(password) })
  const { url } = files.save(Buffer.alloc(1_000_000), '作品.pdf', { id: 1 })
  const { id } = outbox.mail('hr@firma.cn', '应聘', '您好', {
    attachments: [{ name: '作品.pdf', url }],
    from: { id: 1, email: 'song@mail.cn' },
    readerId: 2,
    page: '/of/reader',
  })
  await later(0)
  expect([outbox.get(id)!.journey, !!outbox.deliveryErrorOf(id)]).toEqual([soon, soon !== 'waiting'])
  await later(24 * 60 + 1)
  expect([outbox.get(id)!.journey, !!outbox.deliveryErrorOf(id)]).toEqual([atLast, true])
  const lost = atLast === 'unsure' ? '邮件可能没有送达' : '邮件没有送达'
  expect([1, 2].map(userId => messages.records.first({ userId })))
    .toMatchObject([{ title: lost, page: '' }, { title: lost, page: '/of/reader' }])
  expect(outbox.deliveryErrorOf(id)).toContain(lost)
  const { trouble } = outbox.get(id)!
  const desk = await (await fetch(new Request('http://localhost/desk'))).text()
  expect(trouble && desk.includes(trouble)).toBe(true)
  const log = warned.mock.calls.join()
  warned.mockRestore()
  expect(desk + log).not.toMatch(/falsch|geheim|velto@mail/)
  // The log shows problems that affect all mails.
  expect(log).toContain(password ? `Can't send any email: ${trouble}` : '')
})

it.each([
  ['550 5.1.1 <hr@firma.cn>: User unknown', '没有这个邮箱地址'],
  ['550 Mail content denied', '对方的邮件服务器拒收'],
  ['552 message rejected by anti-spam engine', '对方的邮件服务器拒收'],
  ['552 5.3.4 Message size exceeds fixed limit', '附件太大，对方的邮箱不接收'],
  ['552 Daily sending quota exceeded', undefined],
])('%s: the sender is told %s', async (reply, reason) => {
  const fault = Object.assign(new Error(reply.slice(4)), { responseCode: Number(reply.slice(0, 3)) })
  const { address } = await mailServer({ onData: (stream, _, done) => void stream.resume().on('end', () => done(fault)) })
  const { outbox, later } = begin({ smtp: address() })
  const { id } = outbox.mail('hr@firma.cn', '应聘', '您好')
  await later(0)
  expect(outbox.get(id)!.reason).toBe(reason)
})

it('no message is sent twice after a restart', async () => {
  const answers: (() => void)[] = []
  const { address } = await mailServer({
    onData: (stream, _, done) => void stream.resume().on('end', () => answers.push(done)),
  })
  const settings = { smtp: address(), data: folder }
  const before = begin(settings)
  const { id } = before.outbox.mail('hr@firma.cn', '应聘', '您好')
  await expect.poll(() => answers.length).toBe(1)
  const after = begin(settings)
  await after.later(60)
  expect([answers.length, after.outbox.get(id)!.journey]).toEqual([1, 'unsure'])
})

it('a mass mailing delays neither the server nor other mails and codes', async () => {
  const { taken, address } = await mailServer()
  const { outbox, postman, store } = begin({ smtp: address() })
  const round = vi.spyOn(postman, 'round')
  store.transaction(() => Array.from({ length: 200 }, (_, one) => outbox.mail(`${one}@mail.cn`, '新的网申', '', { isNews: true })))
  await expect.poll(() => taken.length).toBeGreaterThan(0)
  const code = outbox.mail('song@mail.cn', '验证码', '', { patience: minute })
  const letter = outbox.mail('hr@firma.cn', '应聘', '您好', { from: { id: 1, email: 'song@mail.cn' } })
  expect((await postman.sendNow(code.id))!.journey).toBe('sent')
  expect(taken.length).toBeLessThan(25)
  await expect.poll(() => outbox.get(letter.id)!.journey).toBe('sent')
  expect(taken.length).toBeLessThan(50)
  expect(round.mock.calls.length).toBeLessThan(5)
})

it('a verification code is sent before other mails', async () => {
  const { taken, address } = await mailServer()
  const { outbox, postman, store } = begin({ smtp: address() })
  store.transaction(() => Array.from({ length: 90 }, (_, one) => outbox.mail(`${one}@mail.cn`, '应聘', '您好')))
  await expect.poll(() => taken.length).toBeGreaterThan(0)
  expect((await postman.sendNow(outbox.mail('song@mail.cn', '验证码', '', { patience: minute }).id))!.journey).toBe('sent')
  expect(taken.length).toBeLessThan(45)
})

it('a retried mail is sent before a mass mailing, and doesn\'t block it', async () => {
  mailLimits.batch = 10
  const busy = ['hr@firma.cn']
  const { taken, address } = await mailServer({
    onRcptTo: (to, session, done) => busy.includes(to.address) ? refuse(451)(busy.pop(), session, done) : done(),
  })
  const { outbox, store, later } = begin({ smtp: address() })
  store.transaction(() => Array.from({ length: 60 }, (_, one) => outbox.mail(`${one}@mail.cn`, '新的网申', '', { isNews: true })))
  await expect.poll(() => taken.length).toBeGreaterThan(0)
  const { id } = outbox.mail('hr@firma.cn', '应聘', '您好', { from: { id: 1, email: 'song@mail.cn' } })
  await expect.poll(() => outbox.get(id)!.tries, { interval: 5 }).toBe(1)
  void later(1)
  await expect.poll(() => taken.length, { timeout: 10_000 }).toBe(61)
  expect(taken.findIndex(mail => mail.includes('To: hr@firma.cn'))).toBeLessThan(50)
}, 15_000)

it('a mail server that accepts one connection at a time gets all mails quickly', async () => {
  const { taken, address } = await mailServer({ maxClients: 1 })
  const { outbox } = begin({ smtp: address() })
  for (const id of [1, 2, 3, 4])
    outbox.mail('hr@firma.cn', '应聘', '您好', { from: { id, email: 'song@mail.cn' } })
  await expect.poll(() => taken.length, { timeout: 10_000 }).toBe(4)
}, 15_000)

const answer = (status: number): RequestListener => (_, reply) => void reply.writeHead(status).end()
it.each<[string, RequestListener | undefined, code: number, soon: string, atLast: string, calls: number]>([
  ['takes it', answer(200), 0, 'sent', 'sent', 1],
  ['has no credit', answer(500), 503, 'waiting', 'returned', 2],
  ['is away', undefined, 503, 'waiting', 'returned', 0],
  ['says nothing', () => {}, 503, 'unsure', 'unsure', 1],
  ['breaks off', (_, reply) => void reply.destroy(), 503, 'unsure', 'unsure', 1],
])('an SMS server %s: the user is told, and no code arrives twice or late', async (_, listener, code, soon, atLast, calls) => {
  mailLimits.replyTimeout = 2000
  const heard: unknown[] = []
  const server = createHttpServer(async (request, reply) => {
    heard.push([request.headers.authorization, JSON.parse((await request.toArray()).join(''))])
    listener?.(request, reply)
  })
  await new Promise<void>(ready => server.listen(0, '127.0.0.1', ready))
  const { port } = server.address() as { port: number }
  if (!listener)
    server.close()
  const { fetch, outbox, later } = begin({ sms: `http://velto:geheim%2F1@127.0.0.1:${port}/send` })
  const tel = '13900000001'
  const ask = async (path: string, fields: object) =>
    (await fetch(new Request(`http://localhost/halvorin/app/user/${path}`, { method: 'POST', body: JSON.stringify(fields) }))).json()
  const journey = () => outbox.lastTo(tel)!.journey
  expect(await ask('getLoginSMSVerificationCode', { tel })).toMatchObject({ code })
  await expect.poll(journey).toBe(soon)
  await later(0.5)
  await later(1)
  const { text } = outbox.lastTo(tel)!
  expect([journey(), heard]).toEqual([atLast, Array.from({ length: calls }).fill(['Basic dmVsdG86Z2VoZWltLzE=', { phone: tel, text }])])
  const desk = await (await fetch(new Request('http://localhost/desk'))).text()
  expect(desk).not.toContain('geheim')
  // The desk shows only codes that weren't delivered.
  expect(desk.includes(text)).toBe(atLast !== 'sent')
  expect(await ask('userLoginAndRegisterByPhone', { tel, smsCode: codeTo(tel, { outbox }) })).toMatchObject({ code: 0 })
  server.closeAllConnections()
  server.close()
})

it.each([
  ['https://a:p%2F@sms.cn/send?key=1', true],
  ['http://127.0.0.1:9000', true],
  ['http://sms.cn', false],
  ['https://a:12/3@sms.cn', false],
])('%s as an SMS server: %s', (address, isOne) => {
  expect(isSmsServer(address)).toBe(isOne)
})

it.each([
  ['smtps://a%40b.cn:p%2F@mail.cn', true],
  ['smtp://localhost:25', true],
  ['mail.cn', false],
  ['https://mail.cn', false],
  ['smtps://a:100%@mail.cn', false],
  ['smtps://a@mail.cn/?from=b@mail.cn', true],
  ['smtps://a:12/3@mail.cn', false],
  ['smtps://a:12?3@mail.cn', false],
  ['smtps://a:12#3@mail.cn', false],
])('%s as a mail server: %s', (address, isOne) => {
  expect(isMailServer(address)).toBe(isOne)
})
