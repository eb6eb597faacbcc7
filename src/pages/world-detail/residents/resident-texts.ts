import type { Resident } from '@/api/records/world'
import { firstCharacters } from '@/shell/formatters'

/** As much of a name or a role as a card has room for. */
export function shortLabel(text?: string | null) {
  const start = firstCharacters(text || '主要角色', 4)
  return text && start !== text ? `${start}...` : start
}

export const nameOf = ({ character_name, name }: Resident) => character_name || name || ''
export const introOf = ({ intro, biography }: Resident) => intro || biography || ''
