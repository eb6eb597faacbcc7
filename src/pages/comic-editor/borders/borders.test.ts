import { describe, expect, it } from 'vitest'
import type { ComicShot, FrameLine, PageFrame, StoredPageFrame } from '@/api/records/comics'
import { buildFrameLines } from './frame-lines'
import { detectGutterLines } from './gutters'
import { emptyFrame, normalizePageFrame } from './page-frame'

const slot = (x: number, y: number, w = 0.5, h = 0.5) => ({ x, y, w, h })
const line = (x1: number, y1: number, x2: number, y2: number) => ({ x1, y1, x2, y2 })

describe('the lines between the slots of a comic page', () => {
  it.each([
    [
      'four slots have four lines that meet in the middle',
      [slot(0, 0), slot(0.5, 0), slot(0, 0.5), slot(0.5, 0.5)],
      [line(0.5, 0, 0.5, 0.5), line(0.5, 0.5, 0.5, 1), line(0, 0.5, 0.5, 0.5), line(0.5, 0.5, 1, 0.5)],
    ],
    [
      'vertical lines are listed before horizontal ones, whatever the order of the slots',
      [slot(0.5, 0), slot(0, 0.5, 1), slot(0, 0)],
      [line(0.5, 0, 0.5, 0.5), line(0, 0.5, 0.5, 0.5), line(0.5, 0.5, 1, 0.5)],
    ],
    ['slots with a gap between them have no line', [slot(0, 0), slot(0.502, 0)], []],
    ['slots that touch along only a hundredth of the page have no line', [slot(0, 0), slot(0.5, 0.49)], []],
    ['a single slot has no line', [slot(0, 0, 1, 1)], []],
    [
      'the lines are also found if the layout is stored as JSON text',
      JSON.stringify([slot(0, 0), slot(0.5, 0)]),
      [line(0.5, 0, 0.5, 0.5)],
    ],
    ['a page whose stored layout is invalid has no lines', { slots: [] }, []],
  ])('%s', (_, layout, lines) => expect(detectGutterLines(layout)).toEqual(lines))
})

describe('the stored frame of a comic page', () => {
  const single: FrameLine = { style: 'single', color: '#333333', width: 2 }
  it.each<[string, StoredPageFrame | null, Partial<PageFrame> | null]>([
    ['can be missing, and then the page has no frame', null, null],
    [
      'has the same line on all sides if it was stored in the older format',
      { style: 'dashed', color: '#333333' },
      { edges: { top: single, right: single, bottom: single, left: single }, gutters: [] },
    ],
    [
      'gets current line styles in place of outdated ones',
      { edges: { top: { style: 'dashed_double', width: 4 } }, gutters: [null, { style: 'wave' }] },
      {
        edges: { top: { style: 'double', width: 4 } as FrameLine, right: null, bottom: null, left: null },
        gutters: [null, { style: 'single' } as FrameLine],
      },
    ],
  ])('%s', (_, stored, frame) =>
    expect(normalizePageFrame(stored)).toEqual(frame && { ...emptyFrame(), ...frame }),
  )

  it('does not change when the copy for the editor is changed', () => {
    const stored = { edges: { top: { ...single } } }
    normalizePageFrame(stored)!.edges.top!.width = 40
    expect(stored.edges.top.width).toBe(2)
  })
})

describe('the preview of the frame of a comic page', () => {
  const draw = (frame: Partial<PageFrame>, shots: ComicShot[] = [{ id: 1, shot_no: 1 }]) =>
    buildFrameLines(
      { ...emptyFrame(), ...frame },
      [{ ...slot(0, 0.5), shot: shots[0] }],
      [line(0.5, 0, 0.5, 1)],
    ).map(({ left, top, width, height }) => [left, top, width, height].map((part) => Number(part.toFixed(3))))
  const edges = (side: string, edge: Partial<FrameLine>) => ({
    edges: { ...emptyFrame().edges, [side]: { style: 'single', color: '', ...edge } },
  })
  const down = (pixels: number) => Number(((pixels / 1344) * 100).toFixed(3))
  const across = (pixels: number) => Number(((pixels / 768) * 100).toFixed(3))

  it('draws a double edge with a thinner second line further inside', () =>
    expect(draw(edges('top', { style: 'double', width: 2 }))).toEqual([
      [0, Number((50 - 100 / 1344).toFixed(3)), 50, down(2)],
      [0, Number((50 + (2.4 - 0.55) * (100 / 1344)).toFixed(3)), 50, down(1.1)],
    ]))
  it('shows two parallel lines between neighbouring pictures if the user has chosen the style 白缝', () =>
    expect(draw({ gutters: [{ style: 'white_gutter', color: '#ffffff', width: 10 }] })).toEqual([
      [Number((50 - (11 * 100) / 768).toFixed(3)), 0, across(10), 100],
      [Number((50 + 100 / 768).toFixed(3)), 0, across(10), 100],
    ]))
  it.each([
    [0, 2],
    [100, 80],
  ])('draws a line with the stored width %d as %d pixels', (width, drawn) =>
    expect(draw(edges('left', { width }))[0]![2]).toBe(across(drawn)),
  )
  it('moves a frame that is stored too far inside a picture closer to the edge of the picture', () =>
    expect(draw({ ...edges('top', { width: 2 }), inset: { ...emptyFrame().inset, left: 0.3 } })[0]![0]).toBe(
      12.5,
    ))
  it('draws no edges around a slot without a shot', () =>
    expect(draw(edges('top', { width: 2 }), [])).toEqual([]))
})
