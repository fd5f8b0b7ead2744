/*
 * Builds a small stylesheet from a table of icon names when the module loads, and serves it
 * wherever Vite would load Vant's own icon CSS. Each entry of the table becomes one rule that
 * stores a Tabler picture as a data URL in `--icon`. The shared rules then paint that picture as a
 * mask, so an icon takes the colour and size of the text around it.
 */
import type { Plugin } from 'vite'
import { icons } from '@iconify-json/tabler'

/** Vant's names of icons, and the icons from our own set that replace them. */
const iconNames: Record<string, string> = {
  'add': 'circle-plus',
  'add-o': 'circle-plus',
  'arrow': 'chevron-right',
  'arrow-down': 'chevron-down',
  'arrow-left': 'chevron-left',
  'arrow-up': 'chevron-up',
  'checked': 'circle-check-filled',
  'clear': 'circle-x-filled',
  'close': 'circle-x',
  'closed-eye': 'eye-off',
  'cross': 'x',
  'delete': 'trash',
  'delete-o': 'trash',
  'description': 'file-text',
  'description-o': 'file-text',
  'edit': 'edit',
  'ellipsis': 'dots',
  'eye': 'eye',
  'eye-o': 'eye',
  'fail': 'x',
  'info': 'info-circle',
  'info-o': 'info-circle',
  'minus': 'minus',
  'phone-o': 'device-mobile',
  'photo': 'photo',
  'photo-fail': 'photo-off',
  'photo-o': 'photo',
  'photograph': 'camera',
  'plus': 'plus',
  'question': 'help-circle',
  'question-o': 'help-circle',
  'replay': 'refresh',
  'search': 'search',
  'shield-o': 'shield-check',
  'star': 'star-filled',
  'star-o': 'star',
  'success': 'check',
  'upgrade': 'circle-arrow-up',
  'warning': 'alert-circle',
  'warning-o': 'alert-circle',
}

/**
 * An icon name that the Tabler set lacks makes this throw when the module loads.
 */
function rule([name, iconName]: [string, string]) {
  const picture = `<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24'>${icons.icons[iconName].body.replaceAll('"', '\'')}</svg>`
  // A raw `#` would end the data URL and a raw `%` would start an escape; `<svg` becomes `%3Csvg`.
  return `.van-icon-${name}:before{--icon:url("data:image/svg+xml,${picture.replace(/[<>#%]/g, encodeURIComponent)}")}`
}

const style = `
.van-icon{position:relative;display:inline-flex;align-items:center;font-size:inherit;line-height:1}
.van-icon:before{display:block;width:1em;height:1em;background:currentColor;content:"";mask:var(--icon) center/100% no-repeat}
.van-icon__image{display:block;width:1em;height:1em;object-fit:contain}
${Object.entries(iconNames).map(rule).join('\n')}`

/** Replaces Vant's font of 250 icons by the few that its widgets use, which take a tenth of the space. */
export const widgetIcons: Plugin = {
  name: 'widget-icons',
  enforce: 'pre',
  transform: (_, id) => /vant\/es\/icon\/index\.css/.test(id) ? style : undefined,
}
