import type { CreationForm } from './creation-form'
import { hasCharacters } from './story/cast'
import type { ShortStoryForm } from './story/short-story'

/**
 * Whether a work that is not created yet contains something that the user would miss: a text, a template, a cover or
 * a character.
 */
export function isWorthKeeping(
  { idea, title, author_name, template, covers }: CreationForm,
  story?: ShortStoryForm,
) {
  const texts = [idea, title, author_name, story?.story_background, story?.main_plot]
  return (
    template !== null ||
    Boolean(story && hasCharacters(story)) ||
    [...texts, ...Object.values(covers)].some((text) => text?.trim())
  )
}
