/** The four pairs of MBTI letters. */
const pairs = ['EI', 'SN', 'TF', 'JP']

export interface LetterCount { letter: string, count: number, other: string, otherCount: number }

/**
 * How often each letter of a pair was chosen, the more frequent one first. In a tie, the last answer decides.
 */
export function letterCounts(letters: string[]): LetterCount[] {
  const count = (letter: string) => letters.filter(chosen => chosen === letter).length
  return pairs.map((pair) => {
    const [first, other] = [...pair].sort(
      (a, b) => count(b) - count(a) || letters.lastIndexOf(b) - letters.lastIndexOf(a),
    )
    return { letter: first, count: count(first), other, otherCount: count(other) }
  })
}

export const mbtiType = (letters: string[]) => letterCounts(letters).map(({ letter }) => letter).join('')

/**
 * The Holland interests: realistic, investigative, artistic, social, enterprising and conventional. In a tie, the
 * earlier one comes first.
 */
export const interests = ['R', 'I', 'A', 'S', 'E', 'C'] as const
export type Interest = typeof interests[number]

/** Each answer gives its interest 0 to 4 points. The scores are percentages of what could be reached. */
export function interestScores(answers: { type: string, score: number }[]) {
  return Object.fromEntries(interests.map((interest) => {
    const answersForInterest = answers.filter(({ type }) => type === interest)
    const reached = answersForInterest.reduce((sum, { score }) => sum + score, 0)
    return [interest, answersForInterest.length ? Math.round(reached / (4 * answersForInterest.length) * 100) : 0]
  })) as Record<Interest, number>
}

/** The interests from the strongest to the weakest. */
export const strongestFirst = (scores: Record<Interest, number>) => [...interests].sort((a, b) => scores[b] - scores[a])

/** Whether the scores are too close to each other for any to stand out. */
export const isFlat = (scores: Record<string, number>) =>
  Math.max(...Object.values(scores)) - Math.min(...Object.values(scores)) < 15
