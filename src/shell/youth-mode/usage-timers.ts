const heartbeatMs = 30_000
const minuteMs = 60_000

/**
 * Calls `heartbeat` every 30 seconds, and `minute` whenever a new minute of the clock begins. Runs while the app is
 * visible.
 */
export function createUsageTimers(callbacks: { heartbeat(): void; minute(): void }) {
  let beatTimer: ReturnType<typeof setTimeout> | undefined
  let minuteTimer: ReturnType<typeof setTimeout> | undefined

  function waitForBeat() {
    beatTimer = setTimeout(() => {
      waitForBeat()
      callbacks.heartbeat()
    }, heartbeatMs)
  }
  function waitForMinute() {
    minuteTimer = setTimeout(
      () => {
        waitForMinute()
        callbacks.minute()
      },
      minuteMs - (Date.now() % minuteMs),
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
