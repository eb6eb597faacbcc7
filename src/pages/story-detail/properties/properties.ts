import type { StoryDetail } from '@/api/records/world'

/** The fields that the author of a story can edit. */
export interface StoryProperties {
  title: string
  /** The synopsis (简介) that readers see. */
  description: string
  /** The cover's path or URL as the service stores it. Empty if there is no cover. */
  cover: string
}

export const propertiesOf = ({
  title,
  description,
  cover_image,
  objectives,
}: StoryDetail): StoryProperties => ({
  title: title || '',
  description: objectives?.background || description || '',
  cover: cover_image || '',
})
