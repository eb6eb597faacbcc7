/** Splits a list of Chinese names or sentences, which contain no spaces themselves. */
export const splitAtSpaces = (text: string) => text.trim().split(/\s+/)

export const pick = <T>(choices: readonly T[], index: number) => choices[index % choices.length]!

/** Returns the popularity of a work in the demo data. The first works are the most popular. */
export const heatOf = (index: number) => Math.round(34_000 / (index + 1)) + ((index * 137) % 90)
export const likesOf = (index: number) => Math.round(heatOf(index) / 9)

/** Returns the user who owns a row of the demo data: user 1 owns the first `count` rows, user 2 the others. */
export const owner = (index: number, count: number) => (index < count ? 1 : 2)
export const isShared = (index: number) => index % 3 !== 2
export const isFavorite = (index: number) => (index < 2 ? 1 : 0)
