/** The labels of the occupation codes. Some characters have no code, but a text that their author has written. */
export const occupationLabels: Record<string, string> = {
  commoner: '平民',
  warrior: '战士/武者',
  merchant: '商人',
  noble: '贵族/官宦',
  scholar: '学者/谋士',
  ranger: '游侠',
  healer: '医者/药师',
  artisan: '工匠/技师',
  entertainer: '艺人',
  outlaw: '刺客/亡命徒',
}

/**
 * Returns the label of a code, for example 平民 for the occupation `commoner`. Some characters have a text by their
 * author in place of a code. Such a text is returned unchanged.
 */
export function labelFor(labels: Record<string, string>, code?: string | null) {
  const key = code?.toLowerCase() ?? ''
  return Object.hasOwn(labels, key) ? labels[key]! : (code ?? '')
}
