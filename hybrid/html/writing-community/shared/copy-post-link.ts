import type { Id } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'
import type { WritingPost } from '../records'
import { publicUrl, sectionLink, type SectionKind } from '../routes'

/** Copies the web address of a post, or of one answer to it. People without the app can open this address, too. */
export function copyPostLink({ kind, id }: Pick<WritingPost, 'kind' | 'id'>, answer?: Id) {
  const postUrl = publicUrl(sectionLink(kind as SectionKind, { post: id, answer }))
  return copyText(postUrl).then(
    () => showToast('链接已复制'),
    () => showToast('当前环境无法复制链接'),
  )
}
