/*
 * Answers certificate lookups by guests, with ids put in upper case first; the search with an id
 * card number accepts both GET and POST.
 */
import type { Area } from '../../api'

export const certificatesArea: Area = ({ guest }, { certificates }) => {
  for (const ask of [guest.get, guest.post]) {
    ask('common/certcertification/searchCertInfoByCertId', ({ body: { certId, idCard }, caller }) =>
      ({ certCertification: certificates.search(certId.toUpperCase(), idCard, caller) }))
  }
  guest.get('common/certcertification/queryCertInfoByCertId', ({ query, caller }) =>
    ({ certCertification: certificates.show(query.certId.toUpperCase(), caller) }))
}
