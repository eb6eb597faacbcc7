import { computed, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { replyData, readableReason } from '@/api/replies'
import { usePhotoChoice } from '@/components/cover/usePhotoChoice'
import { useNewestRequest } from '@/composables/useNewestRequest'
import { showToast } from '@/platform/dialogs'
import { onAppEvent } from '@/platform/events'
import type { LocalPicture, ChoosePicturesOptions } from '@/platform/pictures'
import { ensureLogin } from '@/shell/ensure-login'
import { showAlert } from '@/shell/dialogs'
import type { Draft } from './useDraft'

/** Uploads an image for the next message. If the user then picks another one, it replaces the first. */
export function useImageUpload(draft: Draft) {
  const { isPhotoNoteShown, choosePhoto } = usePhotoChoice()
  /**
   * On phones, one entry for each time the album or the camera was opened without a result yet. The user can open them
   * again while the phone is still loading the picked photo.
   */
  const openPickers = ref<symbol[]>([])
  const isSending = ref(false)
  const isUploading = computed(() => openPickers.value.length > 0 || isSending.value)
  const ifNewest = useNewestRequest()
  /** An image that could not be uploaded because the login had expired. It is uploaded after the next login. */
  let waitingImage: LocalPicture | undefined

  async function requestUpload(picture: LocalPicture) {
    const outcome = await outcomeOf(api.uploadChatImage(picture))
    const { url, thumb_url } = replyData(outcome)
    if (url) return { image: { url, thumbnail: thumb_url || url } }
    return { failure: readableReason(outcome) || '图片上传失败', isLoggedIn: await ensureLogin() }
  }

  async function upload(picture: LocalPicture) {
    waitingImage = undefined
    isSending.value = true
    const result = await ifNewest(requestUpload(picture))
    if (!result) return
    isSending.value = false
    if (result.image) draft.image.value = result.image
    else if (result.isLoggedIn) void showAlert(result.failure)
    else waitingImage = picture
  }
  onAppEvent('loginSuccess', () => {
    if (waitingImage) void upload(waitingImage)
  })

  async function pickChatImage(source: ChoosePicturesOptions['source']) {
    const picker = Symbol()
    const choice = await choosePhoto({ source, onOpen: () => void openPickers.value.push(picker) })
    // Photos that were picked earlier are dropped, so the message need not wait for them.
    if (choice?.status === 'picked') openPickers.value.splice(0, openPickers.value.indexOf(picker))
    openPickers.value = openPickers.value.filter((open) => open !== picker)
    if (choice?.status === 'picked') await upload(choice.pictures[0]!)
    if (choice?.status === 'refused') showToast('需要相册或相机权限才能发送图片')
    if (choice?.status === 'failed') showToast('选择图片失败')
  }

  return { isPhotoNoteShown, isUploading, pickChatImage }
}
