import type { StoryDetail } from '@/api/records/world'

/** What can be changed about a story itself. */
export interface Properties {
  title: string
  /** What its readers know it by. */
  description: string
  /** As the service names it; empty without one. */
  cover: string
}

export const propertiesOf = ({ title, description, cover_image, objectives }: StoryDetail): Properties => ({
  title: title || '',
  description: objectives?.background || description || '',
  cover: cover_image || '',
})
