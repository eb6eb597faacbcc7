import { promiseTimeout } from '@vueuse/core'
import type { FilledTemplate } from '../records/novel'
import type { Id } from '../records/reply'
import { readGeneration, throwParseError, withErrorCallback, type TextCallback } from './generations'
import type { StreamEvent } from './stream-events'

/** Some replies contain `template_fields` and `template_data` only inside of `template`. */
interface TemplateChoice extends Pick<FilledTemplate, 'template_fields' | 'template_data'> {
  template?: FilledTemplate
}

interface TemplateRequest {
  idea?: string
  gender?: string
}

/**
 * The work for which AI writes a title. It is described by its idea and template, or by its background and main plot.
 */
interface TitleRequest extends TemplateRequest {
  template_id?: Id
  template_data?: Record<string, unknown>
  story_background?: string
  main_plot?: string
}

/** The relationships of each character, by the name of the character. */
type PlannedRelations = Record<string, object[]>

interface PlotResult {
  relationships: PlannedRelations | null
  firstChapterRequiredCharacters: string[] | null
}

const strictRules = { endsAtDone: true, onInvalidLine: throwParseError }
const httpErrorText = (status: number) => `HTTP ${status}: ${status}`

const pieceDelayMs = 50
const otherLineDelayMs = 10

/** Passes the lines on with pauses, so that a title appears on the screen piece by piece. */
async function* paceLines(lines: string[]) {
  for (const line of lines) {
    if (/^data: \s*$/.test(line)) continue
    yield line
    await promiseTimeout(line.startsWith('data: ') ? pieceDelayMs : otherLineDelayMs)
  }
}

/** Creates a method for a stream that only sends a text, and no other results. */
const textStream = (address: string) => async (body: object, onContent?: TextCallback) => {
  for await (const { content } of readGeneration(address, body)) if (content) onContent?.(content)
}

/**
 * The texts that AI writes for a novel, such as its title and outline. The service sends a text in pieces, but the
 * callbacks get the pieces only after all of them have arrived.
 *
 * Each method resolves when its stream ends, even if the event with `done` is missing. So callers have to check
 * whether the result is complete.
 */
export const novelStreams = {
  autoSelectTemplateStream: (
    request: TemplateRequest,
    onTemplate?: (choice: TemplateChoice) => void,
    onDone?: () => void,
    onError?: TextCallback,
  ) =>
    withErrorCallback(onError, async () => {
      for await (const event of readGeneration(
        'novel.php?action=auto_select_template_stream',
        request,
        strictRules,
      )) {
        const { template, template_fields, template_data } = event
        if (template || template_fields || template_data)
          onTemplate?.({ template, template_fields, template_data })
        if (event.done) onDone?.()
      }
    }),

  generateTemplateStream: (
    request: TemplateRequest,
    onTemplate?: (template: FilledTemplate) => void,
    onDone?: () => void,
    onError?: TextCallback,
  ) =>
    withErrorCallback(onError, async () => {
      const rules = { ...strictRules, describeStatus: httpErrorText }
      for await (const event of readGeneration(
        'novel.php?action=auto_select_template_stream',
        request,
        rules,
      )) {
        if (event.template) onTemplate?.(event.template)
        if (event.done) onDone?.()
      }
    }),

  generateTitleStream: (
    work: TitleRequest,
    onContent?: TextCallback,
    onDone?: () => void,
    onError?: TextCallback,
  ) =>
    withErrorCallback(onError, async () => {
      const rules = { endsAtDone: true, describeStatus: httpErrorText, pace: paceLines }
      for await (const event of readGeneration('novel.php?action=generate_title_stream', work, rules)) {
        if (event.content) onContent?.(event.content)
        if (!event.done) continue
        onDone?.()
        await promiseTimeout(pieceDelayMs)
      }
    }),

  generateOutlineStream: (
    novel: object,
    onContent?: TextCallback,
    onDone?: (outline: unknown) => void,
    onError?: TextCallback,
  ) =>
    withErrorCallback(onError, async () => {
      for await (const event of readGeneration(
        'novel.php?action=generate_outline_stream',
        novel,
        strictRules,
      )) {
        if (event.done) onDone?.(event.full_outline)
        else if (event.content) onContent?.(event.content)
      }
    }),

  generateBackgroundStream: textStream('novel.php?action=generate_background&stream=1'),
  generateHighlightsStream: textStream('novel.php?action=generate_highlights&stream=1'),

  async generatePlotStream(novel: object, onContent?: TextCallback, onDone?: (plot: PlotResult) => void) {
    const plot: PlotResult = { relationships: null, firstChapterRequiredCharacters: null }
    const address = 'novel.php?action=generate_plot&stream=1'
    for await (const event of readGeneration(address, novel)) {
      if (event.done) {
        plot.relationships = event.relationships ?? null
        plot.firstChapterRequiredCharacters = event.first_chapter_required_characters ?? null
      } else if (event.content) onContent?.(event.content)
    }
    onDone?.(plot)
    return plot
  },

  generateStyleStream: (
    sample: object,
    onContent?: TextCallback,
    onDone?: (event: StreamEvent) => void,
    onError?: TextCallback,
  ) =>
    withErrorCallback(onError, async () => {
      for await (const event of readGeneration('template.php?action=generate_style_stream', sample)) {
        if (event.done) onDone?.(event)
        else if (event.content) onContent?.(event.content)
      }
    }),
}
