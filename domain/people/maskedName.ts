/** A name of which others only see the first and last character: "王***明". */
export function maskedName(name?: string | null) {
  const letters = [...name ?? '']
  return letters.length < 2 ? letters.join('') : `${letters[0]}***${letters.at(-1)}`
}
