/**
 * Words in a message that decide which text the user reads. Tables that differ do so on purpose, so none is
 * derived from another. Each says in which letter case it is searched.
 */

export const networkText = '您的网络遇到问题，请刷新后重试'
/** For a text that the service goes on writing, and whose versions it keeps. */
export const interruptedText =
  '网络中断，请重试，若您是生成正文，已为您转为后台生成，可在正文历史中查看，多次失败请联系运营老师。'

/** The user has said no to a price, or has left before it was asked. */
export const cancelledText = '已取消生成'

/** No answer has come to what costs words, and nothing can be found of it. No table takes it for another reason. */
export const maybeChargedText =
  '没有收到答复，内容可能仍在生成，费用也可能已经扣除。请先在“我的钱包”里核对明细，再决定是否重试。'

/** A generation that ended without its result. */
export const incompleteText = '未收到完整的生成结果，请重试'

export const containsAny = (text: string, words: readonly string[]) =>
  words.some((word) => text.includes(word))

/** The client: a failure without a reply. Lower case. */
export const transportKeywords = ['network', 'fail', 'timeout', '超时', '网络']

/** `api` and `convertToFriendlyMessage`: a technical message of the network. Lower case. */
export const networkCauseKeywords = [
  'network',
  'load',
  'fetch',
  'timeout',
  'econnrefused',
  'etimedout',
  'enotfound',
  'could not resolve host',
  'connection',
  'internet',
]

/** An account, an upload, a planned outline that is being saved. Lower case. */
export const requestNetworkKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'timeout',
  '超时',
  '网络',
]

/** What the service writes, draws or plans: new works, covers, outlines, short stories, meetings. Lower case. */
export const generationNetworkKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'timeout',
  '超时',
  '网络',
  'econnrefused',
  'etimedout',
  'enotfound',
  'could not resolve host',
]

/** `withAutoRetry`: worth another try. As written. */
export const retryKeywords = ['timeout', '超时', 'Network', '网络', 'Failed to fetch', 'fetch failed']

/** `convertToFriendlyMessage` and `showFriendlyError`: the word balance. As written. */
export const creditKeywords = ['字数不足', '请购买字包']

/** `convertToFriendlyMessage` and `showFriendlyError`: membership. As written. */
export const membershipKeywords = ['会员已过期', '需要开通会员']

/** `showFriendlyError` and the wizard of a short story: a text that was refused as sensitive. As written. */
export const sensitiveContentKeywords = ['sensitive information', '敏感信息', '调用豆包 API 失败']

/** `showFriendlyError`: a technical network message. As written. */
export const errorNetworkKeywords = [
  'Network',
  'Could not resolve host',
  'network error',
  'Load failed',
  'Failed to fetch',
  'fetch failed',
  'ECONNREFUSED',
  'ETIMEDOUT',
  'ENOTFOUND',
]

/** `alertResult`: a technical message gives way to the caller's own text. Lower case. */
export const resultTransportKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'timeout',
  'errmsg',
  '超时',
  '网络',
]

/** An update of the app that failed: the network, the device's storage, the package. As written. */
export const updateNetworkKeywords = ['网络', 'timeout', 'Network']
export const updateStorageKeywords = ['空间', 'storage', 'No space left']
export const updatePackageKeywords = ['校验', 'MD5']

/** A paid call that a failed service refuses: it has made nothing, and taken nothing. As written. */
export const notChargedKeywords = [
  '字数不足',
  '字包不足',
  '余额不足',
  '不够',
  '用完',
  '请购买字包',
  '请先充值',
  '会员',
  'VIP',
  '开通',
  '权限不足',
  '敏感',
  '违规',
  'sensitive information',
  '调用豆包 API 失败',
  '维护',
  '参数错误',
  '频繁',
]

/** Which purchase a refused paid call leads to; the words for the balance are looked for first. As written. */
export interface PurchaseKeywords {
  credits: readonly string[]
  membership: readonly string[]
}

/** The run that writes a chapter. */
export const chapterRunKeywords: PurchaseKeywords = {
  credits: ['字包', '余额不足', '字数不足'],
  membership: ['会员', '权限不足', '401', '403'],
}

/** The progress sync of a chapter. */
export const chapterSyncKeywords: PurchaseKeywords = {
  credits: ['字包', '余额不足', '字数不足'],
  membership: ['会员'],
}

/** A new work: template, title, cover and the short story's texts. As written. */
export const creationRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', 'VIP已过期'],
}

/** The wizard that leads to a short story. The network's words in lower case, the others as written. */
export const storyWizardRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', 'VIP已过期', '会员到期', '请前往会员中心'],
}

export const storyWizardNetworkKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'load',
  'fetch',
  'timeout',
  '超时',
  '网络',
  'connection',
  'internet',
  'econnrefused',
  'etimedout',
  'enotfound',
  'could not resolve host',
]

/** The characters of a new short story. */
export const shortStoryCastKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', '会员到期'],
}

/** A new cover for a work that has one. The network's words in lower case, the others as written. */
export const coverNetworkKeywords = ['network', 'failed to fetch', 'timeout', '超时', '网络']
export const sensitiveCoverKeywords = ['sensitive information', '敏感信息']

export const coverRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员'],
}

/** The outline of a novel and of its chapters. As written. */
export const outlineRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', '会员到期', '请前往会员中心'],
}

/** A plot line that is recommended, a text that is graded, two versions that are compared. As written. */
export const judgementKeywords: PurchaseKeywords = {
  credits: ['字数', '余额'],
  membership: ['会员已过期', '需要开通会员', '会员到期', 'VIP已过期', '请前往会员中心'],
}

/** A stream that ended early, or a refusal that only names the network. Lower case. */
export const streamNetworkKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'timeout',
  '超时',
  '网络',
  'connection',
  'econnrefused',
  'etimedout',
  'enotfound',
]

/** The text of a world's chapter, which the service goes on writing. Lower case. */
export const worldChapterNetworkKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'timeout',
  '超时',
  '网络',
  'connection',
  'econnrefused',
  'etimedout',
  'enotfound',
  'abort',
]

/** `generateContentStream`: texts that the pages answer with a purchase. As written. */
export const chapterPurchaseKeywords = ['字数不足', '请购买字包', '会员已过期', '需要开通会员']

/** The same chapter: texts that name a purchase. As written. */
export const worldChapterPurchaseKeywords = ['字数不足', '请购买字包', '会员']

/** A comment that was refused: the article itself takes none. As written. */
export const unavailableArticleKeywords = ['不存在', '未通过审核']

/** A short story that could not be loaded or saved: texts that stay, then those of a lost connection. Lower case. */
export const storyPurchaseKeywords = [
  '字数不足',
  '请购买字包',
  '会员已过期',
  '需要开通会员',
  'vip已过期',
  '会员到期',
  '非会员',
  '不是会员',
  '请先开通',
  '请开通',
  '前往会员中心',
  '权限不足',
]
export const storyNetworkKeywords = [
  'network',
  'load',
  'fetch',
  'timeout',
  'connection',
  '网络',
  '连接',
  '超时',
]

/** The run that writes a short story. As written. */
export const storyRunKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包'],
  membership: [
    '会员已过期',
    '需要开通会员',
    'vip已过期',
    '会员到期',
    '非会员',
    '不是会员',
    '请先开通',
    '请开通会员',
    '前往会员中心',
    '权限不足',
  ],
}

/** The cover of a story in a world: the words do not suffice. As written. */
export const storyCoverCreditKeywords = ['字数不足', '字包']

/** Another cover for a story in a world: the same. As written. */
export const newStoryCoverCreditKeywords = ['字数']

/** What was paid for a picture of a comic is taken no more: the first word and one of the others. As written. */
export const comicChargeKeyword = '计费'
export const invalidChargeKeywords = ['失效', '无效', '已使用']
