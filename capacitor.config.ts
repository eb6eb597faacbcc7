import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'app.quillmere',
  appName: 'Quillmere',
  webDir: 'dist',
  backgroundColor: '#FFFFFF',
  plugins: {
    // Text streams need the web view's own `fetch`, which Capacitor would replace by its HTTP plugin.
    CapacitorHttp: { enabled: false },
    // `LIGHT` means a light background with dark text. It also applies if the phone is in dark mode.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    // The app hides the splash screen as soon as its first page is visible. If the app fails to start, the splash
    // screen disappears after ten seconds, so that an error message can be read.
    SplashScreen: { launchShowDuration: 10_000 },
    StatusBar: { style: 'LIGHT', backgroundColor: '#FFFFFF', overlaysWebView: false },
  },
}

export default config
