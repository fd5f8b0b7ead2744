/** Resumes of users that became samples have ids of their own, above all others: this one and their own number. */
export const publishedFrom = 1_000_000_000

/** Ids of templates in a school's dress: so many stand between one school and the next. */
export const perSchool = 1000

/** The path of a template's picture below the address of all files. */
export const templatePicture = (tmplId: number) => `template-${tmplId}.webp`

/** The same picture for where it is shown small. */
export const smallPicture = (path: string) => path.replace(/(?=\.webp$)/, '-small')
