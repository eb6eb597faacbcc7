import { showToast } from '@/platform/dialogs'
import { navigateTo } from '@/platform/pages'
import { showConfirm } from '@/shell/dialogs'
import { hasLoginToken } from '@/shell/login-gates'
import { readUser } from '@/shell/session'
import { isDefaultUsername } from '@/shell/username-gate'

export function requireLogin() {
  if (!hasLoginToken()) showToast('请先登录')
  return hasLoginToken()
}

/** Asks whether the user wants to complete their profile, and opens it if they agree. The typed comment is kept. */
async function offerToEditProfile(question: string) {
  if (await showConfirm(question)) await navigateTo('/pages/edit-profile/edit-profile')
}

export function requirePhone(textKind: string) {
  if (readUser()?.phone) return true
  void offerToEditProfile(
    `您还未绑定手机号，绑定手机号后才能发表${textKind}。\n\n是否前往个人资料页面绑定手机号？`,
  )
  return false
}

export function requireUsername() {
  if (!isDefaultUsername()) return true
  void offerToEditProfile(
    '您当前使用的是系统默认用户名，建议先修改用户名后再发表评论。\n\n是否前往个人资料页面修改用户名？',
  )
  return false
}
