import type { Area } from '../../api'

export const certificatesArea: Area = ({ guest }, { certificates }) => {
  guest.get('common/certcertification/searchCertInfoByCertId', ({ query: { certId, idCard }, caller }) => ({ certCertification: certificates.search(certId, idCard, caller) }))
  guest.get('common/certcertification/queryCertInfoByCertId', ({ query }) => ({ certCertification: certificates.find(query.certId) }))
}
