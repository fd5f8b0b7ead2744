export type Colour = readonly [red: number, green: number, blue: number]

interface Pixels { data: Uint8ClampedArray, width: number, height: number }

/** How far a colour may stray from the background beside it: noise and soft light do, hair and skin stray further. */
const tolerance = 24

const [person, edge, background] = [0, 1, 2]

/**
 * Paints the background behind a person anew. It is followed from the upper corners as far as its colour changes only
 * gradually. Answers false, and changes nothing, where that doesn't lead all around the head: no plain background. Nor
 * where it leads on below the head: white clothes before a white wall would go with it.
 */
export function repaintBackground({ data, width, height }: Pixels, colour: Colour): boolean {
  const size = width * height
  const kinds = new Uint8Array(size)
  /** For each place, what the background looks like there, and what the person looks like next to it. */
  const behind = new Float32Array(size * 3)
  const beside = new Float32Array(size * 3)

  const take = (colours: Float32Array, place: number) =>
    [0, 1, 2].forEach(i => (colours[place * 3 + i] = data[place * 4 + i]))
  const pass = (colours: Float32Array, from: number, to: number) => colours.copyWithin(to * 3, from * 3, from * 3 + 3)

  /** Goes from place to place wherever `enter` agrees, as many steps as allowed. Answers where it ended. */
  function spread(places: number[], enter: (to: number, from: number) => boolean, steps = size) {
    for (let step = 0; step < steps && places.length; step++) {
      const next: number[] = []
      for (const from of places) {
        const column = from % width
        for (const to of [column > 0 ? from - 1 : -1, column < width - 1 ? from + 1 : -1, from - width, from + width]) {
          if (to >= 0 && to < size && enter(to, from))
            next.push(to)
        }
      }
      places = next
    }
    return places
  }

  const difference = (one: number, other: number) =>
    Math.hypot(...[0, 1, 2].map(i => data[one * 4 + i] - data[other * 4 + i]))
  /** No edge is near. Whoever took its blur for changing light would follow it into the face. */
  const isCalm = (place: number) =>
    difference(place - 3, place + 3) + difference(place - 3 * width, place + 3 * width) < tolerance

  const corners = [0, width - 1]
  corners.forEach(corner => take(behind, corner))
  spread(corners, (to, from) => {
    const strays = [0, 1, 2].map(i => data[to * 4 + i] - behind[from * 3 + i])
    if (kinds[to] === background || Math.hypot(...strays) > tolerance)
      return false
    kinds[to] = background
    const learned = isCalm(to) ? 0.1 : 0
    strays.forEach((stray, i) => behind[to * 3 + i] = behind[from * 3 + i] + stray * learned)
    return true
  })

  const places = [...kinds.keys()]
  const border = places.filter(place => place < width || (place < size / 3 && [0, width - 1].includes(place % width)))
  const openness = (part: number[]) => part.filter(place => kinds[place] === background).length / part.length
  if (openness(border) < 0.95 || openness(places.slice(-width)) > 0.95)
    return false

  // Along the edge both are mixed, in the hair above all. How much of each there is follows from their colours.
  const insides = spread(places.filter(place => kinds[place] === background), (to, from) => {
    if (kinds[to] !== person)
      return false
    kinds[to] = edge
    pass(behind, from, to)
    return true
  }, 3 + Math.round(width / 200))
  const known = new Uint8Array(size)
  insides.forEach((place) => {
    known[place] = 1
    take(beside, place)
  })
  spread(insides, (to, from) => {
    if (kinds[to] !== edge || known[to])
      return false
    known[to] = 1
    pass(beside, from, to)
    return true
  })

  for (const place of places.filter(place => kinds[place] !== person)) {
    let [along, length] = [0, 0]
    for (let i = 0; i < 3; i++) {
      const whole = beside[place * 3 + i] - behind[place * 3 + i]
      along += whole * (data[place * 4 + i] - behind[place * 3 + i])
      length += whole ** 2
    }
    const share = kinds[place] === background ? 0 : Math.min(Math.max(along / (length || 1), 0), 1)
    for (let i = 0; i < 3; i++)
      data[place * 4 + i] = share ? data[place * 4 + i] + (1 - share) * (colour[i] - behind[place * 3 + i]) : colour[i]
  }
  return true
}
