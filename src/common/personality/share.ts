/*
 * Puts together the title, text, link and picture for sharing a test. The link names the test by
 * `testType`, and the title doubles as the text.
 */
import type { tests } from '@domain/personality/tests'
import { testShareText } from '@domain/personality/tests'
import { WEIXIN_SHARE_HOST } from '../config'
import { questionPicture } from '../questions/share'

/** A link to a test, without the user's result. */
export function sharedTest(test: typeof tests[1]) {
  const title = testShareText(test)
  const url = `${WEIXIN_SHARE_HOST}/pages/personality/info?testType=${test.testType}`
  return { title, text: title, url, picture: questionPicture }
}
