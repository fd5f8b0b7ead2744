/*
 * Looks up a certificate through the search page, then directly over HTTP.
 */
import { expect, it } from 'vitest'
import { httpNoToken } from '@/common/service'
import { openApp } from '../../../../tests/kit'

it('a certificate is found by both numbers, shows whether it is valid, and hides the ID number', async () => {
  // The clock is fixed, because whether a certificate has expired depends on the date.
  const app = await openApp('/pages/cert/index', { at: '2026-06-01T08:00:00' })
  await app.type('持证人身份证号', '990000197902050171')
  await app.type('证书编号', 'ZD2023052108')
  await app.tap('查询')
  await app.sees('未查询到该证书')
  await app.tap('重新查询')
  // Spaces and lower case must not prevent a match.
  await app.type('持证人身份证号', '990000197902050172 ')
  await app.type('证书编号', ' zd2023052108')
  await app.tap('查询')
  await app.at('pages/cert/cert')
  await app.sees('尤家栋')
  await app.sees('已过期')
  // Searches the raw answer, since the page could merely leave the number out.
  expect(JSON.stringify(await httpNoToken.get('common/certcertification/queryCertInfoByCertId', { certId: 'ZD2025081607' }))).not.toContain('9900')
})
