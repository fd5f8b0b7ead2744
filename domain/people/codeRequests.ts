/** What a code proves, as its message tells. A code for one thing opens no other. */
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
  /** The number or the mailbox that is sent along, or the account's own: its phone or, without one, its mail. */
  to: 'tel' | 'email' | 'account'
  /** Whether a puzzle comes first. */
  puzzle?: boolean
  /** Whether only signed-in users may ask. */
  signedIn?: boolean
}

/** Every call that has a code sent. */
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

/** The code of a refusal that a solved puzzle gets past. */
export const puzzleFirst = 428

/** That of a refusal after which a code may not come. It is good all the same, for whoever hears it from the staff. */
export const notSent = 503

export type CodePath = keyof typeof codeRequests
export const codeRequest = (path: CodePath): CodeRequest => codeRequests[path]
