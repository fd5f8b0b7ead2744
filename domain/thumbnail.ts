/**
 * The path of a picture as chat apps show it beside a link: small, and no SVG. `company/7` stands for a company without
 * a logo, `tutor/7` for a tutor.
 */
export const thumbnailOf = (path: string) => `thumbnail/${path}.jpg`

/** The address of a picture as chat apps take it: none of them draws SVG, as samples have. */
export const drawable = (address: string) =>
  address.replace(/(?:\/file)?\/images\/(.+\.svg)$/, (_, path) => `/file/images/${thumbnailOf(path)}`)
