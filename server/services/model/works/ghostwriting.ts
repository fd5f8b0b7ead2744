import { escapeHtml, plainLines } from '@domain/richText'
import { ghostwrite } from '../../writing/ghostwriter'
import { asked } from '../asked'
import { unproven } from '../unfounded'

export const ghostwriting = asked({
  rules: ghostwrite,
  // In English any word may be a name.
  suits: ({ inEnglish }) => !inEnglish,
  task: `给简历里的一段经历写描述，三到八条，每条一句，动词开头，不用“我”。told是求职者自己说的，每一点都要写进去，事实和数字不变。
draft是按规则写的初稿，可以改好、改顺。只有求职者知道的细节用【】留空，例如【具体结果】。`,
  given: ({ inEnglish, ...facts }, ruled) => ({ ...facts, draft: plainLines(ruled) }),
  form: { lines: ['text'] },
  claims: unproven,
  written: ({ lines }) =>
    lines.length && lines.length <= 12
      ? `<ul>${lines.map(line => `<li>${escapeHtml(line)}</li>`).join('')}</ul>`
      : undefined,
})
