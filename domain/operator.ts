const settings = import.meta.env

/** Who runs this app, and how to reach them. Each value can be set when the app is built. */
export const operator = {
  company: settings.VITE_COMPANY ?? 'Velto简历运营团队',
  phone: settings.VITE_PHONE ?? '400-000-0000',
  extension: settings.VITE_EXTENSION ?? (settings.VITE_PHONE ? '' : '1'),
  chatAccount: settings.VITE_CHAT_ACCOUNT ?? 'velto-service',
  email: settings.VITE_EMAIL ?? 'service@velto.example',
  cooperationPhone: settings.VITE_COOPERATION_PHONE ?? settings.VITE_PHONE ?? '400-000-0001',
  cooperationEmail: settings.VITE_COOPERATION_EMAIL ?? settings.VITE_EMAIL ?? 'campus@velto.example',
  legalNotice: settings.VITE_LEGAL_NOTICE ?? '您的信息保存在运行本应用的服务器上',
  /** Codes to scan, as paths of pictures below the address of all files: of the assistant and of account managers. */
  assistantCode: settings.VITE_ASSISTANT_CODE ?? '',
  managerCode: settings.VITE_MANAGER_CODE ?? '',
  /** The official account's, which answers the keyword of the gift pack. */
  accountCode: settings.VITE_ACCOUNT_CODE ?? '',
  /** Offers that students had before this server counted them. */
  offersBefore: settings.VITE_OFFERS_BEFORE ?? '0',
  /** What the house was honoured with, for schools to read: "2026年度就业服务奖；…". */
  honours: settings.VITE_HONOURS ?? '',
  /**
   * The page of a book in a shop, which is offered after a purchase. Whoever sends the service a review of it, as
   * ambassadors tell, expects a reward.
   */
  bookOffer: settings.VITE_BOOK_OFFER ?? '',
  /** What they say of themselves below a programme. */
  about: settings.VITE_ABOUT ?? [
    'Velto简历帮学生和找工作的人写简历、找职位、练面试。',
    '项目由各地的机构带队，我们收申请、做审核，结束以后发结业证书。',
    '报名以前有什么想问的，打下面的电话，或者在应用里找客服。',
  ].join('\n'),
  /** Where pictures and templates for posts can be fetched, in words: "链接: … 提取码: …". */
  creationMaterial: settings.VITE_CREATION_MATERIAL ?? '',
  /** A page with more examples of such posts. */
  creationExamples: settings.VITE_CREATION_EXAMPLES ?? '',
  /** An advertisement that whoever opens the app sees first: its picture, as those of the codes, and where it leads. */
  launchPicture: settings.VITE_LAUNCH_PICTURE ?? '',
  launchPage: settings.VITE_LAUNCH_PAGE ?? '',
  /** Who answers members, by the number that the account keeps. */
  advisers: {
    2: settings.VITE_ADVISER_2 ?? settings.VITE_CHAT_ACCOUNT ?? 'velto-vip-2',
    3: settings.VITE_ADVISER_3 ?? settings.VITE_CHAT_ACCOUNT ?? 'velto-vip-3',
  },
  /** Their codes to scan, each with a gift for whoever does. */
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

/** What there is to see and to read about a programme beside its page: the addresses of a film and of an article. */
export const mediaOf = (programme: string) => ({
  film: settings[`VITE_FILM_${programme.toUpperCase()}`] as string | undefined,
  article: settings[`VITE_ARTICLE_${programme.toUpperCase()}`] as string | undefined,
})
