import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** Returns the SHA-256 hash of a text, as 64 hexadecimal digits. */
export const sha256Hex = (text: string) => bytesToHex(sha256(utf8ToBytes(text)))

/**
 * Returns a short key for a long text, for use in the device's storage. The text itself would take up space that
 * unsaved drafts may need.
 */
export const digestOf = (value: unknown) => sha256Hex(JSON.stringify(value))
