import { leadsFor } from '../../career/leads'
import { asked } from '../asked'
import { unfounded } from '../unfounded'

export const jobLeads = asked({
  rules: leadsFor,
  suits: (_, ruled) => ruled.length > 0,
  task: `求职者的目标是facts里的专业、行业和职位。leads是另外几个值得看看的职位。给每一个写reason：一句话，三十到六十字，说给求职者听，讲清它和目标有什么关系、日常做什么。
按leads的顺序，一个不少。原来的reason属实，可以改好。`,
  given: ({ major, industry, job }, leads) => ({
    major,
    industry,
    job,
    leads: leads.map(({ name, reason }) => ({ name, reason })),
  }),
  // A reason that claims too much makes place for the one of the rules.
  claims: () => [],
  form: { reasons: ['text'] },
  written({ reasons }, leads, goal) {
    // Their ids aren't numbers that a reason may tell.
    const facts = JSON.stringify([goal, leads.map(({ name, reason }) => [name, reason])])
    return reasons.length === leads.length
      ? leads.map((lead, index) => unfounded(reasons[index], facts).length ? lead : { ...lead, reason: reasons[index] })
      : undefined
  },
})
