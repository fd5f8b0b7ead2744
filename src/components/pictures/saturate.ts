/**
 * Makes the colours of RGBA pixels paler, down to grey at -100, or stronger, up to 100. Each stays as bright and in its
 * hue. Not every browser has a filter for that.
 */
export function saturate(pixels: Uint8ClampedArray, change: number) {
  for (let place = 0; place < pixels.length; place += 4) {
    const [red, green, blue] = [pixels[place], pixels[place + 1], pixels[place + 2]]
    const [least, most] = [Math.min(red, green, blue), Math.max(red, green, blue)]
    if (least === most)
      continue
    const middle = (least + most) / 2
    const before = (most - least) / (255 - Math.abs(2 * middle - 255))
    const after = change < 0 ? before * (1 + change / 100) : before + (1 - before) * change / 100
    for (let channel = place; channel < place + 3; channel++)
      pixels[channel] = middle + (pixels[channel] - middle) * after / before
  }
}
