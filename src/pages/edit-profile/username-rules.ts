/** Chinese characters count twice. */
const widthOf = (name: string) => name.replace(/[^\u0000-\u00ff]/g, '  ').length

/** What is wrong with a new name; empty when the service may judge it. */
export function usernameFault(name: string): string {
  if (!name) return '请输入新用户名'
  if (widthOf(name) > 12) return '用户名最多6个中文或12个英文字符'
  return name.length < 2 ? '用户名至少2个字符' : ''
}
