/**
 * Runs `work` after the next frame is drawn, so that it does not delay the drawing. Taps that were made meanwhile are
 * handled first. In a hidden app no frames are drawn, so `work` waits until the app is visible again.
 */
export const afterNextPaint = (work: () => unknown) =>
  void requestAnimationFrame(() => setTimeout(() => setTimeout(work)))

/**
 * Runs `work` when the browser is idle. Used for work that can wait, such as loading pages in advance. iPhones do not
 * report when they are idle, so there `work` runs after a short time.
 */
export const whenIdle = (work: () => unknown) =>
  void ('requestIdleCallback' in window
    ? requestIdleCallback(() => work(), { timeout: 2000 })
    : setTimeout(work, 50))
