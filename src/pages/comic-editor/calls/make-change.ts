import { isOutcomeUnknown } from '@/api/outcomes'

/**
 * Sends a change and brings up to date what shows it. Where nobody has said yes or no, that tells whether it was made; if
 * it was not, this rejects as for a refusal.
 */
export async function makeChange(
  request: Promise<unknown>,
  refresh: () => Promise<unknown>,
  isMade: () => boolean,
) {
  const open = await request.then(
    () => undefined,
    (failure) => {
      if (isOutcomeUnknown(failure)) return failure
      throw failure
    },
  )
  await refresh()
  if (open && !isMade()) throw open
}
