const channels = (hex: string) => (hex.length < 7 ? hex.replace(/[\da-f]/gi, '$&$&') : hex).match(/[\da-f]{2}/gi)!.map(part => Number.parseInt(part, 16))
const toHex = (colour: number[]) => `#${colour.map(channel => Math.round(channel).toString(16).padStart(2, '0')).join('')}`
const linear = (channel: number) => (channel / 255) ** 2.2

/** Darkens a colour until it has enough contrast with white, whether as text or as background. */
export function readable(colour: string) {
  let [red, green, blue] = channels(colour)
  while (1.05 / (0.2126 * linear(red) + 0.7152 * linear(green) + 0.0722 * linear(blue) + 0.05) < 3.5)
    [red, green, blue] = [red, green, blue].map(channel => channel * 0.96)
  return toHex([red, green, blue])
}

/** Mixes a colour with white. `share` is the percentage of the colour. */
export const tint = (colour: string, share: number) =>
  toHex(channels(colour).map(channel => 255 - ((255 - channel) * share) / 100))

/** A lighter text colour, for less important texts such as dates. */
export const mutedColour = (textColour: string) => readable(tint(textColour, 64))
