/** Codes that stand where others have written what somebody is in their own words. */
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

/** A code without a name is shown as it stands. */
export function labelFor(names: Record<string, string>, code?: string | null) {
  const known = code?.toLowerCase() ?? ''
  return Object.hasOwn(names, known) ? names[known]! : (code ?? '')
}
