/*
 * Complete Chinese fonts for PDFs. For the screen, they are split into a hundred small files, but in a PDF this would
 * split words between characters from different files. So none of the small files may be loaded here.
 */
// This package uses 500 for the normal weight.
import '@fontsource/lxgw-wenkai/latin-500.css'
import '@fontsource/noto-sans-sc/chinese-simplified-300.css'
import '@fontsource/noto-sans-sc/chinese-simplified-400.css'
import '@fontsource/noto-sans-sc/chinese-simplified-700.css'
import '@fontsource/noto-serif-sc/chinese-simplified-400.css'
import '@fontsource/noto-serif-sc/chinese-simplified-700.css'
import '@fontsource/noto-sans-symbols-2/symbols-400.css'
import '@fontsource/noto-emoji/emoji-400.css'
import './accented.css'
import './rare/index.css'
