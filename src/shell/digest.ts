import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'

/** A short name for a long text: the text itself would take the device's room from what its author has not saved. */
export const digestOf = (value: unknown) => bytesToHex(sha256(utf8ToBytes(JSON.stringify(value))))
