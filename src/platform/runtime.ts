interface Shell {
  getPlatform?(): string
}

/** The phone's shell leaves its mark in the app's window before the first script runs; a browser has none. */
function findShell(): Shell | undefined {
  try {
    return (top as { Capacitor?: Shell } | null)?.Capacitor
  } catch {
    // Framed by another site.
    return undefined
  }
}

export const platform = (findShell()?.getPlatform?.() ?? 'web') as 'web' | 'android' | 'ios'
/** Plugins answer: they do so in the app's window alone, not in pages of its own that it frames. */
export const native = platform !== 'web' && self === top
