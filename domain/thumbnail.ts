/** The path of a small JPEG for link previews. `company/7` is for a company without a logo, `tutor/7` for a tutor. */
export const thumbnailOf = (path: string) => `thumbnail/${path}.jpg`

/** The address of a picture that chat apps can show. They don't support SVG, which sample pictures use. */
export const previewPicture = (address: string) =>
  address.replace(/(?:\/file)?\/images\/(.+\.svg)$/, (_, path) => `/file/images/${thumbnailOf(path)}`)
