import type { NovelTemplate } from '@/api/records/novel'
import { recordOrEmpty } from '@/api/replies'
import type { TemplateChoice } from './creation-form'
import { readTemplateData, templateFields, type TemplateData } from './template-data'

export interface TemplatePiece {
  /** Its values may stand in it. */
  template?: NovelTemplate & { template_data?: TemplateData | string }
  template_data?: TemplateData | string
}

/** One more piece of a template that the service has filled in. Values that cannot be read leave none. */
export function mergeTemplatePiece(choice: TemplateChoice, piece: TemplatePiece): TemplateChoice {
  const values = readTemplateData(piece.template_data ?? piece.template?.template_data)
  const template = recordOrEmpty(piece.template) as NovelTemplate
  return {
    ...choice,
    ...(Object.keys(template).length > 0 && {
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
  return {
    template,
    template_id: template.id,
    category: template.category || '',
    subCategory: template.sub_category || '',
    template_data: Object.fromEntries(templateFields(template).map(({ field }) => [field, ''])),
  }
}
