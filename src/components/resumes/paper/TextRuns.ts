/*
 * Renders each run as accented text, wrapped in a link or, if it only has formatting, in a span
 * with a class for each form.
 */
import type { Run } from '@domain/resumes/paper/tree'
import type { FunctionalComponent } from 'vue'
import { h } from 'vue'
import { AccentedText } from './accented'
import { useLinks } from './links'

const forms = ['strong', 'italic', 'underline', 'strike', 'hint'] as const

/** Pieces of text, each with its own formatting. */
export const TextRuns: FunctionalComponent<{ runs: Run[] }> = ({ runs }) => {
  const linkTo = useLinks()
  return runs.map((run) => {
    const names = forms.filter(form => run[form]).map(form => form === 'strong' ? 'title-font-weight' : form)
    const words = h(AccentedText, { text: run.text })
    // Only link text made up entirely of these characters gets `address`: `a.com/x` does, `my
    // site` doesn't because of its space.
    return run.link
      ? h('a', { ...linkTo(run.link), class: [...names, /^[\w.@:/?=&%~#+-]+$/.test(run.text) && 'address'] }, words)
      : names.length ? h('span', { class: names }, words) : words
  })
}
TextRuns.props = ['runs']
