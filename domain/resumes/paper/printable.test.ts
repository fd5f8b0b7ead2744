import { expect, it } from 'vitest'
import { unprintable } from './printable'

it.each([
  ['姓名 𠮷䶮喆，Łukasz Žižek Đặng Яна Ελένη – “①” ● ➢ ✓ Ⅲ ㎡ 📞👍🏽👨‍💻🇨🇳⚡️', ''],
  ['한나 & นภา 한', '한나นภา'],
])('of %s, %j can\'t be printed', (text, missing) => {
  expect(unprintable(text).join('')).toBe(missing)
})
