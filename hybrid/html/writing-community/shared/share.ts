import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'
import type { WritingPost } from '../records'
import { publicUrl, sectionLink, type Kind } from '../routes'

/** The link of a post for everybody, onto the clipboard. */
export const sharePost = ({ kind, id }: Pick<WritingPost, 'kind' | 'id'>) =>
  copyText(publicUrl(sectionLink(kind as Kind, { post: id }))).then(
    () => showToast('链接已复制'),
    () => showToast('当前环境无法复制链接'),
  )
