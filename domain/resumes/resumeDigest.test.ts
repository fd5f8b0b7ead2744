/*
 * Checks the exact text that `resumeDigest` builds from partial resumes.
 */
import { expect, it } from 'vitest'
import { resumeDigest } from './resumeDigest'

// Sections follow the order of `parts`, not of `info`: the summary precedes the certificate. Only
// several entries are numbered.
it.each([
  ['', {}],
  ['我的教育经历：毕业于：北京大学,专业：法学,在校期间：国家奖学金两次;', { education: [{ schoolName: '北京大学', specialtyName: '法学', honor: '<p>国家奖学金&NBSP;\n两次</p>' }] }],
  ['我的工作经历：第1段工作经历，就职于：甲公司,职位：编辑,第2段工作经历，就职于：乙公司,', { practice: [{ companyName: '甲公司', jobName: '编辑' }, { companyName: '乙公司' }] }],
  ['我的个人总结：踏实;我的证书：英语六级;', { cert: [{ cert: '英语六级' }, { cert: '' }], personal: [{ description: '踏 实' }] }],
])('%s', (digest, info) => expect(resumeDigest(info as any)).toBe(digest))
