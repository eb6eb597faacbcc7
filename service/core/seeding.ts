/** Names, or sentences without a gap in them. */
export const inTurn = (text: string) => text.trim().split(/\s+/)

export const pick = <T>(choices: readonly T[], index: number) => choices[index % choices.length]!
/** How well known, and whose, is what users share, by its place in the seed: the first are the most popular. */
export const heatOf = (index: number) => Math.round(34_000 / (index + 1)) + ((index * 137) % 90)
export const likesOf = (index: number) => Math.round(heatOf(index) / 9)

export const owner = (index: number, count: number) => (index < count ? 1 : 2)
export const isShared = (index: number) => index % 3 !== 2
export const isFavorite = (index: number) => (index < 2 ? 1 : 0)
