import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'
import { isDefaultUsername } from '@/shell/username-gate'

export function isSignedIn() {
  if (!hasLoginToken()) showToast('请先登录')
  return hasLoginToken()
}

/** What was typed waits on the page beneath. */
async function offerProfile(question: string) {
  if (await showConfirm(question)) await navigateTo('/pages/edit-profile/edit-profile')
}

export function hasPhone(what: string) {
  if (readUser()?.phone) return true
  void offerProfile(`您还未绑定手机号，绑定手机号后才能发表${what}。\n\n是否前往个人资料页面绑定手机号？`)
  return false
}

export function hasOwnName() {
  if (!isDefaultUsername()) return true
  void offerProfile(
    '您当前使用的是系统默认用户名，建议先修改用户名后再发表评论。\n\n是否前往个人资料页面修改用户名？',
  )
  return false
}
