/*
 * Paper gets Chinese faces whole. A screen fetches them in a hundred small files, and in a PDF words would fall apart
 * wherever one character comes from another file than the next. None of the small ones may be loaded here.
 */
// Its usual weight goes by 500 there.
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
