/** Sample texts are written with "## " before a heading and "- " before an entry of a list. */
export const html = (text: string) => text.trim()
  .replace(/^(?!- |## )(.+)$/gm, '<p>$1</p>')
  .replace(/^## (.+)$/gm, '<h3>$1</h3>')
  .replace(/^- (.+)$/gm, '<li>$1</li>')
  .replace(/(?:<li>.+<\/li>\n?)+/g, '<ul>$&</ul>')
  .replace(/\n/g, '')
