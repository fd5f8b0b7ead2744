/*
 * Checks how a resume gets the title that others see, and how a text becomes a valid file name.
 */
import { expect, it } from 'vitest'
import { fileName, resumeTitle } from './fileName'

it('file names are valid, and can be encoded in URLs', () => {
  expect(fileName('../a/b: c?')).toBe('_a_b_ c_')
  expect(fileName(' ')).toBe('未命名')
  // 119 characters and an emoji of two code units make 121, so the cut at 120 splits the emoji,
  // and its remaining half becomes `_`.
  expect(encodeURIComponent(fileName(`${'长'.repeat(119)}😀`))).toMatch(/%E9%95%BF_$/)
})

it('a resume without a meaningful name is named after its owner outside the app', () => {
  const title = (resumeName: string, lang: 0 | 1, name: string) => resumeTitle({ resumeName, lang }, { name })
  expect([title('产品实习', 0, '林晓'), title('未命名的简历', 0, '林晓'), title('未命名的简历', 1, 'Lin Xiao'), title('未命名的简历', 0, '')])
    .toEqual(['产品实习', '林晓的简历', 'Resume of Lin Xiao', '未命名的简历'])
  // The tutor's note is removed before the name is judged.
  expect(['简历', '我的简历最新版(2)', 'resume_2', '会计简历', '会计简历（导师修改）（英文）'].map(name => title(name, 0, '林晓')))
    .toEqual(['林晓的简历', '林晓的简历', '林晓的简历', '会计简历', '会计简历（英文）'])
  expect(['新建 Microsoft Word 文档 (2)', '文字文稿1', '1', '新建筑设计'].map(name => title(name, 0, '林晓')))
    .toEqual(['林晓的简历', '林晓的简历', '林晓的简历', '新建筑设计'])
})
