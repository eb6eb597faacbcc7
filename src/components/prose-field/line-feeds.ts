/** The line breaks that a text field gives back, so that what is compared is what is seen. */
export const withLineFeeds = (text: string) => text.replace(/\r\n?/g, '\n')
