import type { tests } from '@domain/personality/tests'
import { WEIXIN_SHARE_HOST } from '../config'
import { questionPicture } from '../questions/share'

/** Brings friends to a test. What it said of somebody is theirs alone. */
export function sharedTest({ title: name, testType }: typeof tests[1]) {
  const title = `快来体验${name}AI增强版`
  const url = `${WEIXIN_SHARE_HOST}/pages/personality/info?testType=${testType}`
  return { title, text: title, url, picture: questionPicture }
}
