import { afterDrawing } from '@/platform/after-drawing'
import '@/styles/tokens.css'
import '@/styles/global.css'
import './host/start'

afterDrawing(() => import('@/styles/icons.css'))
