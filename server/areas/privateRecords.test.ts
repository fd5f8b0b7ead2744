// @vitest-environment node
import type { Services } from '../services'
import type { Kinds } from '../store'
import { expect, it, vi } from 'vitest'
import { fillWithExamples } from '../../tests/examples'
import { withOnlineResume } from '../../tests/onlineResume'
import { createApi, declaredCalls } from '../api'
import { areas, createServer } from '../app'

/** Higher than the ids of all samples. */
const firstId = 70_001
const secret = '只给自己看'

type Values = Record<string, unknown>
const allNames = [...new Set([...declaredCalls.values()].flatMap(({ fields }) => Object.keys(fields)))]

/** Returns a valid value for each field of a call. All fields for ids get the value `id`. */
function valuesFor(path: string, id: number | string, known: Values): Values {
  function guess(name: string) {
    if (name in known)
      return known[name]
    if (/id$/i.test(name))
      return id
    if (/img|pic|bg\d/i.test(name))
      return known.url
    return /time|date|start|end/i.test(name) ? '2026-01' : known.text
  }
  const allValues = () => Object.fromEntries(allNames.map(name => [name, guess(name)]))
  return Object.fromEntries(Object.entries(declaredCalls.get(path)!.fields).map(([name, field]) => {
    for (const make of [() => guess(name), () => id, () => 1, () => [id], () => [allValues()], allValues]) {
      const value = make()
      try {
        // If the parsed value is 0 or empty, the field has rejected the value, and the next one is tried.
        if (name in known || !['0', '[]', '[0]'].includes(JSON.stringify(field(value))))
          return [name, value]
      }
      catch {}
    }
    return [name, 0]
  }))
}

/** Kinds of records that are public. */
const published = [
  ...['articleInfo', 'comment', 'evaluation', 'post', 'questionInfo', 'questionReply', 'userHomepage'],
  ...['giftActivity', 'interviewInfo', 'interviewReply', 'shareLink'],
]

/** Marks every text in the owner's private records. */
function markPrivate({ store }: Services) {
  for (const kind of store.kinds().filter(kind => !published.includes(kind))) {
    for (const { id, data } of store.prepared(`select id, data from "${kind}" where id >= ?`).all(firstId) as { id: number, data: string }[]) {
      const marked = data.replace(/(?<=[:[,])"([^"\\\u4E00-\u9FFF]*[\u4E00-\u9FFF][^"\\]*)"(?!:)/g, `"$1${secret}"`)
      store.prepared(`update "${kind}" set data = ? where id = ?`).run(marked, id)
    }
  }
}

it('no call shows or changes another user\'s private records', async () => {
  // The clock advances by a second whenever it is read. Starting in the morning keeps everything within one day.
  let time = new Date('2026-12-22T10:00:00').getTime()
  const { fetch, services } = createServer({ now: () => new Date(time += 1000) })
  vi.spyOn(services.printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  const { store } = services
  const tables = store.prepared('select name from sqlite_master where sql like \'%data text%\'')
  const kinds = () => tables.all().map((row: any) => row.name as string)
  for (const kind of kinds()) {
    store.run(`delete from sqlite_sequence where name = '${kind}'`)
    store.run(`insert into sqlite_sequence (name, seq) values ('${kind}', ${firstId - 1})`)
  }

  function member(tel: string) {
    const user = services.users.create({ tel })
    services.profiles.records.update(services.profiles.of(user).id, { name: '小明', headImg: 'me.png' })
    services.points.add(user, 100_000, '测试')
    services.aiPoints.add(user, 100_000, '测试')
    withOnlineResume()(services, user)
    const { onlineCvId } = services.users.get(user.id)!
    const token = services.sessions.start(user)
    const url = services.files.save(Buffer.from('89504e47', 'hex'), 'a.png', user).url
    const contacts = { tel, phone: tel, email: 'a@b.cn', receivedBy: 'a@b.cn' }
    const choices = { delFlag: 1, from: 1, linkShareId: 0, couponsId: 0, shownFee: undefined, payType: undefined }
    const own: Values = { ...contacts, ...choices, url, preferenceIndustry: '互联网' }
    async function ask(method: string, path: string, id: number | string, known: Values) {
      const values = valuesFor(path, id, { ...own, ...known })
      const address = `http://localhost/halvorin/${path.replace(/:\w+\??(?:\{[^}]*\})?/g, String(id))}`
      const query = new URLSearchParams(Object.entries(values).map(([name, value]) => [name, String(value)]))
      const request = method === 'GET'
        ? new Request(`${address}?${query}`, { headers: { token } })
        : new Request(address, { method, headers: { token }, body: JSON.stringify(values) })
      return (await fetch(request)).text()
    }
    return { user, onlineCvId, ask }
  }

  // Calls that end the session or need a browser are left out.
  const excluded = /signOut|[lL]ogout|captcha|Ewm|qrCode|[pP]oster|Img|Pdf/
  const { routes } = createApi(services, areas)
  const calls = routes.filter(({ method, path }) => method !== 'ALL' && !excluded.test(path)).map(({ method, path: address }) => {
    const path = address.slice(1)
    const fields = Object.keys(declaredCalls.get(path)!.fields)
    return { method, path, fields, namesRecord: path.includes(':') || fields.some(name => /id$|outTradeNo|list|sort/i.test(name)) }
  })

  const owner = member('13811111111')
  fillWithExamples(services, owner.user)
  markPrivate(services)
  const ofOwner = { userId: owner.user.id }
  const { outTradeNo } = services.orders.records.first(ofOwner)!
  const { applyNo } = services.projectApplications.records.first(ofOwner)!
  const { practiceId } = store.records('practiceSubmit').first(ofOwner)!
  // Some records are identified by a text that the owner's app has chosen.
  const { key } = services.mockInterviews.records.first(ofOwner)!
  const firstOf = (kind: keyof Kinds) => store.records(kind).first(ofOwner as object)?.id ?? []
  const ids = new Set([firstId, ...store.kinds().flatMap(firstOf)])

  /** All records with an owner, without the fields that readers change. */
  const rows = () => kinds().flatMap((kind) => {
    const owned = `select id, json_remove(data, '$.views', '$.worth', '$.isBest') as data from "${kind}" where id >= ? and data ->> 'userId' is not 0`
    return store.prepared(owned).all(firstId).map((row: any) => `${kind} ${row.id} ${row.data}`)
  })
  const before = rows()
  const resumes = ['resume', 'resumeItem', 'jobEmail', 'jobsDelivery']
  const others = [
    'address',
    'appliedProject',
    'interviewMockInfo',
    'making',
    'memberOrder',
    'participation',
    'personalityTest',
    'practiceSubmit',
    'projectApplyEdu',
    'questionInfo',
    'serviceItem',
  ]
  expect(before.map(row => row.split(' ')[0])).toEqual(expect.arrayContaining([...resumes, ...others]))

  const stranger = member('13822222222')
  const leaks: string[] = []
  for (const id of [key, applyNo, practiceId, ...ids]) {
    for (const { method, path, fields } of calls.filter(({ namesRecord }) => namesRecord)) {
      // Calls with a `resumeId` are tried with one of the stranger's own resumes, too.
      for (const known of [{ outTradeNo, applyNo, projectApplyNo: applyNo }, ...fields.includes('resumeId') ? [{ resumeId: stranger.onlineCvId }] : []]) {
        const reply = await stranger.ask(method, path, id, { ...known, text: '别人写的' })
        if (reply.includes(secret) || reply.includes(owner.user.tel))
          leaks.push(`${path} ${id}`)
      }
    }
  }
  expect(leaks).toEqual([])
  const after = new Set(rows())
  expect(before.filter(row => !after.has(row))).toEqual([])
})
