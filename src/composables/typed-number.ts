/** Also the marks that nobody sees, with which phones surround a number that is copied from their contacts. */
const gaps = /[\s\p{Pd}\p{Cf}]/gu

/** Numbers are pasted in groups: cut off with their gaps they would be other numbers. */
export const typedNumber = (text: string, length: number) => text.replace(gaps, '').slice(0, length)

const phoneLength = 11
/** Of a mobile phone, without the country code that contacts and browsers put before it. Other countries stay. */
export const typedPhone = (text: string) =>
  typedNumber(text.replace(gaps, '').replace(/^(\+|00)?86(?=1)/, ''), phoneLength)

/** A full phone number takes no further digit, which would push out the last one. What is pasted is made to fit. */
export function keepFullPhone(event: Event) {
  const { value, selectionStart, selectionEnd } = event.target as HTMLInputElement
  const isTyped = (event as InputEvent).inputType === 'insertText' && selectionStart === selectionEnd
  if (isTyped && value.length >= phoneLength) event.preventDefault()
}
