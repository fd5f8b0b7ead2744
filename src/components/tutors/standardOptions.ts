import type { Flag } from '@domain/records'
import { standardSurcharge } from '@domain/tutors/fees'
import { choose } from '@/platform/dialogs'

/** The two options for standard services. The second one costs more. */
export const optionsOf = ([normal, expensive]: readonly [string, string]) => [normal, `${expensive} +¥${standardSurcharge}`]

/** Asks for one of two options. Returns the current one if the user goes back. */
export async function chooseOption(names: readonly [string, string], title: string, current?: Flag) {
  const options = optionsOf(names)
  const option = await choose(options, title, current === undefined ? '' : options[current])
  return option === undefined ? current : options.indexOf(option) as Flag
}
