/** For work that the first drawing need not wait for. In a hidden app it waits for the app to be shown. */
export const afterDrawing = (work: () => unknown) => void requestAnimationFrame(() => setTimeout(work))
