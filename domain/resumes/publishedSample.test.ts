import type { OfferedResume } from '../records'
import { expect, it } from 'vitest'
import { publishedSample } from './publishedSample'
import { asResume, samples } from './samples'

it.each([
  [{ name: '李 明' }, '李明的作品', '大牛同学的作品'],
  [{ phone: '+86 138 1111 2222' }, '电话 13811112222，或 138-1111-2222', '电话 …，或 …'],
  [{ phone: '13811112222', email: 'li13811112222@qq.com' }, '138 1111 2222，li13811112222@qq.com', '…，…'],
  [{ phone: '(650) 555-1234' }, '电话 (650) 555-1234', '电话 …'],
  [{}, '在H&amp;M做陈列，毕业于Texas A&amp;M', '在某公司做陈列，毕业于某高校'],
  [{}, '-- 两年 - Q3 MAU，6-18岁 --', '-- 两年 - Q3 MAU，6-18岁 --'],
])('a sample of the user %j hides their identity in "%s"', (basics, honor, seen) => {
  const sample = samples.find(({ lang }) => !lang)!
  const practice = ['H&M', '3M', '618', '--'].map(companyName => ({ companyName }))
  const info = { education: [{ schoolName: 'Texas A&M', honor }], practice }
  const { resume, basic } = asResume({ ...sample, info, basic: basics })
  const offer = { name: '', job: '', industry: '', ifHideEduInfo: 1, ifHideJobInfo: 1 } as OfferedResume
  const { info: { education }, tags } = publishedSample(resume, basic, offer, [honor])
  expect([education![0].honor, tags]).toEqual([seen, [seen]])
})
