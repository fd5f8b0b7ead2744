/** WeChat's own browser, where an official account can sign people in and take their money. WeCom's can't. */
export const isWechat = (userAgent: string) => /MicroMessenger/i.test(userAgent) && !/wxwork/i.test(userAgent)
