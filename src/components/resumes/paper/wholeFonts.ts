/*
 * Paper gets Chinese faces whole. A screen fetches them in a hundred small files, and in a PDF words would fall apart
 * wherever one character comes from another file than the next. What stands further below is asked first, so that the
 * small files give only what the whole one lacks.
 */
import '@fontsource/noto-sans-sc/300.css'
import '@fontsource/noto-sans-sc/400.css'
import '@fontsource/noto-sans-sc/700.css'
import '@fontsource/noto-serif-sc/400.css'
import '@fontsource/noto-serif-sc/700.css'
import '@fontsource/noto-sans-sc/chinese-simplified-300.css'
import '@fontsource/noto-sans-sc/chinese-simplified-400.css'
import '@fontsource/noto-sans-sc/chinese-simplified-700.css'
import '@fontsource/noto-serif-sc/chinese-simplified-400.css'
import '@fontsource/noto-serif-sc/chinese-simplified-700.css'
import '@fontsource/noto-sans-symbols-2/symbols-400.css'
import '@fontsource/noto-emoji/emoji-400.css'
import './rare/index.css'
