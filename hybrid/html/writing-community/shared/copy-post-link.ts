import type { Id } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { copyText } from '@/platform/system'
import type { WritingPost } from '../records'
import { publicUrl, sectionLink, type SectionKind } from '../routes'

/** Copies a link to a post, or to one answer below it, that also opens without the app. */
export const copyPostLink = ({ kind, id }: Pick<WritingPost, 'kind' | 'id'>, answer?: Id) =>
  copyText(publicUrl(sectionLink(kind as SectionKind, { post: id, answer }))).then(
    () => showToast('链接已复制'),
    () => showToast('当前环境无法复制链接'),
  )
