/*
 * Runs the change on an account text and an online resume's description, then compares both with
 * the expected texts. Each row lists the two texts before the change, then the two after it.
 */
import { createServer } from '@server/app'
import { expect, it } from 'vitest'
import { emptySource } from '../services/resumes/resumes'
import { change } from './856-advantages'

// In the third row, "1. 细心" splits into "1." and "细心". Only the second is in the summary, so a
// line "1." remains, which is dropped because it has no letter.
it.each([
  ['a sentence of the summary', '细心', '<p>细心，好学</p>', '', '<p>细心，好学</p>'],
  ['a sentence of the summary and another one', '守时。细心。', '<ul><li>好学，爱笑。</li><li>守时</li></ul>', '细心。', '<ul><li>好学，爱笑。</li><li>守时</li></ul>'],
  ['numbered sentences that the summary lists', '1. 细心\n2. 好学\n3. 守时', '<ol><li>细心</li><li>好学</li></ol>', '3. 守时', '<ol><li>细心</li><li>好学</li></ol>'],
  ['a sentence that includes one of the summary', '细心，守时。', '<ul><li>守时</li><li>好学。爱笑。</li></ul>', '细心，守时。', '<ul><li>好学。爱笑。</li></ul>'],
  ['words that only begin like those of the summary', '会Java。\n\n<b>C#</b>', '<p>会JavaScript，C</p>', '会Java。\n\n<b>C#</b>', '<p>会JavaScript，C</p>'],
  ['a sentence that is also part of a longer one', '守时，细心。', '<p>一直守时的人。</p><ul><li>守时</li></ul>', '守时，细心。', '<p>一直守时的人。</p>'],
  ['nothing that the summary has', '会 &lt;SQL&gt;\n细心', '<p>好学</p>', '会 &lt;SQL&gt;\n细心', '<p>好学</p>'],
])('each sentence is kept in one place if the account has %s', (_, personalAdvantage, description, shortened, summary) => {
  const { services } = createServer()
  const { resumes, users } = services
  const user = users.create({ tel: '13900000000', personalAdvantage })
  // `ifOnline: 1` is required, as the change only looks at online resumes.
  const online = resumes.create(user, { ...emptySource(0), info: { personal: [{ description }] } }, { ifOnline: 1 })
  change(services)
  // The second run must leave the result of the first as it is.
  change(services)
  expect(users.get(user.id)!.personalAdvantage).toBe(shortened)
  expect(resumes.whole(online).info[0].personal[0].description).toBe(summary)
})
