/** Returns the length of a name, in which each Chinese character counts as two. */
const widthOf = (name: string) => name.replace(/[^\u0000-\u00ff]/g, '  ').length

/** Returns why a username is not allowed, or an empty string if it can be sent to the service. */
export function usernameFault(name: string): string {
  if (!name) return '请输入新用户名'
  if (widthOf(name) > 12) return '用户名最多6个中文或12个英文字符'
  return name.length < 2 ? '用户名至少2个字符' : ''
}
