/** A gift for a manuscript. Side 1 praises it, side -1 asks for a rewrite. The price is in 啾币 (coins for gifts). */
export type Gift = [name: string, side: 1 | -1, price: number, points: number, picture: string]

const gift = (name: string, side: 1 | -1, price: number, points: number, file: string): Gift => [
  name,
  side,
  price,
  points,
  `/images/writing-v2/gifts/${file}.png`,
]

export const seedGifts = (): Record<string, Gift> => ({
  bookmark: gift('书签', 1, 1, 1, 'bookmark'),
  glowing_page: gift('发光的一页', 1, 5, 6, 'glowing-page'),
  plot_knot: gift('情节结', 1, 10, 12, 'plot-knot'),
  gold_pen: gift('金笔', 1, 30, 38, 'gold-pen'),
  approval_seal: gift('过稿章', 1, 60, 80, 'approval-seal'),
  book_trophy: gift('成书奖杯', 1, 200, 280, 'book-trophy'),
  eraser: gift('橡皮', -1, 1, 1, 'eraser'),
  fresh_tomato: gift('新鲜番茄', -1, 5, 6, 'fresh-tomato'),
  red_pen: gift('红笔', -1, 10, 12, 'red-pen'),
  rewrite: gift('重写稿纸', -1, 30, 38, 'rewrite'),
  return_letter: gift('退稿信', -1, 60, 80, 'return-letter'),
  rotten_tomato: gift('放久的番茄', -1, 200, 280, 'rotten-tomato'),
})
