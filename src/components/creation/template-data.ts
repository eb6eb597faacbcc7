import type { NovelTemplate, TemplateField } from '@/api/records/novel'
import { parseRecord, listOrEmpty } from '@/api/replies'
import { parseJson } from '@/platform/json'
import { normalizeFields } from '@/platform/reply-fields'

export type TemplateData = Record<string, unknown>

/** The filled-in fields of a novel's template; null when what is stored cannot be read. */
export function readTemplateData(stored: unknown): TemplateData | null {
  if (stored === undefined || stored === null || stored === '') return {}
  return parseRecord(parseJson(stored)) ?? null
}

/** One that comes with the app, not the author's own. */
export const isBuiltIn = ({ is_system }: NovelTemplate) => Number(is_system) === 1

/** What a template asks for. Throws when it cannot be read. */
export const templateFields = ({ fields }: NovelTemplate) =>
  listOrEmpty<TemplateField>(normalizeFields(JSON.parse(fields || '[]')))

export const fieldLabel = (key: string) => (key === 'chapter_count' ? '目标章节' : key)
/** Such a value can be read, not edited. */
export const isStructured = (value: unknown): value is TemplateData =>
  typeof value === 'object' && value !== null
export const fieldText = (value: unknown) =>
  isStructured(value) ? JSON.stringify(value) : String(value ?? '')
