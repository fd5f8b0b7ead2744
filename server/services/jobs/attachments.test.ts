/*
 * Runs attachments against the services from createServices, and checks which job preferences,
 * contact settings and resumes end up in a mail. Where a resume is printed, a spy stands in for
 * the PDF printer, so the assertions read the data handed to it instead of a document. The last
 * test prints nothing: it follows the default attachments while resumes are replaced and deleted.
 */
import { findSample } from '@domain/resumes/samples'
import { createServices } from '@server/services'
import { expect, it, vi } from 'vitest'
import { withOnlineResume } from '../../../tests/onlineResume'

it('employers see an applicant\'s contacts even if shared links hide them', async () => {
  const services = createServices()
  const { attachments, printer, resumes, users } = services
  const user = users.create({ tel: '13800000000' })
  withOnlineResume()(services, user)
  const { onlineCvId } = users.get(user.id)!
  resumes.records.update(onlineCvId, { ifHideInfo: 1 })
  const pdf = vi.spyOn(printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  await attachments.print(onlineCvId, user)
  expect(pdf.mock.calls[0][0].resume.ifHideInfo).toBe(0)
  // print changes a copy, so the stored setting still hides the contacts on shared links.
  expect(resumes.records.get(onlineCvId)!.ifHideInfo).toBe(1)
})

/**
 * Unit 4 makes the lowest salary count in thousands, the scale to which expected salaries are
 * converted.
 */
const offer = (jobThree: string, workCity: string, salaryMoneyLowest: number, jobType: 1 | 2 | 4 = 1) =>
  ({ jobThree, jobType, workCity, salaryMoneyLowest, compensationUnit: 4 as const })

// A preference is blanked if one offer conflicts with it. Pay conflicts if its upper limit is at
// most the offered minimum: "8000-10000元" gives 10, which is below 13, but "1.5万" gives 15 and
// stays. "14薪" is dropped before the last number is read, and "面议" yields NaN, which never
// compares as lower.
it.each([
  ['护士 杭州 5K-6K', [offer('护士', '杭州', 5)], '护士 杭州 5K-6K'],
  ['护士 杭州 5K-6K', [offer('护士', '杭州', 5), offer('护士', '宁波', 5)], '护士 5K-6K'],
  ['护士 杭州 5K-6K', [offer('护士', '杭州', 5), offer('数据分析师', '杭州', 5)], '杭州 5K-6K'],
  ['会计、护士 杭州 5K-6K', [offer('护士', '杭州', 5)], '会计、护士 杭州 5K-6K'],
  ['斜杠青年 杭州 5K-6K', [offer('护士', '杭州', 5)], '斜杠青年 杭州 5K-6K'],
  ['Nurse Hangzhou 5-6K', [offer('护士', '杭州', 5)], 'Nurse Hangzhou 5-6K'],
  ['护士 杭州 5K-6K', [offer('护士', '杭州', 6)], '护士 杭州'],
  ['护士 杭州 8000-10000元', [offer('护士', '杭州', 13)], '护士 杭州'],
  ['护士 杭州 6500-7500', [offer('护士', '杭州', 13)], '护士 杭州'],
  ['护士 杭州 20K-30K·14薪', [offer('护士', '杭州', 20)], '护士 杭州 20K-30K·14薪'],
  ['护士 杭州 1.5万', [offer('护士', '杭州', 13)], '护士 杭州 1.5万'],
  ['护士 杭州 面议', [offer('护士', '杭州', 13)], '护士 杭州 面议'],
  ['护士 杭州 面议 全职', [offer('护士', '杭州', 5, 4)], '护士 杭州 面议 全职'],
  ['护士 杭州 面议 全职', [offer('护士', '杭州', 5, 2)], '护士 杭州 面议'],
  ['护士 杭州 面议 4天', [offer('护士', '杭州', 5, 2)], '护士 杭州 面议 4天'],
])('with the preferences %s, employers who offer %j see "%s"', async (preferences, offers, read) => {
  const { attachments, printer, resumes, users } = createServices()
  const user = users.create({ tel: '13800000000' })
  const [expectJob, targetCityName, expectSalary, other] = preferences.split(' ')
  // Without an applyStatus, the kind of job is not compared, so "4天" survives an offer of type 2.
  const more = other === '全职' ? { applyStatus: 1 } : { onceAWeek: other }
  const wanted = { expectJob, targetCityName, expectSalary, ...more }
  const { id: cvId } = resumes.create(user, { ...findSample(785)!, basic: wanted })
  const pdf = vi.spyOn(printer, 'pdf').mockResolvedValue(Buffer.from('%PDF'))
  await attachments.pack(user, [{ cvId }], offers)
  const { basic } = pdf.mock.calls[0][0]
  const shown = [basic.expectJob, basic.targetCityName, basic.expectSalary, basic.applyStatus && '全职', basic.onceAWeek]
  expect(shown.filter(Boolean).join(' ')).toBe(read)
})

it('the new online resume replaces a former or deleted one among the default attachments', () => {
  const services = createServices()
  const { attachments, files, onlineResumes, resumes, users } = services
  const { id } = users.create({ tel: '13800000000' })
  withOnlineResume()(services, users.get(id))
  // Reads the user anew each time, because putOnline changes the onlineCvId on which the defaults
  // depend.
  const user = () => users.get(id)!
  // With an empty name, add falls back to the file's own name without its extension.
  const file = attachments.add(user(), files.save(Buffer.from('%PDF'), '作品集.pdf', user()).url, '')
  attachments.choose(user(), [...attachments.of(user()).defaultList, file])
  const sentAgain = (cvId: number) => {
    const { url } = files.save(Buffer.from('%PDF'), '简历.pdf', user(), { cvId })
    return attachments.resumeIn(url, user())
  }
  for (const deleted of [false, true]) {
    const { onlineCvId: cvId } = user()
    // A delFlag of 0 means deleted.
    if (deleted)
      resumes.records.update(user().onlineCvId, { delFlag: 0 })
    const next = resumes.create(user(), findSample(785)!)
    onlineResumes.putOnline(next, user())
    expect(attachments.of(user()).defaultList).toMatchObject([{ cvId: next.id, name: '在线简历' }, { name: '作品集' }])
    // Sending a mail again attaches the same resume, if it still exists.
    expect(sentAgain(cvId)).toBe(deleted ? next.id : cvId)
  }

  const other = resumes.create(user(), findSample(785)!)
  attachments.choose(user(), [{ cvId: other.id }, file])
  expect(attachments.of(user()).defaultList).toMatchObject([{ cvId: other.id }, { name: '作品集' }])
  resumes.records.update(other.id, { delFlag: 0 })
  // The resume was deleted. Only the PDF file that was sent still exists.
  expect(sentAgain(other.id)).toBeUndefined()
  // The stored choice had a resume and none remains, so the online resume is put first.
  expect(attachments.of(user()).defaultList).toMatchObject([{ name: '在线简历' }, { name: '作品集' }])
})
