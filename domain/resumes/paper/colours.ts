const channels = (hex: string) => (hex.length < 7 ? hex.replace(/[\da-f]/gi, '$&$&') : hex).match(/[\da-f]{2}/gi)!.map(part => Number.parseInt(part, 16))
const written = (colour: number[]) => `#${colour.map(channel => Math.round(channel).toString(16).padStart(2, '0')).join('')}`
const linear = (channel: number) => (channel / 255) ** 2.2

/** A colour for text on white, and for white text on it: the given one, darkened as far as it takes to be read. */
export function readable(colour: string) {
  let [red, green, blue] = channels(colour)
  while (1.05 / (0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue) + 0.05) < 3.5)
    [red, green, blue] = [red, green, blue].map(channel => channel * 0.96)
  return written([red, green, blue])
}

/** So many per cent of a colour on white. */
export const tint = (colour: string, share: number) =>
  written(channels(colour).map(channel => 255 - ((255 - channel) * share) / 100))

/** For what a resume says by the way, such as its dates. */
export const quiet = (ink: string) => readable(tint(ink, 64))
