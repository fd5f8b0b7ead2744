/** What a verification code is for. The message with the code says so, and the code can't be used for anything else. */
export const codePurposes = {
  login: '登录、注册或绑定手机号',
  bind: '绑定到您的账号',
  password: '重置登录密码',
  cancel: '注销账号',
  form: '提交报名信息',
}
export type CodePurpose = keyof typeof codePurposes

interface CodeRequest {
  purpose: CodePurpose
  /**
   * Where the verification code is sent: to the phone number or mail address in the request, or to that of the account.
   */
  to: 'tel' | 'email' | 'account'
  /** Whether the user has to solve a CAPTCHA first. */
  puzzle?: boolean
  /** Whether the caller must be signed in. */
  signedIn?: boolean
}

/** The calls that send a verification code. */
export const codeRequests = {
  'app/user/getLoginSMSVerificationCodeV2': { purpose: 'login', to: 'tel', puzzle: true },
  'app/user/getRegisterSMSVerificationCodeV2': { purpose: 'login', to: 'tel', puzzle: true },
  'app/user/getLoginSMSVerificationCode': { purpose: 'login', to: 'tel' },
  'user/login/getH5RegisterSMSVerificationCode': { purpose: 'login', to: 'tel' },
  'app/user/getFromSubmitSMSVerificationCode': { purpose: 'form', to: 'tel' },
  'user/login/getRestartSMSCodeAndIfExit': { purpose: 'bind', to: 'tel', signedIn: true },
  'user/login/getUserBindingEmailVerificationCodeByEmail': { purpose: 'bind', to: 'email', signedIn: true },
  'user/login/getLoginSMSVerificationCode': { purpose: 'password', to: 'account', signedIn: true },
  'user/login/getResetUserPwdVerificationCodeByEmailApp': { purpose: 'password', to: 'account', signedIn: true },
  'user/login/logoutUserVerificationCode': { purpose: 'cancel', to: 'account', signedIn: true },
  'user/login/logoutUserVerificationCodeByEmailApp': { purpose: 'cancel', to: 'account', signedIn: true },
} as const satisfies Record<string, CodeRequest>

/** The error code if the user has to solve a CAPTCHA before the request. */
export const puzzleRequired = 428

/**
 * The error code if a verification code couldn't be delivered. The code is valid, so the staff can tell it to the user.
 */
export const codeNotDelivered = 503

/** The error code if the app must ask WeChat again who the user is. */
export const wechatIdentityRequired = 2

export type CodePath = keyof typeof codeRequests
export const codeRequest = (path: CodePath): CodeRequest => codeRequests[path]
