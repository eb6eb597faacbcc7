import { effectScope, shallowRef } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import type { Comment } from '@/api/records/comment'
import type { ApiReply } from '@/api/records/reply'
import { storeLogin } from '@/shell/session'
import { defaultCommentOptions, type CommentOptions } from './comment-options'
import { useCommentDraft } from './useCommentDraft'
import type { CommentSubject } from './useComments'

vi.mock('@/shell/dialogs', () => ({ showAlert: async () => true }))
afterEach(() => localStorage.clear())

const commentBy = (id: number, username: string) => ({ id, username, content: '灯还亮着' }) as Comment

it('if a comment cannot be sent, it still replies to the same comment, even if the user has tapped another one meanwhile', async () => {
  storeLogin('token', { id: 1 })
  let answer!: (reply: ApiReply) => void
  const post = () => new Promise<ApiReply>((resolve) => (answer = resolve))
  const subject = shallowRef({ id: 'moment_id:1' } as CommentSubject)
  const options = defaultCommentOptions as unknown as CommentOptions
  const { draft, commentInput, setAnsweredComment, send } = effectScope().run(() =>
    useCommentDraft(subject, options, { post, findPosted: async () => undefined }),
  )!

  setAnsweredComment(commentBy(7, '沈听澜'))
  commentInput.value = '我也看见了'
  const sent = send()
  setAnsweredComment(commentBy(8, '阿迟'))
  answer({ code: 400, msg: '请稍后再试' })
  await sent
  expect(draft.value).toMatchObject({ text: '我也看见了', answered: { username: '沈听澜' } })
})
