/*
 * Picks a template for an idea from the system templates that fit its gender, and answers each
 * field with an example or with a sentence built around the idea.
 */
import type { Call } from '../core/call.ts'
import { rowsOf } from '../core/rows.ts'

const exampleValues: Record<string, string> = {
  主角姓名: '沈渡',
  女主姓名: '林知夏',
  男主姓名: '许沉舟',
  主角身份: '归来的旧人',
  故事基调: '克制、悬疑，带一点温情',
}

/** Chooses a template for the user's idea and fills in its fields. Each call returns another template. */
export function chooseTemplate({ store, body }: Call) {
  const fitting = rowsOf(store.templates).filter(
    (row) => row.is_system && row.category !== '短篇' && (!row.gender || row.gender === body.gender),
  )
  // The counter is shared by all callers and only ever grows, and the remainder wraps it. With the
  // seeded rows, five templates fit male, so turns 0 and 5 give the same one.
  const template = fitting[store.templateTurn++ % fitting.length]
  const template_fields: { field: string }[] = JSON.parse(template.fields)
  const idea = String(body.idea ?? '').slice(0, 40)
  const template_data = Object.fromEntries(
    template_fields.map(({ field }) => [
      field,
      exampleValues[field] ?? `由“${idea}”引出的${field}，在第一幕埋下，第三幕揭晓`,
    ]),
  )
  return { template, template_fields, template_data }
}
