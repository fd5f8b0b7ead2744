/** Random numbers that are the same for each run. `pick` chooses an index by its weight. */
export function seededRandom(seed: number) {
  const random = () => (seed = seed * 48271 % 2147483647) / 2147483647
  const pick = (weights: number[]) => {
    let left = random() * weights.reduce((sum, weight) => sum + weight)
    return weights.findIndex(weight => (left -= weight) < 0)
  }
  return { random, pick }
}
