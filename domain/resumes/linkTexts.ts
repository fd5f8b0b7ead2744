/** Preview picture for links to resumes. It contains no personal data. */
export const resumePicture = 'course/resume.svg'

/** Text for sharing a template. `about` says for whom it is suitable. */
export const templateText = (about: string, site: string) => `本模板适用于${about}，更多大牛模板，请登录Velto简历（${site}）查看！`
