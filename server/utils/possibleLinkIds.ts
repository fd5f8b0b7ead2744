/** The ids that a link may have meant: many phones drop a `-` or `_` at the end of a link. */
export const possibleLinkIds = (id: string) => [id, `${id}-`, `${id}_`]
