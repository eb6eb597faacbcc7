import { Refusal, type Store } from '../core/call.ts'
import { findWord } from '../worlds/answers/drafts.ts'

/** Refuses texts with forbidden words. The refusal names the text and the reason, and suggests a corrected text. */
export function refuseViolation({ refusedWords }: Store, texts: unknown[]) {
  for (const text of texts.map((value) => String(value ?? ''))) {
    const word = findWord(text, Object.keys(refusedWords))
    if (!word) continue
    const suggestion = text.replaceAll(word, '……')
    throw new Refusal('内容未通过审核', 400, 200, {
      violation: { text, reason: refusedWords[word], suggestion },
    })
  }
}
