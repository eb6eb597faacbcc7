import type { PageQuery } from '@/platform/address'

const titles = { add_portrait: '新增立绘', edit_portrait: '编辑生成新立绘', edit_display: '编辑立绘' }

/** What the page was opened for: somebody new, or another portrait of somebody who exists. */
export interface Entry {
  mode: 'create' | keyof typeof titles
  title: string
  /** 0 for somebody new. */
  characterId: number
  /** The portrait to begin with, 0 for none in particular. */
  portraitId: number
}

const idIn = (text: unknown) => parseInt(String(text), 10) || 0

export function readEntry({ edit, mode, character_id, portrait_id }: PageQuery): Entry {
  const ids = { characterId: idIn(character_id), portraitId: idIn(portrait_id) }
  if (edit !== '1') return { mode: 'create', title: '创建角色', ...ids }
  const known = mode === 'add_portrait' || mode === 'edit_portrait' ? mode : 'edit_display'
  return { mode: known, title: titles[known], ...ids }
}
