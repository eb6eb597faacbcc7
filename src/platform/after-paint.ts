/**
 * For work that a drawing need not wait for. It also lets a tap pass that was made meanwhile. In a hidden app it waits for
 * the app to be shown.
 */
export const afterNextPaint = (work: () => unknown) =>
  void requestAnimationFrame(() => setTimeout(() => setTimeout(work)))

/** For work that nobody waits for yet. iPhones do not tell when they have nothing else to do. */
export const whenIdle = (work: () => unknown) =>
  void ('requestIdleCallback' in window
    ? requestIdleCallback(() => work(), { timeout: 2000 })
    : setTimeout(work, 50))
