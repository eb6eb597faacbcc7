/** Spaces, dashes, and the invisible characters that phones add when a number is copied from the contacts. */
const separators = /[\s\p{Pd}\p{Cf}]/gu

/** Removes the separators of a typed or pasted number, then cuts it to `length`. */
export const cleanNumber = (text: string, length: number) => text.replace(separators, '').slice(0, length)

const phoneLength = 11

/** Cleans a mobile phone number and removes the country code +86. Other country codes stay. */
export const cleanPhoneNumber = (text: string) =>
  cleanNumber(text.replace(separators, '').replace(/^(\+|00)?86(?=1)/, ''), phoneLength)

/**
 * Handles `beforeinput` of a phone field. If the number is complete, further digits are ignored: `cleanPhoneNumber`
 * cuts the number to 11 digits, so a digit typed in the middle would remove the last one. Pasted text may be longer,
 * because its country code is removed.
 */
export function refuseExtraDigit(event: Event) {
  const { value, selectionStart, selectionEnd } = event.target as HTMLInputElement
  const isTyped = (event as InputEvent).inputType === 'insertText' && selectionStart === selectionEnd
  if (isTyped && value.length >= phoneLength) event.preventDefault()
}
