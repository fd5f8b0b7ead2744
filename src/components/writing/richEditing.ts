import { cleanHtml } from '@domain/richText'
import Quill, { Delta } from 'quill'
import { AlignStyle } from 'quill/formats/align'
import { message } from '@/platform/dialogs'
import 'quill/dist/quill.core.css'

/**
 * Creates the Quill editor for `RichEditor`, which imports this file on demand. `addPictures` is called with pasted and
 * dropped pictures.
 */
export function startEditing(place: HTMLElement, placeholder: string, addPictures?: (files: File[]) => unknown) {
  Quill.register({ 'formats/align': AlignStyle }, true)
  const quill = new Quill(place, {
    placeholder,
    formats: [
      'bold',
      'italic',
      'underline',
      'strike',
      'link',
      'list',
      'indent',
      'align',
      ...(addPictures ? ['header', 'image'] : []),
    ],
    modules: {
      toolbar: false,
      history: { delay: 800 },
      // Without these shortcuts, Tab moves to the next control, as in every other field.
      keyboard: {
        bindings: Object.fromEntries(
          ['tab', 'remove tab', 'indent', 'outdent', 'indent code-block', 'outdent code-block'].map(name => [name, null]),
        ),
      },
      uploader: { handler: (_range: unknown, files: File[]) => addPictures?.(files) },
    },
  })
  // Pictures on other sites would be removed when the text is saved.
  quill.clipboard.addMatcher('img', (picture, delta) => {
    if (!addPictures || cleanHtml((picture as Element).outerHTML, { pictures: true }))
      return delta
    message('粘贴的图片不会保存，请用图片按钮添加')
    return new Delta()
  })
  quill.root.setAttribute('aria-label', placeholder)
  quill.root.setAttribute('role', 'textbox')
  // Without this attribute, a browser that translates the page would replace the user's text.
  quill.root.setAttribute('translate', 'no')
  quill.root.classList.add('rich')
  // Quill notices text only at the end of an IME composition. Until then, this class hides the placeholder.
  for (const event of ['compositionstart', 'compositionend'])
    quill.root.addEventListener(event, () => place.classList.toggle('composing', event === 'compositionstart'))
  return quill
}

/** Replaces the whole contents; the user can undo it. */
export function write(quill: Quill, html: string) {
  quill.setContents(quill.clipboard.convert({ html: `${cleanHtml(html, { pictures: true })}<p><br></p>` }), 'api')
}

/** Inserts a picture at the caret, on a line of its own. */
export function addPicture(quill: Quill, address: string) {
  const { index } = quill.getSelection(true)
  quill.insertEmbed(index, 'image', address, 'user')
  quill.insertText(index + 1, '\n', 'user')
  quill.setSelection(index + 2, 'silent')
}

const widths = { 小图: '40%', 中图: '70%', 大图: '' }
/** The menu for a picture in the text. */
export const pictureChoices = [...Object.keys(widths), '移除图片']

export function changePicture(quill: Quill, picture: HTMLElement, choice: string) {
  const blot = Quill.find(picture)
  if (!blot || blot instanceof Quill)
    return
  const index = quill.getIndex(blot)
  if (choice in widths)
    quill.formatText(index, 1, 'width', widths[choice as keyof typeof widths], 'user')
  else
    quill.deleteText(index, 1, 'user')
}

/** The content as standard HTML. Quill itself uses <ol> for all lists, and draws the bullets. */
export function read(quill: Quill) {
  if (!quill.getText().trim() && !quill.root.querySelector('img'))
    return ''
  const page = quill.root.cloneNode(true) as HTMLElement
  page.querySelectorAll('.ql-ui').forEach(mark => mark.remove())
  for (const list of page.querySelectorAll('ol')) {
    let part: HTMLElement | undefined
    for (const entry of [...list.children] as HTMLElement[]) {
      const kind = entry.dataset.list === 'bullet' ? 'ul' : 'ol'
      if (part?.localName !== kind)
        list.before(part = document.createElement(kind))
      entry.removeAttribute('data-list')
      part.append(entry)
    }
    list.remove()
  }
  return page.innerHTML
}
