/** The title of a shared link to a member's homepage. */
export const homepageTitle = (name: string) => `分享 ${name} 的Velto简历主页`
