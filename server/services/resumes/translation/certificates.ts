import type { Word } from './words'
import { role } from './jobs'

/** 英语六级（563分） as CET-6: 563, and back. */
const scored: Word = (name, to) => {
  const [, exam, score] = /^(.*[^\s:：（(\d])[\s:：（(]*(\d{3})分?[）)]?$/.exec(name) ?? []
  const known = exam && role(exam, to)
  return known && (to ? `${known}: ${score}` : `${known}（${score}分）`)
}

/** 导游证 as Tour Guide Certificate, and back. */
const held: Word = (name, to) => {
  const [, holder, kind] = (to
    ? /^(.+?)((?:执业|职业|从业|资格)*)证书?$/
    : /^(.+?)( Qualification)? Certificate$/).exec(name) ?? []
  const known = holder && role(holder, to)
  return known && known.replace(/专员$/, '') + (kind ? ['资格', ' Qualification'][to] : '') + ['证', ' Certificate'][to]
}

export const certificate: Word = (name, to) => role(name, to) ?? scored(name.trim(), to) ?? held(name.trim(), to)
