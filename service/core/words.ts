/** Returns the length of a text, without white space. */
export const countWords = (text: string) => text.replace(/\s/g, '').length
