/**
 * Keywords by which the app recognizes what an error message is about. They decide which text the user sees, and
 * whether the app offers credits or a membership.
 *
 * Some lists are nearly the same. They differ on purpose, so do not merge them or build one from another.
 */

export const networkText = '您的网络遇到问题，请刷新后重试'
/**
 * Shown if the connection breaks. If AI was writing a text, the service goes on, and stores the text in the chapter's
 * history.
 */
export const GENERATION_INTERRUPT_TEXT =
  '网络中断，请重试，若您是生成正文，已为您转为后台生成，可在正文历史中查看，多次失败请联系运营老师。'

/**
 * The message of the error if a request was not sent, for example because the user declined its price or left the
 * page.
 */
export const cancelledText = '已取消生成'

/**
 * Shown if the reply to a paid request was lost and its result cannot be found. The text contains none of the
 * keywords below, so that it is not taken for another error.
 */
export const maybeChargedText =
  '没有收到答复，内容可能仍在生成，费用也可能已经扣除。请先在“我的钱包”里核对明细，再决定是否重试。'

/** Shown if a generation ended without an error, but also without its result. */
export const incompleteResultText = '未收到完整的生成结果，请重试'

export const containsAny = (text: string, keywords: readonly string[]) =>
  keywords.some((keyword) => text.includes(keyword))

/**
 * Keywords of network errors. If no reply arrives and the error contains one of them, `api` shows `networkText`.
 * Convert the message to lower case before you search it.
 */
export const noReplyKeywords = ['network', 'fail', 'timeout', '超时', '网络']

/**
 * Keywords of technical network errors, for which `api` and `convertToFriendlyMessage` show `networkText`. Convert
 * the message to lower case before you search it.
 */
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

/**
 * Keywords of network errors in account forms, picture uploads, and when a planned outline is saved. Convert the
 * message to lower case before you search it.
 */
export const requestNetworkKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'timeout',
  '超时',
  '网络',
]

/**
 * Keywords of network errors while AI generates something, such as a new work, a cover, an outline or a discussion
 * between characters. Convert the message to lower case before you search it.
 */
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

/** Keywords of errors after which `withAutoRetry` tries again. Case-sensitive. */
export const retryKeywords = ['timeout', '超时', 'Network', '网络', 'Failed to fetch', 'fetch failed']

/**
 * Keywords of messages about missing credits. `convertToFriendlyMessage` and `showFriendlyError` show these messages
 * unchanged. Case-sensitive.
 */
export const creditKeywords = ['字数不足', '请购买字包']

/**
 * Keywords of messages about a missing membership. `convertToFriendlyMessage` and `showFriendlyError` show these
 * messages unchanged. Case-sensitive.
 */
export const membershipKeywords = ['会员已过期', '需要开通会员']

/**
 * If the service refuses a text because of sensitive content, its message contains one of these keywords.
 * `showFriendlyError` and the short story wizard then ask the user to change the text. Case-sensitive.
 */
export const sensitiveContentKeywords = ['sensitive information', '敏感信息', '调用豆包 API 失败']

/**
 * Keywords of technical network errors. `showFriendlyError` shows the fallback text of its caller instead of such an
 * error. Case-sensitive.
 */
export const friendlyErrorNetworkKeywords = [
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

/**
 * Keywords of technical errors. `alertResult` shows the fallback text of its caller instead of such an error. Convert
 * the message to lower case before you search it.
 */
export const alertResultTechnicalKeywords = [
  'network',
  'failed to fetch',
  'fetch failed',
  'timeout',
  'errmsg',
  '超时',
  '网络',
]

/**
 * Keywords that tell why an update of the app has failed: the network, a full device or a damaged package.
 * Case-sensitive.
 */
export const updateNetworkKeywords = ['网络', 'timeout', 'Network']
export const updateStorageKeywords = ['空间', 'storage', 'No space left']
export const updatePackageKeywords = ['校验', 'MD5']

/**
 * If the service refuses a request with a message that contains one of these keywords, the user is not charged. This
 * is also true if the refusal is sent as a server error. Case-sensitive.
 */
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

/**
 * Keywords that decide what the app offers after a refused paid request: credits or a membership. If both match, it
 * offers credits. Case-sensitive.
 */
export interface PurchaseKeywords {
  credits: readonly string[]
  membership: readonly string[]
}

/** Keywords that tell whether credits or a membership are missing when AI cannot write a chapter of a novel. */
export const chapterRefusalKeywords: PurchaseKeywords = {
  credits: ['字包', '余额不足', '字数不足'],
  membership: ['会员', '权限不足', '401', '403'],
}

/**
 * After the text of a chapter has changed, AI reads it to update the characters and plot lines of the novel. If that
 * fails, these keywords tell whether credits or a membership are missing.
 */
export const chapterSyncRefusalKeywords: PurchaseKeywords = {
  credits: ['字包', '余额不足', '字数不足'],
  membership: ['会员'],
}

/**
 * Keywords that tell whether credits or a membership are missing when a novel, character or world cannot be created,
 * or when the service refuses a request of the chapter editor.
 */
export const creationRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', 'VIP已过期'],
}

/**
 * Keywords that tell whether credits or a membership are missing when the writing assistant cannot carry out a task.
 * The word 字包 alone is not enough: other messages say that no credits were charged, or that they were returned.
 */
export const assistantRefusalKeywords: PurchaseKeywords = {
  credits: ['字包不足', '字数不足', '余额不足', '请购买字包'],
  membership: ['会员已过期', '需要开通会员', '会员到期', '请前往会员中心'],
}

/** Keywords that tell whether credits or a membership are missing when the wizard cannot create a short story. */
export const shortStoryWizardRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', 'VIP已过期', '会员到期', '请前往会员中心'],
}

/**
 * Keywords of network errors in the wizard that creates a short story. Convert the message to lower case before you
 * search it.
 */
export const shortStoryWizardNetworkKeywords = [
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

/**
 * Keywords that tell whether credits or a membership are missing when AI cannot invent the characters of a short
 * story.
 */
export const shortStoryCastRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', '会员到期'],
}

/**
 * Keywords of network errors while AI draws another cover for a novel. Convert the message to lower case before you
 * search it.
 */
export const coverNetworkKeywords = ['network', 'failed to fetch', 'timeout', '超时', '网络']
/**
 * If a novel's new cover is refused because of sensitive content, the message contains one of these keywords.
 * Case-sensitive.
 */
export const sensitiveCoverKeywords = ['sensitive information', '敏感信息']

/** Keywords that tell whether credits or a membership are missing when AI cannot draw another cover for a novel. */
export const coverRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员'],
}

/**
 * Keywords that tell whether credits or a membership are missing when AI cannot write the outline of a novel or of
 * its chapters.
 */
export const outlineRefusalKeywords: PurchaseKeywords = {
  credits: ['字数不足', '请购买字包', '余额不足'],
  membership: ['会员已过期', '需要开通会员', '会员到期', '请前往会员中心'],
}

/**
 * Keywords that tell whether credits or a membership are missing when AI cannot recommend a plot line, review a text
 * or compare two versions.
 */
export const reviewRefusalKeywords: PurchaseKeywords = {
  credits: ['字数', '余额'],
  membership: ['会员已过期', '需要开通会员', '会员到期', 'VIP已过期', '请前往会员中心'],
}

/** Keywords of network errors while a text is streamed. Convert the message to lower case before you search it. */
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

/**
 * Keywords of network errors while AI writes a chapter of a story in a world. The service goes on writing after such
 * an error, and `GENERATION_INTERRUPT_TEXT` tells the user so. Convert the message to lower case before you search it.
 */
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

/**
 * Keywords of errors that tell the user to buy credits or a membership. If `generateContentStream` fails with such an
 * error, the user sees the original message. Case-sensitive.
 */
export const chapterPurchaseKeywords = ['字数不足', '请购买字包', '会员已过期', '需要开通会员']

/**
 * Keywords of errors that tell the user to buy credits or a membership. If AI cannot write a chapter in a world
 * because of such an error, the user sees the original message and not a general one. Case-sensitive.
 */
export const worldChapterPurchaseKeywords = ['字数不足', '请购买字包', '会员']

/**
 * If an article does not exist or has not been approved, the error message contains one of these keywords. A retry is
 * then pointless. Case-sensitive.
 */
export const unavailableArticleKeywords = ['不存在', '未通过审核']

/**
 * Keywords of errors that tell the user to buy credits or a membership. If a short story cannot be loaded or saved
 * because of such an error, the user sees the original message. Convert the message to lower case before you search
 * it.
 */
export const shortStoryPurchaseKeywords = [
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
/**
 * Keywords of network errors. If a short story cannot be loaded or saved because of such an error, the user sees
 * `GENERATION_INTERRUPT_TEXT`. Convert the message to lower case before you search it.
 */
export const shortStoryNetworkKeywords = [
  'network',
  'load',
  'fetch',
  'timeout',
  'connection',
  '网络',
  '连接',
  '超时',
]

/** Keywords that tell whether credits or a membership are missing when AI cannot write a short story. */
export const shortStoryRefusalKeywords: PurchaseKeywords = {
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

/**
 * If the user has too few credits for the first cover of a story in a world, the error message contains one of these
 * keywords. The first cover is drawn while the user creates the story. Case-sensitive.
 */
export const firstCoverCreditKeywords = ['字数不足', '字包']

/**
 * If the user has too few credits to replace the cover of a story in a world, the error message contains one of these
 * keywords. Case-sensitive.
 */
export const replacementCoverCreditKeywords = ['字数']

/**
 * Keywords by which the comic editor recognizes that a payment has expired or was already used. The error message
 * then contains `comicChargeKeyword` and one of `invalidChargeKeywords`. Case-sensitive.
 */
export const comicChargeKeyword = '计费'
export const invalidChargeKeywords = ['失效', '无效', '已使用']
