/** Beside a link to a member and all that they have written. */
export const homepageTitle = (name: string) => `分享 ${name} 的Velto简历主页`
