/** Also the marks that nobody sees, with which phones surround a number that is copied from their contacts. */
const gaps = /[\s\p{Pd}\p{Cf}]/gu

/** Numbers are pasted in groups: cut off with their gaps they would be other numbers. */
export const typedNumber = (text: string, length: number) => text.replace(gaps, '').slice(0, length)

/** Of a mobile phone, without the country code that contacts and browsers put before it. Other countries stay. */
export const typedPhone = (text: string) =>
  typedNumber(text.replace(gaps, '').replace(/^(\+|00)?86(?=1)/, ''), 11)
