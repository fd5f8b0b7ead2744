/** What the id in a link may have been: many phones leave out a hyphen at its end. */
export const linkIds = (id: string) => [id, `${id}-`, `${id}_`]
