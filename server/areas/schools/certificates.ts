import type { Area } from '../../api'

/** Pasted with a space, or typed in small letters, it is the same. */
const number = (typed: string) => typed.trim().toUpperCase()

export const certificatesArea: Area = ({ guest }, { certificates }) => {
  for (const ask of [guest.get, guest.post]) {
    ask('common/certcertification/searchCertInfoByCertId', ({ body: { certId, idCard }, caller }) =>
      ({ certCertification: certificates.search(number(certId), idCard.trim(), caller) }))
  }
  guest.get('common/certcertification/queryCertInfoByCertId', ({ query, caller }) =>
    ({ certCertification: certificates.show(number(query.certId), caller) }))
}
