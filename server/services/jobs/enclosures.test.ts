/*
 * Checks that a resume printed for an employer shows the contacts that its owner hides elsewhere,
 * while the stored setting stays as it was.
 */
import { createServices } from '@server/services'
import { expect, it, vi } from 'vitest'
import { online } from '../../../tests/onlineResume'

it('employers read how to reach an applicant, though links hide it', async () => {
  const services = createServices()
  const { enclosures, printer, resumes, users } = services
  const user = users.create({ tel: '13800000000' })
  online()(services, user)
  const { onlineCvId } = users.get(user.id)!
  resumes.records.update(onlineCvId, { ifHideInfo: 1 })
  const pdf = vi.spyOn(printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  await enclosures.print(onlineCvId, user)
  // The copy for the printer has the flag cleared, the stored resume keeps it.
  expect(pdf.mock.calls[0][0].resume.ifHideInfo).toBe(0)
  expect(resumes.records.get(onlineCvId)!.ifHideInfo).toBe(1)
})
