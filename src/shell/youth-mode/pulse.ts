const beat = 30_000
const minute = 60_000

/**
 * Calls `heartbeat` every 30 seconds, and `minute` whenever a new minute of the clock begins. Runs while the app is
 * visible.
 */
export function createPulse(on: { heartbeat(): void; minute(): void }) {
  let beatTimer: ReturnType<typeof setTimeout> | undefined
  let minuteTimer: ReturnType<typeof setTimeout> | undefined

  function waitForBeat() {
    beatTimer = setTimeout(() => {
      waitForBeat()
      on.heartbeat()
    }, beat)
  }
  function waitForMinute() {
    minuteTimer = setTimeout(
      () => {
        waitForMinute()
        on.minute()
      },
      minute - (Date.now() % minute),
    )
  }
  function stop() {
    clearTimeout(beatTimer)
    clearTimeout(minuteTimer)
  }
  function start() {
    stop()
    waitForBeat()
    waitForMinute()
  }
  return { start, stop }
}
