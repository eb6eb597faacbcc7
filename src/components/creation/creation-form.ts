import type { NovelTemplate } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import type { SheetDraft } from '@/composables/useSheetDraft'
import type { TemplateData } from './template-data'

/** What a template gives to a new work. */
export interface TemplateChoice {
  template: NovelTemplate | null
  template_id: Id
  category: string
  subCategory: string
  /** By the name of the template's field. */
  template_data: TemplateData
}

export type CoverMode = 'ai' | 'default' | 'upload'

/** What the author has decided about a work that does not exist yet. */
export interface CreationForm extends TemplateChoice {
  /** Tells it from others that do not exist yet. */
  key: number
  gender: '' | 'male' | 'female'
  idea: string
  title: string
  author_name: string
  cover_mode: CoverMode
  /** One for each way: another way throws none away. */
  covers: Partial<Record<CoverMode, string>>
  /** About characters whose form was left open. */
  typed: Record<string, SheetDraft>
}

export const emptyTemplateChoice = (): TemplateChoice => ({
  template: null,
  template_id: '',
  category: '',
  subCategory: '',
  template_data: {},
})

export const emptyCreationForm = (): CreationForm => ({
  ...emptyTemplateChoice(),
  key: Date.now(),
  gender: '',
  idea: '',
  title: '',
  author_name: '',
  cover_mode: 'ai',
  covers: {},
  typed: {},
})

/** Of the way that its author has chosen. */
export const chosenCover = ({ cover_mode, covers }: Pick<CreationForm, 'cover_mode' | 'covers'>) =>
  covers[cover_mode] ?? ''

/** What every new work is sent with. */
export const workFields = (form: CreationForm) => ({
  title: form.title,
  author_name: form.author_name,
  gender: form.gender,
  idea: form.idea,
  template_id: form.template_id,
  template_data: form.template_data,
  cover_image: chosenCover(form),
})
