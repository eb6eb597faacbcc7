import type { Resident } from '@/api/records/world'
import { firstCharacters } from '@/shell/formatters'

/** Shortens a name or role to four letters, because a card has no room for more. */
export function shortLabel(text?: string | null) {
  const start = firstCharacters(text || '主要角色', 4)
  return text && start !== text ? `${start}...` : start
}

export const nameOf = ({ character_name, name }: Resident) => character_name || name || ''
export const introOf = ({ intro, biography }: Resident) => intro || biography || ''
