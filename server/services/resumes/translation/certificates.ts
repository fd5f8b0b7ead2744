import type { Translate } from './words'
import { translateRole } from './jobs'

/** Exams with a score: 英语六级（563分） as CET-6: 563, and back. */
const translateExamScore: Translate = (name, to) => {
  const [, exam, score] = /^(.*[^\s:：（(\d])[\s:：（(]*(\d{3})分?[）)]?$/.exec(name) ?? []
  const translation = exam && translateRole(exam, to)
  return translation && (to ? `${translation}: ${score}` : `${translation}（${score}分）`)
}

/** Certificates of a job: 导游证 as Tour Guide Certificate, and back. */
const translateJobCertificate: Translate = (name, to) => {
  const [, holder, kind] = (to
    ? /^(.+?)((?:执业|职业|从业|资格)*)证书?$/
    : /^(.+?)( Qualification)? Certificate$/).exec(name) ?? []
  const translation = holder && translateRole(holder, to)
  return translation && translation.replace(/专员$/, '') + (kind ? ['资格', ' Qualification'][to] : '') + ['证', ' Certificate'][to]
}

/** Translates certificates, exams and awards. */
export const translateCertificate: Translate = (name, to) =>
  translateRole(name, to) ?? translateExamScore(name.trim(), to) ?? translateJobCertificate(name.trim(), to)
