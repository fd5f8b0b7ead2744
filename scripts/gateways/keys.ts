import { Buffer } from 'node:buffer'
import { createPrivateKey, createPublicKey, generateKeyPairSync, randomBytes, sign, X509Certificate } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

const DAY = 86_400_000

function der(tag: number, ...parts: Buffer[]) {
  const body = Buffer.concat(parts)
  const { length } = body
  const size = length < 128 ? [length] : length < 256 ? [0x81, length] : [0x82, length >> 8, length & 255]
  return Buffer.concat([Buffer.from([tag, ...size]), body])
}
const sequence = (...parts: Buffer[]) => der(0x30, ...parts)
const moment = (at: number) => der(0x17, Buffer.from(`${new Date(at).toISOString().replace(/\D/g, '').slice(2, 14)}Z`))
const nameOf = (name: string) => sequence(der(0x31, sequence(Buffer.from('0603550403', 'hex'), der(0x0C, Buffer.from(name)))))

/**
 * Creates a certificate like those of merchants, with a serial number of 40 digits. Node.js can read certificates, but
 * not create them.
 */
function certificate(name: string, privateKey: string) {
  const sha256WithRsa = sequence(Buffer.from('06092a864886f70d01010b0500', 'hex'))
  const serial = Buffer.concat([Buffer.from([0x5A]), randomBytes(19)])
  const content = sequence(
    der(0xA0, Buffer.from('020102', 'hex')),
    der(2, serial),
    sha256WithRsa,
    nameOf('Tenpay.com Root CA'),
    sequence(moment(Date.now() - DAY), moment(Date.now() + 5 * 365 * DAY)),
    nameOf(name),
    createPublicKey(privateKey).export({ type: 'spki', format: 'der' }),
  )
  const signature = der(3, Buffer.from([0]), sign('sha256', content, privateKey))
  const text = sequence(content, sha256WithRsa, signature).toString('base64').replace(/.{64}/g, '$&\n')
  return `-----BEGIN CERTIFICATE-----\n${text.trim()}\n-----END CERTIFICATE-----\n`
}

const newKeys = () => generateKeyPairSync('rsa', {
  modulusLength: 2048,
  publicKeyEncoding: { type: 'spki', format: 'pem' },
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
})

/** Creates the keys of both sides: the merchant's in the folder itself, and those of the gateways in `gateways`. */
function makeKeys(folder: string, merchant: string) {
  const gatewayFolder = join(folder, 'gateways')
  mkdirSync(gatewayFolder, { recursive: true })
  // Never overwrites an existing key, which may be a real one.
  const write = (path: string, text: string) => writeFileSync(path, text, { flag: 'wx', mode: 0o600 })
  const [app, alipay, apiclient, wechatPay] = [newKeys(), newKeys(), newKeys(), newKeys()]
  write(join(folder, 'alipay.pem'), app.privateKey)
  write(join(folder, 'alipay-public.pem'), alipay.publicKey)
  write(join(folder, 'apiclient_key.pem'), apiclient.privateKey)
  write(join(folder, 'apiclient_cert.pem'), certificate(merchant, apiclient.privateKey))
  write(join(folder, `PUB_KEY_ID_01${merchant}${new Date().toISOString().replace(/\D/g, '').slice(0, 16)}.pem`), wechatPay.publicKey)
  write(join(gatewayFolder, 'alipay.pem'), alipay.privateKey)
  write(join(gatewayFolder, 'wechat-pay.pem'), wechatPay.privateKey)
}

/**
 * Reads the keys in a folder, and creates them if the folder is empty. The keys stay valid after a restart of the
 * gateways, so a running server needs no new settings.
 */
export function keysIn(folder: string, merchant: string) {
  if (!existsSync(join(folder, 'gateways', 'wechat-pay.pem')))
    makeKeys(folder, merchant)
  const read = (...path: string[]) => readFileSync(join(folder, ...path), 'utf8')
  return {
    app: createPublicKey(read('alipay.pem')),
    alipay: createPrivateKey(read('gateways', 'alipay.pem')),
    merchant: createPublicKey(read('apiclient_key.pem')),
    merchantSerial: new X509Certificate(read('apiclient_cert.pem')).serialNumber,
    wechatPay: createPrivateKey(read('gateways', 'wechat-pay.pem')),
    wechatPayId: readdirSync(folder).find(name => name.startsWith('PUB_KEY_ID_'))!.replace('.pem', ''),
  }
}

export type Keys = ReturnType<typeof keysIn>
