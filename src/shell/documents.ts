import { LIVE_SERVICE_ORIGIN } from '@/api/origin'
import { navigateTo } from '@/platform/pages'
import { openLink } from './link-router'

/**
 * Returns a function that opens a document for users, such as the privacy policy. Guests can read it without a login.
 */
const documentOpener = (title: string, address: string) => () =>
  openLink(address, { title, requireAuth: false })

export const openPrivacyPolicy = documentOpener('隐私协议', `${LIVE_SERVICE_ORIGIN}/yinsi.html`)
export const openUserAgreement = documentOpener('用户协议', `${LIVE_SERVICE_ORIGIN}/yonghu.html`)
export const openTutorial = documentOpener(
  '教程手册',
  import.meta.env.VITE_TUTORIAL_ADDRESS || `${LIVE_SERVICE_ORIGIN}/tutorial.html`,
)

/** The article that explains how to get free credits and how to reach customer service. */
export const supportArticleId = 4
export const openSupportArticle = () =>
  navigateTo('/pages/article-detail/article-detail', { id: supportArticleId })
