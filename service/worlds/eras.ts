import type { WorldRow } from './rows.ts'

/**
 * The service derives the era of a world from the drawing style of its map. The keys are these styles. Worlds with
 * another style, such as 童话绘本, have no era.
 */
const eras: Record<string, { era_type: string; era_text: string }> = {
  古风水墨: { era_type: 'ancient', era_text: '王朝鼎盛' },
  航海羊皮纸: { era_type: 'ancient', era_text: '火药风帆' },
  暗黑哥特: { era_type: 'modern', era_text: '' },
}

export const eraOf = ({ type_name }: WorldRow): { era_type?: string; era_text?: string } =>
  eras[type_name] ?? {}
