export type TemplateData = Record<string, unknown>

/** The filled-in fields of a novel's template; null when what is stored cannot be read. */
export function readTemplateData(stored: unknown): TemplateData | null {
  if (stored === undefined || stored === null || stored === '') return {}
  try {
    const data = typeof stored === 'string' ? JSON.parse(stored) : stored
    return data && typeof data === 'object' && !Array.isArray(data) ? data : null
  } catch {
    return null
  }
}

export const fieldLabel = (key: string) => (key === 'chapter_count' ? '目标章节' : key)
export const fieldText = (value: unknown) =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? '')
