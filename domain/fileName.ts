/** The text without what a file name may not hold, halves of characters included. */
export function fileName(text: string) {
  // eslint-disable-next-line no-control-regex
  return text.slice(0, 120).replace(/[\\/:*?"<>|\u0000-\u001F\p{Surrogate}]/gu, '_').replace(/^\.+/, '').trim() || '未命名'
}
