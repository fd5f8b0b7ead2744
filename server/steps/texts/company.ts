import { companySizes, financingStages } from '@domain/jobs/positions'

/** The parts of a line between " | ". */
export const fields = (line: string) => line.split('|').map(field => field.trim())

/** An employer's own mail address, as in `HR <jobs@firm.cn>`. One word stands for an address that leads nowhere. */
export const mailOf = (box: string, mail: string) => /[^\s<>]+@[^\s<>]+/.exec(mail)?.[0] ?? `${box}@${mail}.example`

/** A company as sample texts begin with it: a line of facts, then what it says of itself. */
export function companyIn(head: string) {
  const [line, companyIntroduction = ''] = head.trim().split('\n')
  const [companyNickName, companyName, industryName, city, size, stage, mail, type] = fields(line)
  const facts = {
    companyName,
    companyNickName,
    industryName,
    city,
    companySize: companySizes.indexOf(size),
    financingStage: financingStages.indexOf(stage),
    companyIntroduction,
  }
  return { facts, mail, type }
}
