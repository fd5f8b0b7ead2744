/** Chance that falls the same each time. */
export function chances(seed: number) {
  const random = () => (seed = seed * 48271 % 2147483647) / 2147483647
  const pick = (weights: number[]) => {
    let left = random() * weights.reduce((sum, weight) => sum + weight)
    return weights.findIndex(weight => (left -= weight) < 0)
  }
  return { random, pick }
}
