import type { CreationForm } from './creation-form'
import { hasCharacters } from './story/cast'
import type { ShortStoryForm } from './story/short-story'

/** Of a work that does not exist yet: something would be lost with it, whatever else its author has emptied. */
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
