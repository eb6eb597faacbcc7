import { getStorage, setStorage } from '@/platform/storage'

/** What is opened to other authors. */
export type AgreementKind = 'world' | 'character'

/** The same text always gives the same number, and a changed one nearly always another. */
export function hashAgreementContent(text: string) {
  let hash = 0
  for (let at = 0; at < text.length; at++) hash = (Math.imul(hash, 31) + text.charCodeAt(at)) | 0
  return String(hash)
}

const keyOf = (kind: AgreementKind) => `co_create_agreed_${kind}`

/** Whoever has agreed to this very text on this device is not asked again. */
export const hasConsented = (kind: AgreementKind, content: string) =>
  String(getStorage(keyOf(kind))) === hashAgreementContent(content)

export function rememberConsent(kind: AgreementKind, content: string) {
  try {
    setStorage(keyOf(kind), hashAgreementContent(content))
  } catch {
    // A device without room asks again the next time.
  }
}
