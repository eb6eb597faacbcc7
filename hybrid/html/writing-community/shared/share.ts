import type { Id } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'
import type { WritingPost } from '../records'
import { publicUrl, sectionLink, type Kind } from '../routes'

/** The link of a post for everybody, or of an answer to it, onto the clipboard. */
export const sharePost = ({ kind, id }: Pick<WritingPost, 'kind' | 'id'>, answer?: Id) =>
  copyText(publicUrl(sectionLink(kind as Kind, { post: id, answer }))).then(
    () => showToast('链接已复制'),
    () => showToast('当前环境无法复制链接'),
  )
