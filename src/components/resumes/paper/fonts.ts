import { hasChineseFonts } from '@/platform/device'

/** Whether this is the page from which the server makes PDFs. */
const onPaper = globalThis.location?.pathname === '/print.html'

/** The files of the fonts in `domain/resumes/paper/fonts.ts`, by font id. They are loaded when first used. */
const files: Record<number, () => Promise<unknown>[]> = {
  0: () => [import('@fontsource/open-sans/latin-400.css'), import('@fontsource/open-sans/latin-700.css')],
  2: () => onPaper ? [] : [import('@fontsource/noto-serif-sc/400.css'), import('@fontsource/noto-serif-sc/700.css')],
  // Doesn't load the bold version of this font, which is hardly bolder: the browser creates a better one.
  3: () => onPaper ? [] : [import('lxgw-wenkai-webfont/lxgwwenkai-regular.css')],
  4: () => onPaper ? [] : [import('@fontsource/noto-sans-sc/300.css')],
  10: () => [import('@fontsource/arimo/latin-400.css'), import('@fontsource/arimo/latin-700.css'), import('@fontsource/arimo/latin-400-italic.css')],
  11: () => [
    import('@fontsource/inter-tight/latin-400.css'),
    import('@fontsource/inter-tight/latin-700.css'),
    import('@fontsource/inter-tight/latin-400-italic.css'),
  ],
  12: () => [import('@fontsource/gelasio/latin-400.css'), import('@fontsource/gelasio/latin-700.css'), import('@fontsource/gelasio/latin-400-italic.css')],
  13: () => [import('@fontsource/tinos/latin-400.css'), import('@fontsource/tinos/latin-700.css'), import('@fontsource/tinos/latin-400-italic.css')],
}

/**
 * English resumes can contain Chinese names, too. Phones use their own Chinese fonts for them: ours take a megabyte,
 * and line breaks are the same.
 */
function chinese() {
  if (onPaper)
    return [import('./wholeFonts')]
  return hasChineseFonts
    ? [import('@fontsource/noto-sans-sc/latin-400.css'), import('@fontsource/noto-sans-sc/latin-700.css')]
    : [import('@fontsource/noto-sans-sc/400.css'), import('@fontsource/noto-sans-sc/700.css')]
}

/** Loads the style sheets of a font. The browser then loads the font files that the text needs. */
export const loadFont = (id: number) => Promise.all([...chinese(), ...files[id]?.() ?? []])
