/** A name as those may see it who needn't know who it is: "王***明". */
export function maskedName(name?: string | null) {
  const letters = [...name ?? '']
  return letters.length < 2 ? letters.join('') : `${letters[0]}***${letters.at(-1)}`
}
