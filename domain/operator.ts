const settings = import.meta.env

/**
 * The operator of this app, and their contacts. Each value can be set by an environment variable when the app is built.
 */
export const operator = {
  company: settings.VITE_COMPANY ?? 'Velto简历运营团队',
  phone: settings.VITE_PHONE ?? '400-000-0000',
  extension: settings.VITE_EXTENSION ?? (settings.VITE_PHONE ? '' : '1'),
  chatAccount: settings.VITE_CHAT_ACCOUNT ?? 'velto-service',
  email: settings.VITE_EMAIL ?? 'service@velto.example',
  cooperationPhone: settings.VITE_COOPERATION_PHONE ?? settings.VITE_PHONE ?? '400-000-0001',
  cooperationEmail: settings.VITE_COOPERATION_EMAIL ?? settings.VITE_EMAIL ?? 'campus@velto.example',
  legalNotice: settings.VITE_LEGAL_NOTICE ?? '您的信息保存在运行本应用的服务器上',
  /**
   * QR codes of the WeChat accounts of customer service and of the account manager for employers, as paths below
   * `FILE_URL`.
   */
  assistantCode: settings.VITE_ASSISTANT_CODE ?? '',
  managerCode: settings.VITE_MANAGER_CODE ?? '',
  /** The QR code of the WeChat official account. Users send it a keyword to get a gift pack. */
  accountCode: settings.VITE_ACCOUNT_CODE ?? '',
  /**
   * The number of job offers that students got before this server began to count. The app adds it to the server's
   * count.
   */
  offersBefore: settings.VITE_OFFERS_BEFORE ?? '0',
  /** Awards that the operator has won, shown to schools: "2026年度就业服务奖；…". */
  honours: settings.VITE_HONOURS ?? '',
  /**
   * The address at which users can buy a book. The app recommends the book after a purchase, and ambassadors share the
   * address. Readers who send a review of the book to customer service get a reward.
   */
  bookOffer: settings.VITE_BOOK_OFFER ?? '',
  /** A text about the operator, at the end of the pages about programmes. */
  about: settings.VITE_ABOUT ?? [
    'Velto简历帮学生和找工作的人写简历、找职位、练面试。',
    '项目由各地的机构带队，我们收申请、做审核，结束以后发结业证书。',
    '报名以前有什么想问的，打下面的电话，或者在应用里找客服。',
  ].join('\n'),
  /** Where participants of the writing contest can download pictures and templates, as a text: "链接: … 提取码: …". */
  creationMaterial: settings.VITE_CREATION_MATERIAL ?? '',
  /** The address of a page with sample posts for the writing contest. */
  creationExamples: settings.VITE_CREATION_EXAMPLES ?? '',
  /**
   * An advertisement that is shown when the app opens: the path of its picture below `FILE_URL`, and the page it links
   * to.
   */
  launchPicture: settings.VITE_LAUNCH_PICTURE ?? '',
  launchPage: settings.VITE_LAUNCH_PAGE ?? '',
  /** The WeChat accounts of the advisers for members. The keys are the values of `customerServiceWechat`. */
  advisers: {
    2: settings.VITE_ADVISER_2 ?? settings.VITE_CHAT_ACCOUNT ?? 'velto-vip-2',
    3: settings.VITE_ADVISER_3 ?? settings.VITE_CHAT_ACCOUNT ?? 'velto-vip-3',
  },
  /** The QR codes of the WeChat accounts in `advisers`. Users who scan one get a gift. */
  adviserCodes: { 2: settings.VITE_ADVISER_2_CODE, 3: settings.VITE_ADVISER_3_CODE },
} as Record<
  | 'about'
  | 'company'
  | 'phone'
  | 'extension'
  | 'chatAccount'
  | 'email'
  | 'cooperationPhone'
  | 'cooperationEmail'
  | 'assistantCode'
  | 'bookOffer'
  | 'managerCode'
  | 'accountCode'
  | 'legalNotice'
  | 'offersBefore'
  | 'creationExamples'
  | 'honours'
  | 'creationMaterial'
  | 'launchPicture'
  | 'launchPage',
  string
> & Record<'advisers' | 'adviserCodes', Record<number, string | undefined>>

/** The addresses of a programme's video and article. */
export const mediaOf = (programme: string) => ({
  video: settings[`VITE_FILM_${programme.toUpperCase()}`] as string | undefined,
  article: settings[`VITE_ARTICLE_${programme.toUpperCase()}`] as string | undefined,
})
