import { workFields, type CreationForm } from '../creation-form'
import { emptyCast, type PlannedCast } from './cast'

/** The fields that only short stories have. They are stored on the device together with the `CreationForm`. */
export interface ShortStoryForm extends PlannedCast {
  /** The wanted length of the text; `''` if the user has emptied the field. */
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

export const shortStoryBody = (form: CreationForm, story: ShortStoryForm) => ({
  ...workFields(form),
  type: 'short',
  cover_mode: form.cover_mode,
  category: form.template?.category,
  is_short: 1,
  ...story,
})
