import type { FullBookAnalysisResult, SceneAnalysisResult } from '@/api/records/book-analysis'
import { recordIn } from '@/api/replies'
import { headingOf } from '../analysis/dimensions'

interface Section {
  title: string
  text?: string
  lines?: string[]
}

function sceneSections(result: SceneAnalysisResult): Section[] {
  return [
    { title: '分析类型', text: headingOf(result.analysis_type) },
    { title: '写作风格', text: result.writing_style },
    { title: '风格优势', text: result.style_advantage },
    { title: '私有库配置建议', text: result.private_library_config },
  ]
}

function bookSections(result: FullBookAnalysisResult): Section[] {
  const { genre, style, tone, target_audience } = recordIn(result.template_setting)
  const setting = { 题材: genre, 风格: style, 基调: tone, 目标读者: target_audience }
  const lines = Object.entries(setting).flatMap(([name, text]) => (text ? [`${name}：${text}`] : []))
  return [
    { title: '创作思路', text: result.creation_thinking },
    { title: '模板设定', lines },
    { title: '故事背景', text: result.story_background },
    { title: '主要情节', text: result.main_plot },
    { title: '故事亮点', text: result.story_highlights },
    { title: '受欢迎原因', text: result.popularity_reason },
  ]
}

/** What an analysis has to say: the parts that it holds. */
export function sectionsOf(kind: string, result: unknown): Section[] {
  const read = { scene: sceneSections, full: bookSections }[kind]
  return read && result ? read(recordIn(result)).filter(({ text, lines }) => text || lines?.length) : []
}
