import type { Step } from '.'

/** What somebody's work has changed stands on the slide with all else that they have done. */
export const change: Step = ({ store }) =>
  store.run(`
    update "careerReport"
    set data = json_insert(data, '$.written.content.talk.done[#]', data -> '$.written.content.talk.change')
    where data ->> '$.written.content.talk.change.text' is not null
  `)
