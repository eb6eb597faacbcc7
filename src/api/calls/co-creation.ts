import { get, post, quiet, record } from '../call-builders'

export const coCreationCalls = {
  submitImageTaskApi: post('image_task.php', 'submit', quiet)(record),
  checkImageTaskStatusApi: post('image_task.php', 'check_status', quiet)(record),
  getCoCreateAgreement: get('co_create_agreement.php', 'get_agreement')(record),
  analyzeWallpaper: get('analyze_wallpaper.php')(record),
}
