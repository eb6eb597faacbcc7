import { reactive } from 'vue'
import { showGlobalToast } from '@/platform/dialogs'
import { navigateTo, reLaunch, redirectTo, switchTab } from '@/platform/pages'
import { showConfirm } from './dialogs'
import { publicName } from './public-name'
import { readUser } from './session'

/** The name that the service gives at registration holds the user's phone number. */
const isDefaultName = (name: string) => !name || name === '匿名用户' || /^用户(?:_|\d*$)/.test(name)

/** The name to show for a user, where one that nobody has chosen is none. */
export function displayUserName(name: unknown, fallback = '墨友'): string {
  const text = publicName(name, fallback)
  return text !== fallback && isDefaultName(text) ? '墨友' : text
}

export const isDefaultUsername = () => isDefaultName(String(readUser()?.username ?? '').trim())

interface GateOptions {
  /** What the user was about to do, as a short verb phrase. */
  scene?: string
  /** Where the user goes who keeps the name. */
  redirectTo?: string
}

const novelsTab = '/pages/novels/novels'

/** Shared by all pages: the gate shows on whichever places the `username-gate` component. */
export const usernameGateState = reactive({ visible: false, scene: '使用该功能', redirectTo: novelsTab })

export function openUsernameGate({ scene = '使用该功能', redirectTo = novelsTab }: GateOptions = {}) {
  Object.assign(usernameGateState, { visible: true, scene, redirectTo })
}

export function closeUsernameGate() {
  usernameGateState.visible = false
}

/** True when the gate stands in the way. */
export function checkUsernameGate(options?: GateOptions): boolean {
  const stopped = isDefaultUsername()
  if (stopped) openUsernameGate(options)
  else closeUsernameGate()
  return stopped
}

export async function openGateTarget(path: string) {
  if (!path) return
  const isTab = /^\/pages\/(?:index\/index|discover\/discover|novels\/novels)/.test(path)
  await (isTab ? switchTab(path) : redirectTo(path)).catch(() => reLaunch(path))
}

/** What the user was about to do waits beneath. Returns where they would have gone instead. */
export function goEditUsername(): string {
  closeUsernameGate()
  void navigateTo('/pages/edit-profile/edit-profile')
  return usernameGateState.redirectTo
}

export function leaveUsernameGate() {
  closeUsernameGate()
  void openGateTarget(usernameGateState.redirectTo || novelsTab)
}

const PRIVATE_SWITCH_NOTICES: Record<string, string> = {
  角色: '已切换到「私密发布」。发布后可在角色详情页点击设置按钮转为共创。',
  世界: '已切换到「私密模式」。发布后可在世界详情页点击设置按钮转为共创。',
}

/** Before something is published under a default name: change the name first, or publish privately. */
export async function askRenameOrPrivate({ targetName = '作品', privateLabel = '私密发布' } = {}): Promise<
  'edit' | 'private'
> {
  const question = [
    '您当前仍在使用系统默认用户名（由「用户_手机号」组成），其中包含您的注册手机号。',
    '为保护您的信息安全，共创发布前需要先修改用户名。',
    `建议您先选择「${privateLabel}」：发布完成后进入${targetName}详情页，点击设置按钮即可随时转为共创发布。`,
    '是否现在前往修改用户名？',
  ].join('\n\n')
  if (await showConfirm(question, { closesOnOutsideTap: false })) return 'edit'
  const notice = PRIVATE_SWITCH_NOTICES[targetName]
  if (notice) showGlobalToast(notice)
  return 'private'
}
