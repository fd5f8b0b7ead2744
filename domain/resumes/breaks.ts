import type { SectionItem } from '../records'

/** Some write down as a job why they had none. */
export const isBreak = ({ companyName = '', jobName = '' }: Partial<SectionItem>) =>
  /照顾[家孩老父母]|带孩子|全职(?:妈妈|爸爸|太太|主妇|在家)|育儿|备考|待业|休养|career break/i.test(jobName || companyName)
