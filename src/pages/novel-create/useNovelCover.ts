import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import { refusalReason } from '@/api/outcomes'
import type { Box } from '@/components/cover/crop-box'
import { readCoverUrl } from '@/components/cover/upload-cover-file'
import { useDrawnCover, type CoverContext } from '@/components/cover/useDrawnCover'
import { usePicturePicker } from '@/components/cover/usePicturePicker'
import { namingChecks, checkOrToast, type Check } from '@/components/creation/checks'
import { showToast } from '@/platform/dialogs'
import type { LocalPicture } from '@/platform/pictures'
import { hasLoginToken } from '@/shell/login-gates'

/** The cover of a new novel. If the user uploads a picture, the service crops it. */
export function useNovelCover(options: CoverContext) {
  const { form, showStep, isWanted } = options
  const { requestAiCover, requestSystemCover, removeCover, ...coverState } = useDrawnCover({
    ...options,
    priceDialog: { title: '提示', confirmText: '确定' },
    drawByAi: api.generateAICover,
    drawPlain: api.generateDefaultCover,
  })
  const { isPhotoNoteShown, pickPicture } = usePicturePicker({ maxBytes: Infinity, reportsCancel: false })
  const pickedPicture = shallowRef<LocalPicture | null>(null)
  const isCropSheetOpen = ref(false)
  const uploading = ref(false)
  const croppedUrl = ref('')
  const isCropped = computed(() => croppedUrl.value !== '' && croppedUrl.value === form.covers.upload)
  const needsPickOrCrop = computed(
    () => form.cover_mode === 'upload' && (pickedPicture.value ? !isCropped.value : !form.covers.upload),
  )

  function makeCover() {
    if (coverState.generating.value) return
    if (form.cover_mode === 'upload') void pickCoverImage()
    else if (form.cover_mode === 'default') void requestSystemCover()
    else if (checkOrToast(paidCoverChecks())) void requestAiCover()
  }

  /** Before users pay for a cover, these checks make sure that the novel can be created at all. */
  const paidCoverChecks = (): Check[] => [
    [!form.idea.trim() || !form.title, '请先填写小说信息'],
    [!form.template, '请先选择模板'],
    ...namingChecks(form),
  ]

  function confirmCoverChoice() {
    if (coverState.chosenUrl.value) showStep('result')
    else makeCover()
  }

  async function pickCoverImage() {
    const picture = await pickPicture()
    if (!picture || !isWanted()) return
    pickedPicture.value = picture
    croppedUrl.value = ''
    isCropSheetOpen.value = true
  }

  /** Sends the picture to the service, which crops it. The previous cover stays until the new one has arrived. */
  async function cropCover({ x, y, width, height }: Box) {
    const source = pickedPicture.value
    if (!source || uploading.value) return
    uploading.value = true
    const [left, top, cropWidth, cropHeight] = [x, y, width, height].map(Math.round) as [
      number,
      number,
      number,
      number,
    ]
    try {
      const cropRect = { x: left, y: top, width: cropWidth, height: cropHeight }
      const image = new File([source.blob], source.name, { type: source.type })
      const reply = await api.uploadAndCropCover({ image, cropRect }).catch((failure) => {
        throw refusalReason(failure, '上传失败，请重试')
      })
      const uploadedUrl = readCoverUrl(reply, '上传失败')
      if (pickedPicture.value !== source) return
      form.covers.upload = croppedUrl.value = uploadedUrl
      isCropSheetOpen.value = false
      if (isWanted()) showToast({ title: '裁剪成功', icon: 'success' })
    } catch (text) {
      if (isWanted() && hasLoginToken()) showToast(text as string)
    } finally {
      uploading.value = false
    }
  }

  /**
   * Removes the cover. If the user has picked a new picture but not cropped it yet, only this picture is removed, and
   * the earlier cover appears again.
   */
  async function removePicture() {
    if (!needsPickOrCrop.value) await removeCover()
    if (form.cover_mode === 'upload') pickedPicture.value = null
  }

  return {
    ...coverState,
    form,
    isPhotoNoteShown,
    pickedPicture,
    isCropSheetOpen,
    uploading,
    isCropped,
    needsPickOrCrop,
    makeCover,
    confirmCoverChoice,
    pickCoverImage,
    cropCover,
    removePicture,
    reopenChoice: () => showStep('choice'),
  }
}

export type NovelCover = ReturnType<typeof useNovelCover>
