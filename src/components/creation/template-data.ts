import type { NovelTemplate, TemplateField } from '@/api/records/novel'
import { parseRecord, listOrEmpty } from '@/api/replies'
import { parseJson } from '@/platform/json'
import { normalizeFields } from '@/platform/reply-fields'

export type TemplateData = Record<string, unknown>

/** Reads the values of a novel's template fields. Returns null if the stored text is invalid. */
export function readTemplateData(stored: unknown): TemplateData | null {
  if (stored === undefined || stored === null || stored === '') return {}
  return parseRecord(parseJson(stored)) ?? null
}

/** Whether the template comes with the app. All others were made by the user. */
export const isBuiltIn = ({ is_system }: NovelTemplate) => Number(is_system) === 1

/** Returns the fields that a template asks for. Throws if their list is invalid. */
export const templateFields = ({ fields }: NovelTemplate) =>
  listOrEmpty<TemplateField>(normalizeFields(JSON.parse(fields || '[]')))

export const fieldLabel = (key: string) => (key === 'chapter_count' ? '目标章节' : key)
/** Lists and records are shown as JSON, and cannot be edited. */
export const isStructured = (value: unknown): value is TemplateData =>
  typeof value === 'object' && value !== null
export const fieldText = (value: unknown) =>
  isStructured(value) ? JSON.stringify(value) : String(value ?? '')
