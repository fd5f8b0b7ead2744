/** Values of `location` in banners and advertisements: where they appear. */
export const adLocations = {
  home: 101,
  readings: 102,
  /** Below career articles, and below answers in the community. */
  belowTexts: 103,
  /** A popup on the home tab. */
  homePopup: 301,
  campusCalendar: 401,
} as const

/** Values of `from` in advertisements: what they are about. */
export const adSubjects = { other: 0, position: 1, company: 2 } as const
