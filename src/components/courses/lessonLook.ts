/** The colours of each look: background, shapes on it, accent, and a darker accent. */
const looks = [
  { ground: '#FFF6F1', shape: '#FFE6DB', accent: '#D8432F', deep: '#B5321F' },
  { ground: '#F1F6FF', shape: '#DCE8FF', accent: '#2C5BD4', deep: '#2149AE' },
  { ground: '#F0FAF5', shape: '#D6F1E3', accent: '#14804F', deep: '#0F663F' },
  { ground: '#F7F3FF', shape: '#E7DDFF', accent: '#6A45CF', deep: '#5433B0' },
  { ground: '#FFF9EA', shape: '#FFEDC2', accent: '#A86400', deep: '#8A5200' },
]
export type Look = typeof looks[number]

/** All videos of a course have the same look. */
export const lessonLook = (courseId: number) => looks[courseId % looks.length]

export const fontFamily = '"Noto Sans SC", sans-serif'
export const textColour = '#1F2329'
export const secondaryTextColour = '#5A6069'
