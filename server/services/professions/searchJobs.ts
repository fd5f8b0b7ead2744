import { jobs } from '@domain/tables/jobs'
import { jobsByWord, jobsMeant, searchKey } from './jobsMeant'

/** Whether a job title contains this word: 土木工程师 doesn't contain 木工, nor 自动化工程师 化工. */
export const containsWord = (name: string, word: string) =>
  (word.endsWith('工') ? name.replaceAll('工程', '') : name).includes(word)

/**
 * Suggestions while the user types: the jobs that the text means, those with the text in their title, and those with a
 * name that begins with the text.
 */
export function searchJobs(text: string, limit = 50) {
  const key = searchKey(text)
  if (!key)
    return []
  const containing = jobs
    .filter(({ nameThree }) => containsWord(searchKey(nameThree), key))
    .sort((a, b) => searchKey(a.nameThree).indexOf(key) - searchKey(b.nameThree).indexOf(key))
  const beginning = [...jobsByWord()].filter(([word]) => word.startsWith(key)).flatMap(([, jobs]) => jobs)
  return [...new Set([...jobsMeant(text), ...containing, ...beginning])].slice(0, limit)
}
