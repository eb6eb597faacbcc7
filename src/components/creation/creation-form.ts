import type { NovelTemplate } from '@/api/records/novel'
import type { Id } from '@/api/records/reply'
import type { SheetDraft } from '@/composables/useSheetDraft'
import type { TemplateData } from './template-data'

/** The template of a new work, and the values that fill its fields. */
export interface TemplateChoice {
  template: NovelTemplate | null
  template_id: Id
  category: string
  subCategory: string
  /** The contents of the template's fields, by the name of each field. */
  template_data: TemplateData
}

export type CoverMode = 'ai' | 'default' | 'upload'

/**
 * What the user has entered for a work that is not created yet. It is stored on the device: do not rename its fields.
 */
export interface CreationForm extends TemplateChoice {
  /** Identifies the work until the service has given it an id. Its paid requests are remembered under this key. */
  key: number
  gender: '' | 'male' | 'female'
  idea: string
  title: string
  author_name: string
  cover_mode: CoverMode
  /** The URL of one cover for each kind, so that the user can switch between the kinds without losing a cover. */
  covers: Partial<Record<CoverMode, string>>
  /** Drafts of character forms that were closed without saving. */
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

/**
 * Returns the URL of the cover of the selected kind, such as the one drawn by AI. Empty if there is no such cover
 * yet.
 */
export const chosenCoverUrl = ({ cover_mode, covers }: Pick<CreationForm, 'cover_mode' | 'covers'>) =>
  covers[cover_mode] ?? ''

/** Fields of the creation request that novels and short stories have in common. */
export const workFields = (form: CreationForm) => ({
  title: form.title,
  author_name: form.author_name,
  gender: form.gender,
  idea: form.idea,
  template_id: form.template_id,
  template_data: form.template_data,
  cover_image: chosenCoverUrl(form),
})
