import type { LibraryKind } from '@/api/records/library'
import { buildByKind, libraryTabs } from '@/components/libraries/library-entries'

/** The texts of the form for each kind of entry. `type` is the name that the service uses for the kind. */
export const entryForms = {
  scenarios: {
    type: 'scenario',
    nameLabel: '桥段名称',
    nameHint: '例如：扮猪吃老虎',
    contentLabel: '桥段内容',
    contentHint: '描述这个桥段的具体内容',
  },
  styles: {
    type: 'style',
    nameLabel: '风格名称',
    nameHint: '例如：朴实无华',
    contentLabel: '风格描述',
    contentHint: '描述这种写作风格的特点',
  },
  vocabs: {
    type: 'vocab',
    nameLabel: '词汇分类名称',
    nameHint: '例如：搞笑滑稽',
    contentLabel: '特色词汇（标签形式）',
  },
  memes: {
    type: 'meme',
    nameLabel: '梗分类名称',
    nameHint: '例如：现代都市热梗',
    contentLabel: '热梗内容（标签形式）',
  },
} as const satisfies Record<LibraryKind, object>

export const kindLabel = (kind: LibraryKind) => libraryTabs.find((tab) => tab.kind === kind)!.label

export const entryTabs = { ...buildByKind(kindLabel), vocabs: '词汇库' }

/** Whether entries of this kind are lists of words. The other kinds contain a text. */
export const holdsWords = (kind: LibraryKind) => kind === 'vocabs' || kind === 'memes'
