import { hasChineseFonts } from '@/platform/device'

/** Whether this is the page that the server's printing browser opens. */
const onPaper = globalThis.location?.pathname === '/print.html'

/** The files behind `domain/resumes/paper/fonts`, each fetched when a resume first shows in it. */
const files: Record<number, () => Promise<unknown>[]> = {
  0: () => [import('@fontsource/open-sans/latin-400.css'), import('@fontsource/open-sans/latin-700.css')],
  2: () => onPaper ? [] : [import('@fontsource/noto-serif-sc/400.css'), import('@fontsource/noto-serif-sc/700.css')],
  // Its own bold is hardly bolder: the browser makes a better one.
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
 * Chinese names stand in English resumes too. A phone writes them in its own letters: ours are a megabyte, and lines
 * break at the same places.
 */
function chinese() {
  if (onPaper)
    return [import('./wholeFonts')]
  return hasChineseFonts
    ? [import('@fontsource/noto-sans-sc/latin-400.css'), import('@fontsource/noto-sans-sc/latin-700.css')]
    : [import('@fontsource/noto-sans-sc/400.css'), import('@fontsource/noto-sans-sc/700.css')]
}

/** Resolves once the browser knows the face of this number; it fetches the letters as the text needs them. */
export const loadFont = (id: number) => Promise.all([...chinese(), ...files[id]?.() ?? []])
