/** The four pairs of the test of character. */
const pairs = ['EI', 'SN', 'TF', 'JP']

export interface LetterCount { letter: string, count: number, other: string, otherCount: number }

/**
 * How often each letter of a pair was chosen, the more frequent one first. Where both are level, the last answer
 * decides.
 */
export function letterCounts(letters: string[]): LetterCount[] {
  const count = (letter: string) => letters.filter(one => one === letter).length
  return pairs.map((pair) => {
    const [one, other] = [...pair].sort(
      (a, b) => count(b) - count(a) || letters.lastIndexOf(b) - letters.lastIndexOf(a),
    )
    return { letter: one, count: count(one), other, otherCount: count(other) }
  })
}

export const mbtiType = (letters: string[]) => letterCounts(letters).map(({ letter }) => letter).join('')

/** The six interests, in the order in which their scores travel and ties are broken. */
export const interests = ['R', 'I', 'A', 'S', 'E', 'C'] as const
export type Interest = typeof interests[number]

/** Each answer is worth 0 to 4 for its interest. A score is what was reached of what could be, in percent. */
export function interestScores(answers: { type: string, score: number }[]) {
  return Object.fromEntries(interests.map((interest) => {
    const own = answers.filter(({ type }) => type === interest)
    const reached = own.reduce((sum, { score }) => sum + score, 0)
    return [interest, own.length ? Math.round(reached / (4 * own.length) * 100) : 0]
  })) as Record<Interest, number>
}

/** From the strongest to the weakest. */
export const ranked = (scores: Record<Interest, number>) => [...interests].sort((a, b) => scores[b] - scores[a])

/** Whether nothing stands out. */
export const isFlat = (scores: Record<string, number>) =>
  Math.max(...Object.values(scores)) - Math.min(...Object.values(scores)) < 15
