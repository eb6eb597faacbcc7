import type { NovelTemplate, TemplateField } from '@/api/records/novel'
import type { TemplateChoice } from './creation-form'
import { readTemplateData, type TemplateData } from './template-data'

export interface TemplatePiece {
  template?: NovelTemplate
  template_data?: TemplateData | string
}

/** One more piece of a template that the service has filled in. Values that cannot be read leave none. */
export function addPiece(choice: TemplateChoice, { template, template_data }: TemplatePiece): TemplateChoice {
  const values = readTemplateData(template_data)
  return {
    ...choice,
    ...(template && {
      template,
      template_id: template.id ?? '',
      category: template.category || template.name || '',
      subCategory: template.sub_category || '',
    }),
    template_data: values ? { ...choice.template_data, ...values } : {},
  }
}

/** A template that the author fills in. Throws when its fields cannot be read. */
export function blankChoice(template: NovelTemplate): TemplateChoice {
  const fields: TemplateField[] = JSON.parse(template.fields || '[]') ?? []
  return {
    template,
    template_id: template.id,
    category: template.category || '',
    subCategory: template.sub_category || '',
    template_data: Object.fromEntries(fields.map(({ field }) => [field, ''])),
  }
}
