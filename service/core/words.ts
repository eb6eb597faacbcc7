/** Everything but white space counts. */
export const countWords = (text: string) => text.replace(/\s/g, '').length
