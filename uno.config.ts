import { defineConfig, presetIcons, presetWind3 } from 'unocss'

/** Colours and sizes of the brand. `src/style.css` hands the same colours to Vant. */
export default defineConfig({
  // Icon names also occur in TypeScript files.
  content: { pipeline: { include: [/\.vue($|\?)/, /(?:src\/.*|paper\/header)\.ts($|\?)/] } },
  presets: [
    // Our classes must override the styles of widgets, which are loaded later.
    presetWind3({ important: 'body' }),
    presetIcons({ extraProperties: { 'display': 'inline-block', 'vertical-align': 'middle' } }),
  ],
  // Spacing is in pixels, so that it doesn't grow with the font size that users have set.
  postprocess: ({ entries }) => entries.forEach((entry) => {
    const [name, value] = entry
    if (/^(?:padding|margin|(?:row-|column-)?gap)/.test(name) && typeof value === 'string')
      entry[1] = value.replace(/([\d.]+)rem/g, (_, size) => `${Number(size) * 16}px`)
  }),
  theme: {
    colors: {
      accent: { DEFAULT: '#F75A45', soft: '#FFF1EE', deep: '#C93A27' },
      ink: { DEFAULT: '#1F2329', soft: '#5A6069', faint: '#6C727C' },
      line: '#EEF0F2',
      ground: '#F6F7F9',
      good: '#1FA971',
      warn: '#E8960C',
    },
    // Small text in the brand colours would be too pale to read, and so would white text on the accent colour.
    textColor: { accent: '#C93A27', good: '#12805A' },
    backgroundColor: { accent: '#C93A27' },
  },
  shortcuts: {
    card: 'bg-white rounded-3 p-4',
    title: 'text-4.25 font-600 text-ink',
    note: 'text-3.25 text-ink-faint leading-5',
    tag: 'inline-block rounded-1 px-1.5 py-0.5 text-3 bg-accent-soft text-accent-deep',
    // an option that can be selected by tapping; highlighted while pressed or checked
    chip: 'min-h-11 max-w-full rounded-5.5 px-3.5 py-1 text-3.5 [overflow-wrap:anywhere] bg-ground text-ink-soft aria-[pressed=true]:(bg-accent-soft text-accent-deep) aria-[checked=true]:(bg-accent-soft text-accent-deep)',
    // marks what only members may use, in the corner of a picture
    vip: 'rounded-bl-2 bg-[#3A2D1C] px-1.5 py-0.25 text-3 text-[#F6D9A8] leading-4',
    // the number of unread messages, at the corner of an icon
    unread: 'absolute min-w-4.5 rounded-full bg-accent px-1 text-center text-3 text-white leading-4.5',
    page: 'min-h-full bg-ground',
    // the gradient at the top of a page
    glow: 'bg-[linear-gradient(#FFE6E0,#F6F7F9)]',
    // the background of everything about memberships
    night: 'bg-[linear-gradient(90deg,#2B2F3A,#4A4354)]',
    // a small button with a larger tap area
    thumb: 'relative after:(absolute content-empty -inset-3)',
    pill: 'thumb flex-none rounded-full px-4 py-1.5 text-3.5',
    // a row of cards that scrolls horizontally
    shelf: 'flex gap-3 overflow-x-auto -mx-3 px-3 [scrollbar-width:none]',
    // the row of buttons that stays at the bottom of a page; the white shadow hides a gap of one pixel in some browsers
    foot: 'sticky bottom-0 z-20 mt-auto flex flex-wrap gap-3 px-3 pt-3 pb-[max(12px,env(safe-area-inset-bottom))] bg-white shadow-[0_-1px_0_#EEF0F2,0_2px_0_#fff]',
  },
})
