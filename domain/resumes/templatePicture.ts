/** Resumes of users that became samples have ids of their own, above all others: this one and their own number. */
export const publishedFrom = 1_000_000_000

/** Ids of templates in a school's dress: so many stand between one school and the next. */
export const perSchool = 1000

/** So many campuses there are: schools share the pictures of their templates. */
const dresses = 3

/** The path of a template's picture below the address of all files. */
export function templatePicture(tmplId: number) {
  // A user's own resume looks like no other.
  const schoolId = tmplId > publishedFrom ? 0 : Math.floor(tmplId / perSchool)
  return `template-${schoolId ? ((schoolId - 1) % dresses + 1) * perSchool + tmplId % perSchool : tmplId}.webp`
}

/** The same picture for where it is shown small. */
export const smallPicture = (path: string) => path.replace(/(?=\.webp$)/, '-small')
