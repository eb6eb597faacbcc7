import '@/styles/tokens.css'
import '@/styles/global.css'
import '@/styles/icons.css'

// Addresses with `#/pages/` open a test page in the app's page stack. All other addresses open a small copy of the
// service's website.
void (location.hash.startsWith('#/pages/') ? import('./pages') : import('./website/website'))
