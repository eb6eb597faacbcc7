import { computed, shallowRef, watch } from 'vue'
import { api } from '@/api'
import { uploadCoverFile } from '@/components/cover/upload-cover-file'
import { useDrawnCover, type CoverContext } from '@/components/cover/useDrawnCover'
import { usePicturePicker } from '@/components/cover/usePicturePicker'
import { checkOrToast } from '@/components/creation/checks'
import type { LocalPicture } from '@/platform/pictures'

/** The cover of a new short story. A picture that the user picks is not uploaded before the story is created. */
export function useStoryCover(options: CoverContext) {
  const { form, showStep } = options
  const drawnCover = useDrawnCover({
    ...options,
    priceDialog: { title: '提示', confirmText: '确定' },
    drawByAi: (_, paidRequest) => api.generateCover({ title: form.title, style: 'short-story' }, paidRequest),
  })
  const { isPhotoNoteShown, pickPicture } = usePicturePicker({
    maxBytes: Infinity,
    reportsCancel: false,
    source: 'album',
  })
  const pickedPicture = shallowRef<(LocalPicture & { url: string }) | null>(null)
  const needsUpload = computed(
    () => pickedPicture.value !== null && pickedPicture.value.url === drawnCover.chosenUrl.value,
  )
  /**
   * The covers to store on the device. The URL of a picked picture is left out, since it is only valid until the app
   * closes.
   */
  const coversToStore = computed(() =>
    form.covers.upload === pickedPicture.value?.url ? { ...form.covers, upload: '' } : form.covers,
  )

  async function pickCover() {
    const picture = await pickPicture()
    if (!picture) return
    pickedPicture.value = { ...picture, url: URL.createObjectURL(picture.blob) }
    form.covers.upload = pickedPicture.value.url
  }
  // Releases the URL of a picked picture when the picture was replaced, removed or uploaded.
  watch(
    () => form.covers.upload,
    (_, previousUrl) => URL.revokeObjectURL(previousUrl ?? ''),
  )

  function generateOrConfirm() {
    const isMissing = !drawnCover.chosenUrl.value
    if (form.cover_mode === 'ai' && isMissing) void drawnCover.requestAiCover()
    else if (checkOrToast([[form.cover_mode === 'upload' && isMissing, '请选择封面图片']])) showStep('result')
  }

  /**
   * Uploads the picture that the user has picked, because the creation request needs its URL. Rejects with a message
   * for the user if the upload fails.
   */
  async function uploadPicked() {
    if (needsUpload.value) form.covers.upload = await uploadCoverFile(pickedPicture.value!)
  }

  return {
    ...drawnCover,
    form,
    isPhotoNoteShown,
    needsUpload,
    coversToStore,
    pickCover,
    generateOrConfirm,
    uploadPicked,
    reopenChoice: () => showStep('choice'),
  }
}

export type StoryCover = ReturnType<typeof useStoryCover>
