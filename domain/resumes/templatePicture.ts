/** Added to the id of an `OfferedResume` to get the template id of the published sample. */
export const publishedIdOffset = 1_000_000_000

/** The ids of a school's university templates begin at `schoolId * templateIdsPerSchool`. */
export const templateIdsPerSchool = 1000

/** The path of a template's picture, relative to the base URL for files. */
export const templatePicture = (tmplId: number) => `template-${tmplId}.webp`

/** The path of the small version of a template's picture. */
export const smallPicture = (path: string) => path.replace(/(?=\.webp$)/, '-small')
