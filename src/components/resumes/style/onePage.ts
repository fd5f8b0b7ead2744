import type { Resume } from '@domain/records'
import type { ShallowRef } from 'vue'
import { ownResume } from '@domain/resumes/borrowed'
import { fitOnePage } from '@domain/resumes/paper/fitting'
import { resumeTree } from '@domain/resumes/paper/tree'
import { nextTick } from 'vue'
import { message, toast } from '@/platform/dialogs'

/**
 * Looks for the roomiest settings with which a resume fills one page, by laying out its paper with them. All of it
 * happens before the next frame, so nothing flickers.
 */
export function useOnePage(resume: ShallowRef<Resume | undefined>, change: (settings: Partial<Resume>) => void) {
  async function fit(paper: HTMLElement, widest?: number) {
    await document.fonts?.ready
    // Its page was left meanwhile.
    if (!paper.offsetHeight)
      return
    // Safari gives each line whole pixels. Only enlarged are all of them together as high as in the PDF. Elsewhere they
    // are so as they stand, and would come out higher.
    if (CSS.supports('hanging-punctuation', 'first'))
      paper.style.zoom = '5'
    const before = resume.value!
    // Titles with nothing below them show to the owner alone, and take no room on paper. Employers get no samples.
    const printed = resumeTree(before.ifOnline ? ownResume(before) : before, null, { mode: 'print' })?.sections.map(({ id }) => id)
    const sort = before.sort.filter(({ id }) => printed?.includes(id))
    const fitted = (shown: Resume['sort'], style: Resume, widest?: number) => fitOnePage(style, async (spaces) => {
      resume.value = { ...before, sort: shown, ...spaces }
      await nextTick()
      return paper.offsetHeight
    }, { widest })
    const onPaper = await fitted(sort, before, widest)
    // Where closer lines alone make room for those titles, too, the owner also sees one page.
    const onScreen = onPaper && await fitted(before.sort, { ...before, ...onPaper }, onPaper.lineHeight)
    const isAsLarge = onScreen?.fontSize === onPaper?.fontSize && onScreen?.pageMargins === onPaper?.pageMargins
    resume.value = before
    paper.style.zoom = ''
    if (!onPaper)
      return message('无法一页纸,内容太多,请删减内容或者调整字体！')
    change(isAsLarge ? onScreen! : onPaper)
    toast('已调整为一页')
  }

  let fitting: Promise<void> | undefined
  return (paper: HTMLElement | null | undefined, widest?: number) =>
    fitting ??= paper ? fit(paper, widest).finally(() => fitting = undefined) : undefined
}
