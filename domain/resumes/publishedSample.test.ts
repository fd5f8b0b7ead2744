import type { OfferedResume } from '../records'
import { expect, it } from 'vitest'
import { publishedSample } from './publishedSample'
import { asResume, samples } from './samples'

it.each([
  ['李 明', '李明的作品', '大牛同学的作品'],
  ['李明', '电话 13811112222，或 138-1111-2222', '电话 …，或 …'],
  ['李明', '在H&amp;M做陈列，毕业于Texas A&amp;M', '在某公司做陈列，毕业于某高校'],
  ['李明', '-- 两年 - 三家店 --', '-- 两年 - 三家店 --'],
])('%s, whose sample says "%s", is known to nobody by it', (name, honor, seen) => {
  const sample = samples.find(({ lang }) => !lang)!
  const info = { education: [{ schoolName: 'Texas A&M', honor }], practice: [{ companyName: 'H&M' }, { companyName: '--' }] }
  const { resume, basic } = asResume({ ...sample, info, basic: { name, phone: '+86 138 1111 2222' } })
  const offer = { name: '', job: '', industry: '', ifHideEduInfo: 1, ifHideJobInfo: 1 } as OfferedResume
  expect(publishedSample(resume, basic, offer).info.education![0].honor).toBe(seen)
})
