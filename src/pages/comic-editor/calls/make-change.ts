import { isUnanswered } from '@/api/answers'

/**
 * Sends a change and brings up to date what shows it. Where no answer has come, that tells whether it was made; if it
 * was not, this rejects as for a refusal.
 */
export async function makeChange(
  request: Promise<unknown>,
  refresh: () => Promise<unknown>,
  isMade: () => boolean,
) {
  const lost = await request.then(
    () => undefined,
    (failure) => {
      if (isUnanswered(failure)) return failure
      throw failure
    },
  )
  await refresh()
  if (lost && !isMade()) throw lost
}
