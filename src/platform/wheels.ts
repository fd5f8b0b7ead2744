/*
 * Wraps Vant's pickers so that each column acts as a list box. After mounting, and whenever a
 * column's options or classes change, the ARIA attributes are derived again from the class of
 * Vant's selected option. Keys and the mouse wheel read the selection back from those attributes
 * and click the option to move to, so Vant alone holds the selected value.
 */
import type { Component } from 'vue'
import { useMutationObserver } from '@vueuse/core'
import { DatePicker as VantDatePicker } from 'vant/es/date-picker'
import { Picker as VantPicker } from 'vant/es/picker'
import { TimePicker as VantTimePicker } from 'vant/es/time-picker'
import { computed, defineComponent, h, onMounted, shallowRef } from 'vue'

const stepsByKey: Record<string, number> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: 10,
  PageUp: -10,
  End: Infinity,
  Home: -Infinity,
}

let lastId = 0

/** Gives a wheel the attributes of a list box, for screen readers. */
function setAriaAttributes(wheel: Element, name: string) {
  const selected = wheel.querySelector('.van-picker-column__item--selected')
  // An id that is already there is kept, because `aria-activedescendant` refers to the option by
  // it.
  if (selected)
    selected.id ||= `wheel-${++lastId}`
  const set = (element: Element, attributes: object) =>
    Object.entries(attributes).forEach(([attribute, value]) => element.setAttribute(attribute, String(value)))
  set(wheel, { 'role': 'listbox', 'tabindex': 0, 'aria-label': name, ...selected && { 'aria-activedescendant': selected.id } })
  for (const option of wheel.children)
    set(option, { 'role': 'option', 'tabindex': -1, 'aria-selected': option === selected })
}

function turn(event: Event, steps: number) {
  const wheel = (event.target as Element).closest('.van-picker-column')?.querySelector('[role=listbox]')
  const options = [...wheel?.children ?? []] as HTMLElement[]
  if (!options.length)
    return
  // Runs even for 0 steps, so that the page doesn't scroll while small movements still add up.
  event.preventDefault()
  // Without a selected option the index is -1, so one step down clicks the first. The infinite
  // steps of Home and End are clamped to the first and last option.
  const index = options.findIndex(option => option.matches('[aria-selected=true]')) + steps
  if (steps)
    options[Math.min(Math.max(index, 0), options.length - 1)].click()
}

const turnByKey = (event: KeyboardEvent) => event.key in stepsByKey && turn(event, stepsByKey[event.key])

/** Pixels that the mouse wheel has moved since the picker's last step. Touchpads send hundreds of small movements. */
let scrolled = 0
function turnByMouse(event: WheelEvent) {
  scrolled += event.deltaY * (event.deltaMode ? 20 : 1)
  // Truncates towards zero and keeps the rest: two movements of 30 make one step and leave 20, and
  // -50 makes one step back and leaves -10.
  const steps = Math.trunc(scrolled / 40)
  scrolled -= steps * 40
  turn(event, steps)
}

/**
 * Makes one of Vant's pickers usable by keyboard, mouse wheel and screen reader. `names` are the labels of its wheels:
 * `<van-picker title="月薪" :names="['最低', '最高']" :columns="…" />`
 */
const withAccessibility = (picker: Component, defaultNames: string[] = []) => defineComponent({
  inheritAttrs: false,
  props: { names: { type: Array<string>, default: defaultNames }, title: { type: String, default: '' } },
  setup(props, { attrs, slots }) {
    const instance = shallowRef<{ $el: HTMLElement }>()
    const root = computed(() => instance.value?.$el)
    const update = () => root.value?.querySelectorAll('.van-picker-column > ul').forEach((wheel, index) =>
      setAriaAttributes(wheel, props.names[index] ?? props.title))
    onMounted(update)
    // Watches no attribute but `class`. `update` itself writes ids and ARIA attributes, and would
    // otherwise trigger itself without end.
    useMutationObserver(root, update, { subtree: true, childList: true, attributeFilter: ['class'] })
    const listeners = { onKeydown: turnByKey, onWheel: turnByMouse }
    return () => h(picker, { ...attrs, ...listeners, title: props.title, ref: instance }, slots)
  },
})

export const Picker = withAccessibility(VantPicker)
export const DatePicker = withAccessibility(VantDatePicker, ['年', '月', '日'])
export const TimePicker = withAccessibility(VantTimePicker, ['时', '分'])
