import type { Step } from '.'

/** What was handed in by links that went with their teacher or school goes, too, as it does by now. */
export const change: Step = ({ resumeLinks }) => {
  const links = new Set(resumeLinks.handedIn.find().map(({ shareLinkId }) => shareLinkId))
  links.forEach(id => resumeLinks.records.get(id) || resumeLinks.close(id))
}
