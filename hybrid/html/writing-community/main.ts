import { afterNextPaint } from '@/platform/after-paint'
import '@/platform/stray-taps'
import '@/styles/tokens.css'
import '@/styles/global.css'
import { createWritingV2Home } from './front/create-home'
import './host/start'

// The service's website calls this function to show the community's front page.
Object.assign(window, { createWritingV2Home })

afterNextPaint(() => import('@/styles/icons.css'))
