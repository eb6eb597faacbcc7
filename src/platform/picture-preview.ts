import 'vant/es/image-preview/style'
import './picture-preview.css'

export { showImagePreview } from 'vant/es/image-preview/function-call'
