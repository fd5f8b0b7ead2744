/** So many crests and campuses there are: schools share the pictures of their templates. */
const dresses = 12

/** The path of a template's picture below the address of all files. */
export function templatePicture(tmplId: number) {
  const schoolId = Math.floor(tmplId / 1000)
  return `template-${schoolId ? ((schoolId - 1) % dresses + 1) * 1000 + tmplId % 1000 : tmplId}.webp`
}
