/** The phone's shell leaves its mark in the web view before the first script runs; a browser has none. */
const shell = (globalThis as { Capacitor?: { getPlatform?(): string } }).Capacitor

export const platform = (shell?.getPlatform?.() ?? 'web') as 'web' | 'android' | 'ios'
export const native = platform !== 'web'
