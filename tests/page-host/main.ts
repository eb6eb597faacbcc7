import '@/styles/tokens.css'
import '@/styles/global.css'
import '@/styles/icons.css'

// Pages stand in the page stack; everything else is the service's website.
void (location.hash.startsWith('#/pages/') ? import('./pages') : import('./website/website'))
