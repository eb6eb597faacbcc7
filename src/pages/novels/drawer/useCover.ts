import { onScopeDispose, shallowRef } from 'vue'
import { api } from '@/api'
import { asFreeRequest } from '@/api/quote'
import type { Box } from '@/components/cover/crop-box'
import { cropToCover } from '@/components/cover/crop-to-cover'
import { uploadCoverFile } from '@/components/cover/upload-cover-file'
import { useDrawnCover, type CoverContext } from '@/components/cover/useDrawnCover'
import { usePicturePicker } from '@/components/cover/usePicturePicker'
import { creationErrorText } from '@/components/creation/creation-error'
import type { CoverMode } from '@/components/creation/creation-form'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import type { LocalPicture } from '@/platform/pictures'
import { hasLoginToken } from '@/shell/login-gates'

const cropperCloseMs = 100

/** The cover of a new work: drawn by AI, made from its title, or uploaded by the user. */
export function useCover({ form, showStep, onError, isWanted }: CoverContext) {
  const { requestAiCover, requestSystemCover, ...coverState } = useDrawnCover({
    form,
    showStep,
    onError,
    onPlainError: (error) => hasLoginToken() && showToast(creationErrorText(error, '生成失败')),
    isWanted,
    priceDialog: { title: '确认生成' },
    drawByAi: (work, paidRequest) => api.generateCover({ action: 'ai_generate', ...work }, paidRequest),
    drawPlain: (work) => api.generateCover({ action: 'default_generate', ...work }, asFreeRequest(isWanted)),
  })
  const cropSource = shallowRef<LocalPicture | null>(null)
  const { isPhotoNoteShown, pickPicture } = usePicturePicker()
  let uploading = false
  onScopeDispose(closeCropper)

  function makeCover() {
    if (coverState.generating.value) return
    if (form.cover_mode === 'ai') void requestAiCover()
    else if (form.cover_mode === 'default') void requestSystemCover()
    else void pickCoverImage()
  }

  function confirmCoverChoice() {
    if (coverState.chosenUrl.value) showStep('result')
    else if (form.cover_mode === 'upload') showToast('请先上传封面图片')
    else makeCover()
  }

  /**
   * Selects where the cover comes from. Selecting 上传图片 opens the photo album, unless the user has uploaded a picture
   * before. Another tap on 上传图片 always opens it.
   */
  function chooseMode(mode: CoverMode) {
    const isAlreadyChosen = form.cover_mode === mode
    form.cover_mode = mode
    if (mode === 'upload' && (isAlreadyChosen || !form.covers.upload)) void pickCoverImage()
  }

  async function pickCoverImage() {
    const picture = await pickPicture()
    if (picture && isWanted()) cropSource.value = picture
  }

  /** Closes the cropping dialog. If an upload is still running, its result is ignored. */
  function closeCropper() {
    if (uploading) hideLoading()
    uploading = false
    cropSource.value = null
  }

  /** Uploads the selected part of the picture. The cropping dialog stays open until that is done. */
  async function confirmCoverCrop(part: Box) {
    const source = cropSource.value
    if (uploading || !source) return
    const wasCropperClosed = () => cropSource.value !== source
    uploading = true
    showLoading('上传中...')
    try {
      const file = await cropToCover(source, part)
      if (wasCropperClosed()) return
      const uploadedUrl = await uploadCoverFile(file)
      if (wasCropperClosed()) return
      form.covers.upload = uploadedUrl
      showToast({ title: '上传成功', icon: 'success' })
      closeCropper()
      setTimeout(() => showStep('result'), cropperCloseMs)
    } catch (text) {
      if (wasCropperClosed()) return
      hideLoading()
      uploading = false
      if (hasLoginToken()) showToast(text as string)
    }
  }

  return {
    ...coverState,
    form,
    isPhotoNoteShown,
    cropSource,
    chooseMode,
    confirmCoverChoice,
    makeCover,
    confirmCoverCrop,
    closeCropper,
    reopenChoice: () => showStep('choice'),
  }
}
