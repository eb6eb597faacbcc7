import { workFields, type CreationForm } from '../creation-form'
import { emptyCast, type Cast } from './cast'

/** What a short story is to be, beside what is decided about every work. */
export interface ShortStoryForm extends Cast {
  /** Empty while the field is. */
  target_words: number | ''
  story_background: string
  main_plot: string
}

export const emptyShortStory = (): ShortStoryForm => ({
  ...emptyCast(),
  target_words: 20_000,
  story_background: '',
  main_plot: '',
})

/** As it is created. */
export const shortStoryWork = (form: CreationForm, story: ShortStoryForm) => ({
  ...workFields(form),
  type: 'short',
  cover_mode: form.cover_mode,
  category: form.template?.category,
  is_short: 1,
  ...story,
})
