import type { Id } from './reply'

export interface Article {
  id: Id
  title: string
  cover_image?: string
  image?: string
}
