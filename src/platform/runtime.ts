interface CapacitorObject {
  getPlatform?(): string
}

/** Capacitor adds an object to the app's window before the first script runs. In a browser there is none. */
function findCapacitor(): CapacitorObject | undefined {
  try {
    return (top as { Capacitor?: CapacitorObject } | null)?.Capacitor
  } catch {
    // The app is shown in an iframe of another website, whose window cannot be read.
    return undefined
  }
}

export const platform = (findCapacitor()?.getPlatform?.() ?? 'web') as 'web' | 'android' | 'ios'
/**
 * Whether phone plugins can be used. They work only in the app's own window, not in its pages that are shown in an
 * iframe.
 */
export const hasPhonePlugins = platform !== 'web' && self === top
