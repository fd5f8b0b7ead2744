/** The rows of a table whose first line names the columns. */
export function rows<Row>(text: string): Row[] {
  const [head, ...lines] = text.trim().split('\n')
  const names = head.split('\t')
  return lines.map(line => Object.fromEntries(line.split('\t').map((value, column) => [names[column], value])) as Row)
}
