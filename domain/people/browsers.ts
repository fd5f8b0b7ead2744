/** WeChat's own browser, where official accounts can sign users in and take payments. WeCom's browser can't do that. */
export const isWechat = (userAgent: string) => /MicroMessenger/i.test(userAgent) && !/wxwork/i.test(userAgent)
