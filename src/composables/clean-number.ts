/** Spaces, dashes, and the invisible characters that phones add when a number is copied from the contacts. */
const separators = /[\s\p{Pd}\p{Cf}]/gu

export const cleanNumber = (text: string, length: number) => text.replace(separators, '').slice(0, length)

const phoneLength = 11

/** Removes separators and the country code +86. Other country codes stay. */
export const withoutCountryCode = (text: string) =>
  text.replace(separators, '').replace(/^(\+|00)?86(?=1)/, '')

/** Cleans the text of a field that accepts only a mobile phone number. */
export const cleanPhoneNumber = (text: string) => withoutCountryCode(text).slice(0, phoneLength)

/**
 * Handles `beforeinput` of a number field: ignores a digit that is typed into a complete number. Otherwise a digit
 * typed in the middle would push out the last one, because `cleanNumber` cuts the number to `length` characters.
 *
 * A pasted number is accepted even if it is longer, because the spaces and the country code +86 are removed from it.
 */
export function refuseExtraDigit(event: Event, length = phoneLength) {
  const { value, selectionStart, selectionEnd } = event.target as HTMLInputElement
  const isTyped = (event as InputEvent).inputType === 'insertText' && selectionStart === selectionEnd
  if (isTyped && value.replace(separators, '').length >= length) event.preventDefault()
}
