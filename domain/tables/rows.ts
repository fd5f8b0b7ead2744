/** The rows of a table whose first line names the columns. */
export function parseTable<Row>(text: string): Row[] {
  const [head, ...lines] = text.trim().split('\n')
  const names = head.split('\t')
  return lines.map(line => Object.fromEntries(line.split('\t').map((value, column) => [names[column], value])) as Row)
}

/** Groups rows by a column, in the order in which its values first occur. */
export function groupBy<Row, Column extends keyof Row>(rows: readonly Row[], column: Column): [Row[Column], Row[]][] {
  const groups = new Map<Row[Column], Row[]>()
  for (const row of rows) {
    const group = groups.get(row[column])
    if (group)
      group.push(row)
    else
      groups.set(row[column], [row])
  }
  return [...groups]
}
