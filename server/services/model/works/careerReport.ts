import { writeReport } from '../../career/report/writer'
import { asked } from '../asked'

/** Scores, demands and dates are worked out by the rules. What is said about them can be a model's. */
export const careerReport = asked({
  rules: writeReport,
  task: `改写职业规划报告的几个部分，让它读起来像一位认真看过简历的老师说给本人听。parts里有几个部分就回答几个，顺序不变；每部分的items有几条就回答几条。
引号里的话、数字和日期都不变，不添别的事，不安慰，不夸大。没有text的部分，text写“-”。`,
  given: (
    { job, industry, goalMajor, schooling, experiences, skills, certificates, reason, effort },
    { content },
  ) => ({
    job,
    industry,
    goalMajor,
    schooling,
    experiences,
    skills,
    certificates,
    reason,
    effort,
    parts: content.parts,
  }),
  form: { parts: [{ text: 'text', items: ['text'] }] },
  written({ parts }, ruled) {
    const before = ruled.content.parts
    const isWhole
      = parts.length === before.length && before.every((part, index) => part.items.length === parts[index].items.length)
    const content = {
      ...ruled.content,
      parts: before.map((part, index) => ({
        ...part,
        text: part.text && parts[index].text,
        items: parts[index].items,
      })),
    }
    return isWhole ? { ...ruled, content } : undefined
  },
})
