export function clampNumber(value: unknown, min: number, max: number): number {
  const number = Number(value)
  return Number.isNaN(number) ? min : Math.min(Math.max(number, min), max)
}
