/**
 * Changes the HSL saturation of RGBA pixels, from -100 (grey) to 100. Older browsers have no canvas filter for this.
 */
export function saturate(pixels: Uint8ClampedArray, change: number) {
  for (let index = 0; index < pixels.length; index += 4) {
    const [red, green, blue] = [pixels[index], pixels[index + 1], pixels[index + 2]]
    const [min, max] = [Math.min(red, green, blue), Math.max(red, green, blue)]
    if (min === max)
      continue
    const lightness = (min + max) / 2
    const before = (max - min) / (255 - Math.abs(2 * lightness - 255))
    const after = change < 0 ? before * (1 + change / 100) : before + (1 - before) * change / 100
    for (let channel = index; channel < index + 3; channel++)
      pixels[channel] = lightness + (pixels[channel] - lightness) * after / before
  }
}
