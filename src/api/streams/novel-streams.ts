import { promiseTimeout } from '@vueuse/core'
import { readGeneration, refuseBroken, reportFailure, type OnText } from './generations'

interface TemplateChoice {
  /** `id`, `name`, `category`, `sub_category`; some replies put its fields and values into it. */
  template?: any
  template_fields?: any[]
  /** Values by field, as a record or its JSON text. */
  template_data?: any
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
    wish: object,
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
    wish: object,
    onTemplate?: (template: any) => void,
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

  generateTitleStream: (work: object, onContent?: OnText, onDone?: () => void, onError?: OnText) =>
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
    onDone?: (outline: any) => void,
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

  async generatePlotStream(
    novel: object,
    onContent?: OnText,
    onDone?: (plot: { relationships: any; firstChapterRequiredCharacters: any }) => void,
  ) {
    const plot = { relationships: null, firstChapterRequiredCharacters: null }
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
    onDone?: (event: any) => void,
    onError?: OnText,
  ) =>
    reportFailure(onError, async () => {
      for await (const event of readGeneration('template.php?action=generate_style_stream', sample)) {
        if (event.done) onDone?.(event)
        else if (event.content) onContent?.(event.content)
      }
    }),
}
