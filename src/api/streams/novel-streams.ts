import { promiseTimeout } from '@vueuse/core'
import type { FilledTemplate } from '../records/novel'
import type { Id } from '../records/reply'
import { readGeneration, refuseBroken, reportFailure, type OnText } from './generations'
import type { StreamEvent } from './stream-events'

/** Some replies put the fields and their values into the template. */
interface TemplateChoice extends Pick<FilledTemplate, 'template_fields' | 'template_data'> {
  template?: FilledTemplate
}

interface Wish {
  idea?: string
  gender?: string
}

/** What a title is to fit: an idea with its template, or a story that is planned. */
interface Untitled extends Wish {
  template_id?: Id
  template_data?: Record<string, unknown>
  story_background?: string
  main_plot?: string
}

/** By the name of a character, who is what to them. */
type PlannedRelations = Record<string, object[]>

interface PlotEnd {
  relationships: PlannedRelations | null
  firstChapterRequiredCharacters: string[] | null
}

const whole = { endsAtDone: true, onBroken: refuseBroken }
const statusTwice = (status: number) => `HTTP ${status}: ${status}`

const perPiece = 50
const perOtherLine = 10

/** At the speed of writing, so that a title grows on the screen. */
async function* written(lines: string[]) {
  for (const line of lines) {
    if (/^data: \s*$/.test(line)) continue
    yield line
    await promiseTimeout(line.startsWith('data: ') ? perPiece : perOtherLine)
  }
}

/** Text whose pieces are all that counts. */
const textStream = (address: string) => async (body: object, onContent?: OnText) => {
  for await (const { content } of readGeneration(address, body)) if (content) onContent?.(content)
}

/** Each method resolves at the end of its stream, also of one without a final object. */
export const novelStreams = {
  autoSelectTemplateStream: (
    wish: Wish,
    onTemplate?: (choice: TemplateChoice) => void,
    onDone?: () => void,
    onError?: OnText,
  ) =>
    reportFailure(onError, async () => {
      for await (const event of readGeneration('novel.php?action=auto_select_template_stream', wish, whole)) {
        const { template, template_fields, template_data } = event
        if (template || template_fields || template_data)
          onTemplate?.({ template, template_fields, template_data })
        if (event.done) onDone?.()
      }
    }),

  generateTemplateStream: (
    wish: Wish,
    onTemplate?: (template: FilledTemplate) => void,
    onDone?: () => void,
    onError?: OnText,
  ) =>
    reportFailure(onError, async () => {
      const rules = { ...whole, statusText: statusTwice }
      for await (const event of readGeneration('novel.php?action=auto_select_template_stream', wish, rules)) {
        if (event.template) onTemplate?.(event.template)
        if (event.done) onDone?.()
      }
    }),

  generateTitleStream: (work: Untitled, onContent?: OnText, onDone?: () => void, onError?: OnText) =>
    reportFailure(onError, async () => {
      const rules = { endsAtDone: true, statusText: statusTwice, pace: written }
      for await (const event of readGeneration('novel.php?action=generate_title_stream', work, rules)) {
        if (event.content) onContent?.(event.content)
        if (!event.done) continue
        onDone?.()
        await promiseTimeout(perPiece)
      }
    }),

  generateOutlineStream: (
    novel: object,
    onContent?: OnText,
    onDone?: (outline: unknown) => void,
    onError?: OnText,
  ) =>
    reportFailure(onError, async () => {
      for await (const event of readGeneration('novel.php?action=generate_outline_stream', novel, whole)) {
        if (event.done) onDone?.(event.full_outline)
        else if (event.content) onContent?.(event.content)
      }
    }),

  generateBackgroundStream: textStream('novel.php?action=generate_background&stream=1'),
  generateHighlightsStream: textStream('novel.php?action=generate_highlights&stream=1'),

  async generatePlotStream(novel: object, onContent?: OnText, onDone?: (plot: PlotEnd) => void) {
    const plot: PlotEnd = { relationships: null, firstChapterRequiredCharacters: null }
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
    onContent?: OnText,
    onDone?: (event: StreamEvent) => void,
    onError?: OnText,
  ) =>
    reportFailure(onError, async () => {
      for await (const event of readGeneration('template.php?action=generate_style_stream', sample)) {
        if (event.done) onDone?.(event)
        else if (event.content) onContent?.(event.content)
      }
    }),
}
