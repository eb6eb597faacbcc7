import { describe, expect, it } from 'vitest'
import { parseOutline, replaceSection } from './outline-text'

const abc = '故事背景设定：\nA\n\n故事主要情节：\nB\n\n亮点&简介：\nC'

describe('parseOutline', () => {
  it.each([
    ['returns the texts of the three sections of an outline', abc, ['A', 'B', 'C']],
    ['returns empty sections for an empty outline', '', ['', '', '']],
    [
      'ignores a header that is followed by text on the same line',
      '故事背景设定：A\n\n亮点&简介：\nC',
      ['', '', 'C'],
    ],
    [
      'removes blank lines around a section',
      '故事背景设定： \n\n A \n\n\n\n故事主要情节：\nB',
      ['A', 'B', ''],
    ],
    [
      'returns an empty text for a section whose header is directly followed by the next header',
      '故事背景设定：\n故事主要情节：\nB',
      ['', 'B', ''],
    ],
    [
      'returns an empty text for a section that has only blank lines below its header',
      abc.replace('A', '').replace('B', ''),
      ['', '', 'C'],
    ],
    ['returns an empty text for a missing section', '故事背景设定：\nA\n\n亮点&简介：\nC', ['A', '', 'C']],
  ])('%s', (_name, outline, [background, plot, highlights]) => {
    expect(parseOutline(outline)).toEqual({ background, plot, highlights })
  })

  it('reads an outline of 100,000 characters within 0.2 seconds', () => {
    const long = abc.replace('A', '字'.repeat(50_000)).replace('B', `\n${' '.repeat(50_000)}`)
    const start = performance.now()
    expect(parseOutline(long).highlights).toBe('C')
    expect(performance.now() - start).toBeLessThan(200)
  })
})

describe('replaceSection', () => {
  it('changes only the given section', () => {
    expect(replaceSection(abc, 'plot', 'B2')).toBe(abc.replace('B', 'B2'))
    expect(replaceSection(abc, 'highlights', 'C2')).toBe(abc.replace('C', 'C2'))
  })

  it.each([
    ['above the first section', `主角：林晚舟\n\n${abc}`],
    ['between two sections', abc.replace('\n\n亮点', '\n\n配角：阿渡\n\n亮点')],
  ])('keeps notes %s when a section of the outline is changed', (_place, outline) => {
    const written = replaceSection(outline, 'background', '新的背景')
    expect(written).toBe(outline.replace('A', '新的背景'))
  })

  it('adds a missing section in the right order', () => {
    const outline = '序言\n\n故事背景设定：\nA\n\n亮点&简介：\nC'
    const written = replaceSection(outline, 'plot', 'B')
    expect(written).toBe(`序言\n\n${abc}`)
    expect(replaceSection('一段旧大纲', 'highlights', 'C')).toBe('一段旧大纲\n\n亮点&简介：\nC')
    expect(replaceSection('', 'background', 'A')).toBe('故事背景设定：\nA')
  })

  it('fills an empty section at the end of the outline', () => {
    const outline = '故事背景设定：\nA\n\n亮点&简介：'
    expect(replaceSection(outline, 'highlights', 'C')).toBe(`${outline}\nC`)
  })

  it('keeps $ signs in the new text', () => {
    expect(parseOutline(replaceSection(abc, 'plot', "$& $1 $'")).plot).toBe("$& $1 $'")
  })
})
