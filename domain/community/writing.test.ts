/*
 * Tries the length limits of posts, questions and profiles with emoji, which take two UTF-16 units
 * each.
 */
import { expect, it } from 'vitest'
import { profileFault } from '../people/communityProfile'
import { communityQuestionFault, longestTitle, postFault } from './writing'

it('emoji count as one character in the length limits', () => {
  // 49 characters and an emoji: 50 characters, though `length` says 51. One more character must
  // fail.
  const title = `${'秋'.repeat(longestTitle - 1)}🎉`
  expect(postFault({ title, content: `<p>${'今年秋天的校园招聘'.repeat(3)}</p>`, from: 1 })).toBeUndefined()
  expect(postFault({ title: `${title}招`, content: '', from: 1 })).toBe('标题最多50字')
  expect(communityQuestionFault({ question: '🎉'.repeat(100), questionDesc: '' })).toBeUndefined()
  expect(profileFault({ introduction: '🎉'.repeat(25) })).toBeUndefined()
})
