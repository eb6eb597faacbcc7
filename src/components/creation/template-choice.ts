import type { NovelTemplate } from '@/api/records/novel'
import { recordOrEmpty } from '@/api/replies'
import { showConfirm } from '@/shell/dialogs'
import type { TemplateChoice } from './creation-form'
import { fieldText, readTemplateData, templateFields, type TemplateData } from './template-data'

export interface TemplatePiece {
  /**
   * The service sends the values of the template's fields (`template_data`) either inside of the template or beside
   * it.
   */
  template?: NovelTemplate & { template_data?: TemplateData | string }
  template_data?: TemplateData | string
}

/**
 * AI sends a template piece by piece. Returns the template with the next piece added. If the field values in this
 * piece cannot be read, the values from earlier pieces are removed as well.
 */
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

/**
 * Returns the template with an empty value for each of its fields, for the user to fill in. Throws if its list of
 * fields is invalid.
 */
export function blankChoice(template: NovelTemplate): TemplateChoice {
  return {
    template,
    template_id: template.id,
    category: template.category || '',
    subCategory: template.sub_category || '',
    template_data: Object.fromEntries(templateFields(template).map(({ field }) => [field, ''])),
  }
}

/** Whether a field of the template contains a text. */
export const isFilledIn = ({ template_data }: Pick<TemplateChoice, 'template_data'>) =>
  Object.values(template_data).some((value) => fieldText(value).trim())

/** Asks the user before another template, whose fields are empty, replaces the one that is filled in. */
export const confirmTemplateChange = () => showConfirm('确认使用新模板？当前已填写的内容将被清空。')
