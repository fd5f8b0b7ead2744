import type { Services } from '../../services'
import { companySizes, financingStages } from '@domain/jobs/positions'

/** The parts of a line between " | ". */
export const fields = (line: string) => line.split('|').map(field => field.trim())

/** What would be misread isn't taken over: whoever wrote it mends the line. */
export const misread = (word: string, wanted: string, line: string) =>
  new Error(`"${word}" must be ${wanted}, in this line: ${line}`)

/** The code of a word in a line. */
export function codeIn(line: string, names: string[], word = '') {
  const code = ['', '不限'].includes(word) ? 0 : names.indexOf(word)
  if (code < 0)
    throw misread(word, `one of ${names.filter(Boolean).join(', ')}`, line)
  return code
}

/** An employer's own mail address, as in `HR <jobs@firm.cn>`. One word stands for an address that leads nowhere. */
export const mailOf = (box: string, mail: string) => /[^\s<>]+@[^\s<>]+/.exec(mail)?.[0] ?? `${box}@${mail}.example`

/** A company as sample texts begin with it: a line of facts, then what it says of itself. */
export function companyIn(head: string) {
  const [line, ...introduction] = head.trim().split('\n')
  const [companyNickName, companyName, industryName, city, size, stage, mail, type] = fields(line)
  const facts = {
    companyName,
    companyNickName,
    industryName,
    city,
    companySize: codeIn(line, companySizes, size),
    financingStage: codeIn(line, financingStages, stage),
    companyIntroduction: introduction.join('\n'),
  }
  return { facts, mail, type }
}

/** The company that a text begins with. A known one needs only its short name, and `companyName` is what follows. */
export function companyOf({ jobs: { companies } }: Services, head: string) {
  const { facts, mail, type } = companyIn(head)
  const { companyNickName, companyName } = facts
  const isWhole = facts.industryName !== undefined
  // Somebody else may have the same short name, such as a sample.
  const known = companies.first({ companyNickName, ...isWhole && { companyName } }, { latestFirst: true })
  if (!known && !isWhole)
    throw misread(companyNickName, 'a company from above, or have its whole line', head.split('\n')[0])
  const { id } = !known
    ? companies.insert({ ...facts, companyLogo: '' })
    : isWhole ? companies.update(known.id, facts) : known
  return { id, companyName, mail, type }
}
