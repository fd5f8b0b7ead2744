/** The four pairs of MBTI letters. */
const pairs = ['EI', 'SN', 'TF', 'JP']

export interface LetterCount { letter: string, count: number, other: string, otherCount: number }

/**
 * Counts how often the user chose each letter of the MBTI pairs. The more frequent letter of a pair comes first, or in
 * a tie the letter that was chosen last.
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

/**
 * Calculates a score for each Holland interest. An answer adds 0 to 4 points, and the scores are percentages of the
 * possible points.
 */
export function interestScores(answers: { type: string, score: number }[]) {
  return Object.fromEntries(interests.map((interest) => {
    const answersForInterest = answers.filter(({ type }) => type === interest)
    const reached = answersForInterest.reduce((sum, { score }) => sum + score, 0)
    return [interest, answersForInterest.length ? Math.round(reached / (4 * answersForInterest.length) * 100) : 0]
  })) as Record<Interest, number>
}

/** The interests from the strongest to the weakest. */
export const strongestFirst = (scores: Record<Interest, number>) => [...interests].sort((a, b) => scores[b] - scores[a])

/** Whether all scores are so close to each other that no interest stands out. */
export const isFlat = (scores: Record<string, number>) =>
  Math.max(...Object.values(scores)) - Math.min(...Object.values(scores)) < 15
