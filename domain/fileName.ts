/** The text without what a file name may not hold. */
export function fileName(text: string) {
  // eslint-disable-next-line no-control-regex
  return text.replace(/[\\/:*?"<>|\u0000-\u001F]/g, '_').replace(/^\.+/, '').trim().slice(0, 120) || '未命名'
}
