/** Beside a link to somebody's resume: nothing of theirs shows there. */
export const resumePicture = 'course/resume.svg'

/** What friends read about a template, and `about` says for whom it is. */
export const templateText = (about: string, site: string) => `本模板适用于${about}，更多大牛模板，请登录Velto简历（${site}）查看！`
