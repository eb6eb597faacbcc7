import type { PageQuery } from '@/platform/address'

const titles = { add_portrait: '新增立绘', edit_portrait: '编辑生成新立绘', edit_display: '编辑立绘' }

/** What the user wants to do on this page: create a character, or make another portrait of an existing one. */
export interface PagePurpose {
  mode: 'create' | keyof typeof titles
  title: string
  /** The id of the existing character; 0 for a new one. */
  characterId: number
  /** The existing portrait whose look the editor starts with; 0 if the service may choose it. */
  portraitId: number
}

const parseId = (text: unknown) => parseInt(String(text), 10) || 0

export function readPurpose({ edit, mode, character_id, portrait_id }: PageQuery): PagePurpose {
  const ids = { characterId: parseId(character_id), portraitId: parseId(portrait_id) }
  if (edit !== '1') return { mode: 'create', title: '创建角色', ...ids }
  const editMode = mode === 'add_portrait' || mode === 'edit_portrait' ? mode : 'edit_display'
  return { mode: editMode, title: titles[editMode], ...ids }
}
