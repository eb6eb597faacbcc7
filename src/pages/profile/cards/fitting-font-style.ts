/**
 * Font sizes in pixels for texts of different lengths. For example, a name of up to 6 letters has 18 px, and one of
 * up to 8 letters 16 px.
 */
const sizes = {
  name: { 6: 18, 8: 16, 10: 14, Infinity: 12 },
  count: { 3: 16, 5: 14, 7: 12, Infinity: 10 },
  money: { 4: 16, 6: 14, Infinity: 12 },
}

export function fittingFontStyle(kind: keyof typeof sizes, value: unknown): { fontSize: string } {
  const { length } = String(value ?? 0)
  const [, size] = Object.entries(sizes[kind]).find(([maxLength]) => length <= Number(maxLength))!
  return { fontSize: `${size}px` }
}
