/** Options for the length of the user's work experience. Records store the text. */
export const workExperiences: readonly string[] = ['在校生', '1年以内', '1-3年', '3-5年', '5-10年', '10年以上']
