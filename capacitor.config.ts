import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'app.quillmere',
  appName: 'Quillmere',
  webDir: 'dist',
  backgroundColor: '#FFFFFF',
  plugins: {
    // Streams are read with the web view's own fetch, so it stays as it is.
    CapacitorHttp: { enabled: false },
    // "Light" stands for the background: the text is dark, also where the phone itself is set to a dark look.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    // The app hides it as soon as there is something to see. One that cannot start still shows what it has to say.
    SplashScreen: { launchShowDuration: 10_000 },
    StatusBar: { style: 'LIGHT', backgroundColor: '#FFFFFF', overlaysWebView: false },
  },
}

export default config
