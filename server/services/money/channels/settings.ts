import type { Channels } from './channel'
import { createPrivateKey, createPublicKey, X509Certificate } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { isEncryptedOrLocal, isValidServerUrl } from '../../../utils/externalServers'
import { Alipay } from './alipay'
import { WechatPay } from './wechatPay'

type Setting = 'ALIPAY' | 'WECHAT_PAY' | 'WECHAT' | 'KEYS' | 'SITE'

/**
 * The user name in the address must be the id of the Alipay app. An id that begins with 2088 is that of the merchant's
 * account.
 */
const isAlipay = (address: string) => isValidServerUrl(address, url =>
  isEncryptedOrLocal(url) && /^(?!2088)\d+$/.test(url.username) && !url.password && !url.pathname.endsWith('/') && !url.search)
const isWechatPay = (address: string) => isValidServerUrl(address, url =>
  isEncryptedOrLocal(url) && /^\d+$/.test(url.username) && !!url.password && url.pathname + url.search === '/')

function read(path: string) {
  try {
    return readFileSync(path, 'utf8')
  }
  catch (fault) {
    throw new Error((fault as NodeJS.ErrnoException).code === 'EACCES'
      ? `${path} can't be read: its folder must belong to the user that runs this server.`
      : `There is no ${path}: KEYS must name the folder with this file.`)
  }
}

function keyIn(path: string, kind: 'PRIVATE' | 'PUBLIC') {
  const text = read(path)
  const [, found] = /^-----BEGIN ([A-Z ]+)-----/m.exec(text) ?? []
  // Alipay's key tool omits the BEGIN line, and saves private keys in two formats. Node reads both after BEGIN RSA.
  if (!found)
    throw new Error(`${path} isn't in PEM: it must begin with -----BEGIN ${kind === 'PRIVATE' ? 'RSA PRIVATE' : kind} KEY-----.`)
  if (!found.endsWith(`${kind} KEY`))
    throw new Error(`${path} must hold a ${kind.toLowerCase()} key, not a ${found.toLowerCase()}.`)
  try {
    return kind === 'PRIVATE' ? createPrivateKey(text) : createPublicKey(text)
  }
  catch {
    throw new Error(`${path} holds no whole key.`)
  }
}

function alipay(address: string, folder: string) {
  const [own, theirs] = [join(folder, 'alipay.pem'), join(folder, 'alipay-public.pem')]
  const [privateKey, publicKey] = [keyIn(own, 'PRIVATE'), keyIn(theirs, 'PUBLIC')]
  if (createPublicKey(privateKey).equals(publicKey))
    throw new Error(`${theirs} holds your own public key (应用公钥): Alipay's (支付宝公钥) belongs there.`)
  return new Alipay(address, {
    privateKey: String(privateKey.export({ type: 'pkcs8', format: 'pem' })),
    publicKey: String(publicKey.export({ type: 'spki', format: 'pem' })),
  })
}

function certificateIn(path: string) {
  const text = read(path)
  try {
    return new X509Certificate(text)
  }
  catch {
    throw new Error(`${path} must hold the certificate of the merchant, in PEM.`)
  }
}

function wechatPay(address: string, account: string, folder: string) {
  const [key, path] = ['apiclient_key.pem', 'apiclient_cert.pem'].map(name => join(folder, name))
  const [privateKey, certificate] = [keyIn(key, 'PRIVATE'), certificateIn(path)]
  if (!certificate.checkPrivateKey(privateKey))
    throw new Error(`${path} doesn't belong to ${key}.`)
  const names = readdirSync(folder).filter(name => /^PUB_KEY_ID_\w+\.pem$/.test(name))
  if (names.length !== 1)
    throw new Error(`${folder} must hold one PUB_KEY_ID_….pem, WeChat Pay's public key under its id, not ${names.length || 'none'}.`)
  return new WechatPay(address, new URL(account).username, {
    privateKey,
    serial: certificate.serialNumber,
    publicKey: keyIn(join(folder, names[0]), 'PUBLIC'),
    publicKeyId: names[0].replace('.pem', ''),
  })
}

/** Creates the payment channels from the settings. Throws an error without secrets if a setting is wrong. */
export function channelsOf({ ALIPAY, WECHAT_PAY, WECHAT, KEYS, SITE }: Partial<Record<Setting, string>>): Channels {
  if (ALIPAY && !isAlipay(ALIPAY))
    throw new Error('ALIPAY must look like https://2021000000000000@openapi.alipay.com/gateway.do, with the APPID of your app.')
  if (WECHAT_PAY && !isWechatPay(WECHAT_PAY))
    throw new Error('WECHAT_PAY must look like https://1900000000:key@api.mch.weixin.qq.com, with the merchant id and the APIv3 key.')
  const { length } = WECHAT_PAY ? decodeURIComponent(new URL(WECHAT_PAY).password) : ''
  if (WECHAT_PAY && length !== 32)
    throw new Error(`The APIv3 key in WECHAT_PAY must have 32 characters, not ${length}.`)
  for (const [name, isSet] of Object.entries({ ALIPAY, WECHAT_PAY })) {
    if (isSet && !SITE)
      throw new Error(`${name} needs SITE: notifications of payments come there.`)
    if (isSet && !isEncryptedOrLocal(new URL(SITE!)))
      throw new Error(`${name} needs a SITE that begins with https://.`)
    if (isSet && !KEYS)
      throw new Error(`${name} needs KEYS, the folder with the keys.`)
  }
  if (WECHAT_PAY && !WECHAT)
    throw new Error('WECHAT_PAY needs WECHAT, the official account that belongs to the merchant.')
  const folder = resolve(KEYS ?? '')
  return {
    ...ALIPAY && { alipay: alipay(ALIPAY, folder) },
    ...WECHAT_PAY && { wxpay: wechatPay(WECHAT_PAY, WECHAT!, folder) },
  }
}
