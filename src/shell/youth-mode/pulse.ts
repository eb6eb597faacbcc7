const beat = 30_000
const minute = 60_000

/** Ticks while the app is in front: every 30 seconds, and with every minute of the clock. */
export function createPulse(on: { beat(): void; minute(): void }) {
  let beatTimer: ReturnType<typeof setTimeout> | undefined
  let minuteTimer: ReturnType<typeof setTimeout> | undefined

  function waitForBeat() {
    beatTimer = setTimeout(() => {
      waitForBeat()
      on.beat()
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
