import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: 'app.quillmere',
  appName: 'Quillmere',
  webDir: 'dist',
  backgroundColor: '#FFFFFF',
  android: { adjustMarginsForEdgeToEdge: 'auto' },
  plugins: {
    // Streams are read with the web view's own fetch, so it stays as it is.
    CapacitorHttp: { enabled: false },
    // "Light" stands for the background: the text is dark.
    StatusBar: { style: 'LIGHT', backgroundColor: '#FFFFFF', overlaysWebView: false },
  },
}

export default config
