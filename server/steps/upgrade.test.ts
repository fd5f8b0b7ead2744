/*
 * Starts the server on a database file from an earlier version and checks the result twice:
 * directly through the services, and through requests made in a student's session.
 */
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { brotliDecompressSync } from 'node:zlib'
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { callsFrom } from '../../tests/calls'

it('an old database is upgraded: its lists keep their entries, and an interrupted AI task is refunded', async () => {
  // A fresh folder for each run keeps the upgrade from altering the fixture. The file must be in
  // place before `createServer` opens the folder.
  const data = mkdtempSync(join(tmpdir(), 'velto-upgrade-'))
  // The version of 24 December 2026 has written it: some of its sample data, and a running task that cost 1 AI point.
  writeFileSync(join(data, 'velto.db'), brotliDecompressSync(readFileSync('server/steps/upgrade.db.br')))
  const { fetch, services } = createServer({ data, now: () => new Date('2027-01-02T10:00:00+08:00') })

  const student = services.users.by({ tel: '13800000035' })!
  expect(services.aiPoints.balance(student)).toBe(1)
  expect(services.tutorSales.availableAbroad(student)).not.toEqual([])
  const call = callsFrom(services.sessions.start(student), fetch)
  const lists: [path: string, entry: string, body?: object][] = [
    ['app/cv/getMyResumeList', '海外用户运营'],
    ['app/tutor/tutorinfo/getTutorListHome', 'Vivian', {}],
    ['app/course/onlinecourseinfo/list', '面试前一周'],
    ['app/recruitment/companyjobs/queryJobListByParams?keyWord=游戏数值策划', '游戏数值策划'],
    ['community/queryLastListFromApp', '投了六十份简历没有回音'],
  ]
  // The whole reply is searched as JSON text, so the check doesn't depend on where a list sits in
  // it. The path names the failing request.
  for (const [path, entry, body] of lists)
    expect(JSON.stringify(await call(path, body)), path).toContain(entry)
})
