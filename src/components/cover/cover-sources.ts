import type { CoverMode } from '@/components/creation/creation-form'

export interface CoverSource {
  mode: CoverMode
  icon: string
  name: string
  text: string
  tag?: string
}

export const aiCoverSource: CoverSource = {
  mode: 'ai',
  icon: '🤖',
  name: 'AI智能生成',
  text: '消耗10000字包，AI根据您的故事风格精心绘制独一无二的精美封面',
  tag: '推荐',
}

export const coverSources: CoverSource[] = [
  aiCoverSource,
  { mode: 'default', icon: '📚', name: '系统封面', text: '根据小说分类自动生成，包含书名和作者' },
  { mode: 'upload', icon: '📷', name: '上传图片', text: '上传您自己的图片，自动裁剪为3:4' },
]

export const coverButtonLabels = { ai: '开始生成精美封面', default: '生成系统封面', upload: '选择图片上传' }
export const confirmCoverLabel = '确认使用此封面'
