import { getStorage, setStorage } from '@/platform/storage'

/** What the user wants to share. Each kind has an agreement of its own. */
export type AgreementKind = 'world' | 'character'

/** Returns a short hash of the agreement's text. It is stored on the device, to notice when the text has changed. */
export function hashAgreementContent(text: string) {
  let hash = 0
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 31) + text.charCodeAt(at)) | 0
  return String(hash)
}

const keyOf = (kind: AgreementKind) => `co_create_agreed_${kind}`

/** Whether the user has accepted the agreement on this device, with exactly this text. */
export const hasConsented = (kind: AgreementKind, content: string) =>
  String(getStorage(keyOf(kind))) === hashAgreementContent(content)

export function rememberConsent(kind: AgreementKind, content: string) {
  try {
    setStorage(keyOf(kind), hashAgreementContent(content))
  } catch {
    // If the device is full, the consent cannot be stored, and the user is asked again the next time.
  }
}
