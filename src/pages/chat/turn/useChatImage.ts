import { ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/answers'
import { dataOf, readableReason } from '@/api/replies'
import { usePhotoAccess } from '@/components/cover/usePhotoAccess'
import { useNewest } from '@/composables/useNewest'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import type { LocalPicture, PictureChoice } from '@/platform/pictures'
import { checkLogin } from '@/shell/check-login'
import { showAlert } from '@/shell/dialogs'
import type { Writing } from './useWriting'

/** A picture that goes with what the user says next. The last one chosen counts. */
export function useChatImage(writing: Writing) {
  const { noteShown, choosePhoto } = usePhotoAccess()
  const uploading = ref(false)
  const newest = useNewest()
  /** It waits for whoever has to log in again. */
  let unsent: LocalPicture | undefined

  async function send(picture: LocalPicture) {
    const outcome = await outcomeOf(api.uploadChatImage(picture))
    const { url, thumb_url } = dataOf(outcome)
    if (url) return { image: { url, thumbnail: thumb_url || url } }
    return { failure: readableReason(outcome) || '图片上传失败', isSignedIn: await checkLogin() }
  }

  async function upload(picture: LocalPicture) {
    unsent = undefined
    uploading.value = true
    const end = await newest(send(picture))
    if (!end) return
    uploading.value = false
    if (end.image) writing.image.value = end.image
    else if (end.isSignedIn) void showAlert(end.failure)
    else unsent = picture
  }
  onAppEvent('loginSuccess', () => void (unsent && upload(unsent)))

  async function pickChatImage(source: PictureChoice['source']) {
    const choice = await choosePhoto({ source })
    if (choice?.status === 'picked') await upload(choice.pictures[0]!)
    if (choice?.status === 'refused') showToast('需要相册或相机权限才能发送图片')
    if (choice?.status === 'failed') showToast('选择图片失败')
  }

  return { noteShown, uploading, pickChatImage }
}
