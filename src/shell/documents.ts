import { BUILT_IN_ORIGIN } from '@/api/origin'
import { navigateTo } from '@/platform/pages'
import { openLink } from './link-router'

/** What was written for users; a login is never needed to read it. */
const documentNamed = (title: string, address: string) => () =>
  openLink(address, { title, requireAuth: false })

export const openPrivacyPolicy = documentNamed('隐私协议', `${BUILT_IN_ORIGIN}/yinsi.html`)
export const openUserAgreement = documentNamed('用户协议', `${BUILT_IN_ORIGIN}/yonghu.html`)
export const openTutorial = documentNamed(
  '教程手册',
  import.meta.env.VITE_TUTORIAL_ADDRESS || `${BUILT_IN_ORIGIN}/tutorial.html`,
)

/** Tells how to get words for nothing, and how to reach the customer service. */
export const supportArticleId = 4
export const openSupportArticle = () =>
  navigateTo('/pages/article-detail/article-detail', { id: supportArticleId })
