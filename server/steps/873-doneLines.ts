import type { Step } from '.'

/** Career reports stored the best result of the user's work in `change`. Adds it to `done`, the list on the slides. */
export const change: Step = ({ store }) =>
  store.run(`
    update "careerReport"
    set data = json_insert(data, '$.written.content.talk.done[#]', data -> '$.written.content.talk.change')
    where data ->> '$.written.content.talk.change.text' is not null
  `)
