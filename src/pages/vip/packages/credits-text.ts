/** Formats a number of credits, for example 8,000 or 1.5万. */
export function creditsText(credits: number): string {
  const count = Math.trunc(credits)
  return count < 10_000 ? count.toLocaleString('en-US') : `${Number((count / 10_000).toFixed(1))}万`
}
