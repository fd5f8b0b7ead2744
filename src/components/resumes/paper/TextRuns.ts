import type { Run } from '@domain/resumes/paper/tree'
import type { FunctionalComponent } from 'vue'
import { h } from 'vue'
import { useLinks } from './links'

const forms = ['strong', 'italic', 'underline', 'strike', 'hint'] as const

/** Pieces of text, each in its own form. */
export const TextRuns: FunctionalComponent<{ runs: Run[] }> = ({ runs }) => {
  const linkTo = useLinks()
  return runs.map((run) => {
    const names = forms.filter(form => run[form]).map(form => form === 'strong' ? 'title-font-weight' : form)
    return run.link
      ? h('a', { ...linkTo(run.link), class: [...names, /^[\w.@:/?=&%~#+-]+$/.test(run.text) && 'address'] }, run.text)
      : names.length ? h('span', { class: names }, run.text) : run.text
  })
}
TextRuns.props = ['runs']
