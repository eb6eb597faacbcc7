import type { FullBookAnalysisResult, SceneAnalysisResult } from '@/api/records/book-analysis'
import { recordOrEmpty } from '@/api/replies'
import { textsIn } from '@/components/reviews/read-values'
import { headingOf } from '../analysis/dimensions'

interface Section {
  title: string
  text?: string
  lines?: string[]
}

/** Returns a text of the analysis. The AI sometimes gives a list instead, which is joined. */
const textIn = (value: unknown) => textsIn(value)?.join('\n')

export function readScene(result: unknown) {
  const scene: SceneAnalysisResult = recordOrEmpty(result)
  return {
    heading: headingOf(scene.analysis_type),
    style: textIn(scene.writing_style),
    advantage: textIn(scene.style_advantage),
    libraryAdvice: textIn(scene.private_library_config),
  }
}

function sceneSections(result: unknown): Section[] {
  const { heading, style, advantage, libraryAdvice } = readScene(result)
  return [
    { title: '分析类型', text: heading },
    { title: '写作风格', text: style },
    { title: '风格优势', text: advantage },
    { title: '私有库配置建议', text: libraryAdvice },
  ]
}

function bookSections(result: unknown): Section[] {
  const book: FullBookAnalysisResult = recordOrEmpty(result)
  const { genre, style, tone, target_audience } = recordOrEmpty(book.template_setting)
  const setting = { 题材: genre, 风格: style, 基调: tone, 目标读者: target_audience }
  const lines = Object.entries(setting).flatMap(([name, text]) => (text ? [`${name}：${text}`] : []))
  return [
    { title: '创作思路', text: textIn(book.creation_thinking) },
    { title: '模板设定', lines },
    { title: '故事背景', text: textIn(book.story_background) },
    { title: '主要情节', text: textIn(book.main_plot) },
    { title: '故事亮点', text: textIn(book.story_highlights) },
    { title: '受欢迎原因', text: textIn(book.popularity_reason) },
  ]
}

/** Returns the parts of an analysis with their headings, without the empty ones. */
export function sectionsOf(kind: string, result: unknown): Section[] {
  const read = { scene: sceneSections, full: bookSections }[kind]
  return read && result ? read(result).filter(({ text, lines }) => text || lines?.length) : []
}
