/**
 * Converts all line breaks to line feeds, as text fields do. Otherwise an unchanged text would seem to differ from
 * the stored one.
 */
export const withLineFeeds = (text: string) => text.replace(/\r\n?/g, '\n')
