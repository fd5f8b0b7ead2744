import type { Component } from 'vue'
import { useMutationObserver } from '@vueuse/core'
import { DatePicker as DateWheels } from 'vant/es/date-picker'
import { Picker as PlainWheels } from 'vant/es/picker'
import { TimePicker as TimeWheels } from 'vant/es/time-picker'
import { computed, defineComponent, h, onMounted, shallowRef } from 'vue'

const steps: Record<string, number> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: 10,
  PageUp: -10,
  End: Infinity,
  Home: -Infinity,
}

let ids = 0

/** Tells screen readers what a wheel is for and where it stands. */
function describe(wheel: Element, name: string) {
  const chosen = wheel.querySelector('.van-picker-column__item--selected')
  if (chosen)
    chosen.id ||= `wheel-${++ids}`
  const set = (one: Element, facts: object) =>
    Object.entries(facts).forEach(([fact, value]) => one.setAttribute(fact, String(value)))
  set(wheel, { 'role': 'listbox', 'tabindex': 0, 'aria-label': name, ...chosen && { 'aria-activedescendant': chosen.id } })
  for (const option of wheel.children)
    set(option, { 'role': 'option', 'tabindex': -1, 'aria-selected': option === chosen })
}

function turn(event: Event, by: number) {
  const wheel = (event.target as Element).closest('.van-picker-column')?.querySelector('[role=listbox]')
  const options = [...wheel?.children ?? []] as HTMLElement[]
  if (!options.length)
    return
  event.preventDefault()
  const place = options.findIndex(option => option.matches('[aria-selected=true]')) + by
  if (by)
    options[Math.min(Math.max(place, 0), options.length - 1)].click()
}

const turnByKey = (event: KeyboardEvent) => event.key in steps && turn(event, steps[event.key])

/** What the mouse wheel has turned since the last step: some send hundreds of small pushes. */
let pushed = 0
function turnByMouse(event: WheelEvent) {
  pushed += event.deltaY * (event.deltaMode ? 20 : 1)
  const by = Math.trunc(pushed / 40)
  pushed -= by * 40
  turn(event, by)
}

/**
 * Wheels that are turned by fingers, arrows or the mouse, each a list with a name. `names` tells several apart:
 * `<van-picker title="月薪" :names="['最低', '最高']" :columns="…" />`
 */
const wheels = (widget: Component, usual: string[] = []) => defineComponent({
  inheritAttrs: false,
  props: { names: { type: Array<string>, default: usual }, title: { type: String, default: '' } },
  setup(props, { attrs, slots }) {
    const shown = shallowRef<{ $el: HTMLElement }>()
    const root = computed(() => shown.value?.$el)
    const look = () => root.value?.querySelectorAll('.van-picker-column > ul').forEach((wheel, place) => describe(wheel, props.names[place] ?? props.title))
    onMounted(look)
    useMutationObserver(root, look, { subtree: true, childList: true, attributeFilter: ['class'] })
    const turned = { onKeydown: turnByKey, onWheel: turnByMouse }
    return () => h(widget, { ...attrs, ...turned, title: props.title, ref: shown }, slots)
  },
})

export const Picker = wheels(PlainWheels)
export const DatePicker = wheels(DateWheels, ['年', '月', '日'])
export const TimePicker = wheels(TimeWheels, ['时', '分'])
