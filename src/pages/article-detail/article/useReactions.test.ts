import { flushPromises } from '@vue/test-utils'
import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import type { Article } from '@/api/records/article'
import { storeLogin } from '@/shell/session'
import { useReactions } from './useReactions'

const calls = vi.hoisted(() => ({ checkLike: vi.fn(), checkFavorite: vi.fn(), favoriteArticle: vi.fn() }))
vi.mock('@/api', () => ({ api: calls }))
vi.mock('@/platform/page-hooks', () => ({ onHide() {} }))

it('an article stays a favorite if the state from before the tap arrives late', async () => {
  storeLogin('token', { id: 1 })
  let answerCheck!: (reply: object) => void
  calls.checkFavorite.mockReturnValue(new Promise((resolve) => (answerCheck = resolve)))
  calls.favoriteArticle.mockResolvedValue({ success: true, is_favorite: true })
  const article = ref<Article | null>(null)
  const { favorited, toggleFavorite } = effectScope().run(() => useReactions('1', article))!
  article.value = { id: 1 } as Article
  await flushPromises()

  await toggleFavorite()
  expect(favorited.value).toBe(true)
  answerCheck({ success: true, is_favorite: false })
  await flushPromises()
  expect(favorited.value).toBe(true)
})
