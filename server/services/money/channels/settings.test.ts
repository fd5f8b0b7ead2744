import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, it } from 'vitest'
import { keysIn } from '../../../../scripts/gateways/keys'
import { channelsOf } from './settings'

const KEYS = mkdtempSync(join(tmpdir(), 'velto-keys-'))
afterAll(() => rmSync(KEYS, { recursive: true }))
const { wechatPayId } = keysIn(KEYS, '1900000109')
const secret = 'a'.repeat(32)
const valid = {
  SITE: 'https://velto.example',
  ALIPAY: 'https://2021005100000017@openapi.alipay.com/gateway.do',
  WECHAT_PAY: `https://1900000109:${secret}@api.mch.weixin.qq.com`,
  WECHAT: 'https://wx7a3f0c5e9b1d2468:geheim@api.weixin.qq.com',
  KEYS,
}

it('only configured channels are created', () => {
  expect(channelsOf({})).toEqual({})
  expect(Object.keys(channelsOf(valid))).toEqual(['alipay', 'wxpay'])
  expect(Object.keys(channelsOf({ ...valid, WECHAT_PAY: '' }))).toEqual(['alipay'])
})

it.each<[string, object]>([
  ['ALIPAY must look like', { ALIPAY: 'http://2021005100000017@openapi.alipay.com/gateway.do' }],
  ['with the APPID of your app', { ALIPAY: 'https://2088005100000017@openapi.alipay.com/gateway.do' }],
  ['WECHAT_PAY must look like', { WECHAT_PAY: `https://${secret}@api.mch.weixin.qq.com` }],
  ['must have 32 characters, not 31', { WECHAT_PAY: valid.WECHAT_PAY.replace('aa', 'a') }],
  ['ALIPAY needs SITE', { SITE: undefined }],
  ['ALIPAY needs a SITE that begins with https://', { SITE: 'http://velto.example' }],
  ['ALIPAY needs KEYS', { KEYS: '' }],
  ['WECHAT_PAY needs WECHAT', { WECHAT: '' }],
  ['There is no', { KEYS: join(KEYS, 'elsewhere') }],
])('the error message about a wrong setting contains no secret: %s', (reason, wrong) => {
  const refused = () => channelsOf({ ...valid, ...wrong })
  expect(refused).toThrow(reason)
  expect(refused).not.toThrow(/aaaa|geheim/)
})

const contentOf = (name: string) => readFileSync(join(KEYS, name), 'utf8')
it.each([
  ['alipay.pem', 'must hold a private key, not a public key', () => contentOf('alipay-public.pem')],
  ['alipay.pem', 'isn\'t in PEM: it must begin with -----BEGIN RSA PRIVATE KEY-----', () => contentOf('alipay.pem').replace(/-----.*-----/g, '')],
  ['alipay.pem', 'holds no whole key', () => contentOf('alipay.pem').slice(0, 400)],
  ['alipay-public.pem', 'Alipay\'s (支付宝公钥) belongs there', () => keysIn(KEYS, '').app.export({ type: 'spki', format: 'pem' })],
  ['apiclient_cert.pem', 'must hold the certificate', () => contentOf('alipay-public.pem')],
  ['apiclient_key.pem', 'doesn\'t belong to', () => contentOf('alipay.pem')],
  ['PUB_KEY_ID_0.pem', 'must hold one PUB_KEY_ID_….pem', () => contentOf(`${wechatPayId}.pem`)],
])('a wrong file is named: %s %s', (name, reason, wrong) => {
  const path = join(KEYS, name)
  const before = name.startsWith('PUB') ? undefined : contentOf(name)
  writeFileSync(path, wrong())
  try {
    expect(() => channelsOf(valid)).toThrow(reason)
  }
  finally {
    if (before)
      writeFileSync(path, before)
    else
      rmSync(path)
  }
})
