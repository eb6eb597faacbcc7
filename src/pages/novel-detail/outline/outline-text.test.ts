import { describe, expect, it } from 'vitest'
import { parseOutline, replaceSection } from './outline-text'

const abc = '故事背景设定：\nA\n\n故事主要情节：\nB\n\n亮点&简介：\nC'

describe('reading', () => {
  it.each([
    ['three sections', abc, ['A', 'B', 'C']],
    ['nothing', '', ['', '', '']],
    ['text behind a header on its own line', '故事背景设定：A\n\n亮点&简介：\nC', ['', '', 'C']],
    ['blank lines around', '故事背景设定： \n\n A \n\n\n\n故事主要情节：\nB', ['A', 'B', '']],
    ['a header directly before the next', '故事背景设定：\n故事主要情节：\nB', ['', 'B', '']],
    ['an empty section as it is written', abc.replace('A', '').replace('B', ''), ['', '', 'C']],
    ['a missing section between', '故事背景设定：\nA\n\n亮点&简介：\nC', ['A', '', 'C']],
  ])('%s', (_name, outline, [background, plot, highlights]) => {
    expect(parseOutline(outline)).toEqual({ background, plot, highlights })
  })
})

describe('writing one section', () => {
  it('leaves the others as they are', () => {
    expect(replaceSection(abc, 'plot', 'B2')).toBe(abc.replace('B', 'B2'))
    expect(replaceSection(abc, 'highlights', 'C2')).toBe(abc.replace('C', 'C2'))
  })

  it.each([
    ['in front', `主角：林晚舟\n\n${abc}`],
    ['in between', abc.replace('\n\n亮点', '\n\n配角：阿渡\n\n亮点')],
  ])('keeps foreign text %s', (_place, outline) => {
    const written = replaceSection(outline, 'background', '新的背景')
    expect(written).toBe(outline.replace('A', '新的背景'))
  })

  it('adds a missing section at its place', () => {
    const outline = '序言\n\n故事背景设定：\nA\n\n亮点&简介：\nC'
    const written = replaceSection(outline, 'plot', 'B')
    expect(written).toBe(`序言\n\n${abc}`)
    expect(replaceSection('一段旧大纲', 'highlights', 'C')).toBe('一段旧大纲\n\n亮点&简介：\nC')
    expect(replaceSection('', 'background', 'A')).toBe('故事背景设定：\nA')
  })

  it('finds an empty section at the very end', () => {
    const outline = '故事背景设定：\nA\n\n亮点&简介：'
    expect(replaceSection(outline, 'highlights', 'C')).toBe(`${outline}\nC`)
  })

  it('keeps special characters of a replacement', () => {
    expect(parseOutline(replaceSection(abc, 'plot', "$& $1 $'")).plot).toBe("$& $1 $'")
  })

  it('reads a long outline at once', () => {
    const long = abc.replace('A', '字'.repeat(50_000)).replace('B', `\n${' '.repeat(50_000)}`)
    const start = performance.now()
    expect(parseOutline(long).highlights).toBe('C')
    expect(performance.now() - start).toBeLessThan(200)
  })
})
