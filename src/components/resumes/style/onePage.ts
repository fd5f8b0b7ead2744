import type { Resume } from '@domain/records'
import type { ShallowRef } from 'vue'
import { withoutBorrowed } from '@domain/resumes/borrowed'
import { fitOnePage } from '@domain/resumes/paper/fitting'
import { resumeTree } from '@domain/resumes/paper/tree'
import { nextTick } from 'vue'
import { message, toast } from '@/platform/dialogs'

/**
 * Finds the largest settings with which a resume fits on one page, by trying them out on the shown resume. All of this
 * happens before the next frame, so nothing flickers.
 */
export function useOnePage(resume: ShallowRef<Resume | undefined>, change: (settings: Partial<Resume>) => void) {
  async function fit(paper: HTMLElement, widest?: number) {
    await document.fonts?.ready
    // The user has left the page.
    if (!paper.offsetHeight)
      return
    // Safari, which alone supports this property, rounds the height of each line to whole pixels. Only when enlarged is
    // the resume as high as in the PDF. In other browsers it already is, and enlarging would make it higher.
    if (CSS.supports('hanging-punctuation', 'first'))
      paper.style.zoom = '5'
    const before = resume.value!
    // Empty sections aren't printed, and neither is sample content in the online resume.
    const printedIds = resumeTree(before.ifOnline ? withoutBorrowed(before) : before, null, { mode: 'print' })?.sections.map(({ id }) => id)
    const sort = before.sort.filter(({ id }) => printedIds?.includes(id))
    const fitted = (shown: Resume['sort'], style: Resume, widest?: number) => fitOnePage(style, async (spaces) => {
      resume.value = { ...before, sort: shown, ...spaces }
      await nextTick()
      return paper.offsetHeight
    }, { widest })
    const onPaper = await fitted(sort, before, widest)
    // If smaller line spacing makes enough room for the empty sections, too, the owner also sees a single page.
    const onScreen = onPaper && await fitted(before.sort, { ...before, ...onPaper }, onPaper.lineHeight)
    const hasSameSizes = onScreen?.fontSize === onPaper?.fontSize && onScreen?.pageMargins === onPaper?.pageMargins
    resume.value = before
    paper.style.zoom = ''
    if (!onPaper)
      return message('无法一页纸,内容太多,请删减内容或者调整字体！')
    change(hasSameSizes ? onScreen! : onPaper)
    toast('已调整为一页')
  }

  let fitting: Promise<void> | undefined
  return (paper: HTMLElement | null | undefined, widest?: number) =>
    fitting ??= paper ? fit(paper, widest).finally(() => fitting = undefined) : undefined
}
