import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { api, API_BASE } from '@/api'
import type { StillWanted } from '@/api/quote'
import { creationErrorText } from '@/components/creation/creation-error'
import type { CreationForm } from '@/components/creation/creation-form'
import { usePaidRun } from '@/composables/usePaidRun'
import { hideLoading, showLoading, showToast } from '@/platform/dialogs'
import type { LocalPicture } from '@/platform/pictures'
import { coverOf, sendCover, type CoverFile } from './send-cover'
import { usePicturePicker } from './usePicturePicker'

export type CoverMode = CreationForm['cover_mode']
type CoverForm = Pick<
  CreationForm,
  | 'cover_mode'
  | 'cover_image'
  | 'title'
  | 'author_name'
  | 'category'
  | 'subCategory'
  | 'gender'
  | 'idea'
  | 'template'
>

interface CoverOptions {
  form: CoverForm
  onStep: (step: 'choice' | 'result') => void
  /** An AI cover that was refused or did not arrive. */
  onError: (error: unknown) => void
  isWanted: StillWanted
}

const question = { title: '确认生成', text: 'AI生成封面将消耗10000字包，确定继续吗？' }
const untilCropperIsGone = 100

/** The cover of a new work: drawn by AI, made of its title, or a picture of the author's own. */
export function useCover({ form, onStep, onError, isWanted }: CoverOptions) {
  const generating = ref(false)
  const cropSource = shallowRef<LocalPicture | null>(null)
  const { noteShown, pickPicture } = usePicturePicker()
  const aiRun = usePaidRun(isWanted)
  let uploading = false
  onScopeDispose(closeCropper)

  /** The former cover stays until the new one has arrived. */
  async function requestCover(body: object, reportFailure: (error: unknown) => void) {
    generating.value = true
    onStep('result')
    try {
      // The step says itself that it waits; the author may leave it.
      const url = `${API_BASE}/generate_cover.php`
      const reply = await api.post(url, body, { showLoading: false, isWanted })
      form.cover_image = coverOf(reply, '生成失败')
    } catch (error) {
      onStep('choice')
      if (isWanted()) reportFailure(error)
    } finally {
      generating.value = false
    }
  }

  function requestAiCover() {
    const { title, author_name, category, subCategory, gender, idea, template } = form
    const body = {
      action: 'ai_generate',
      title,
      author_name,
      category: category || '',
      sub_category: subCategory || '',
      gender: gender || '',
      idea: idea || '',
      template_description: template?.description || '',
    }
    return requestCover(body, onError)
  }

  function requestSystemCover() {
    const { title, author_name, category } = form
    const body = { action: 'default_generate', title, author_name, category: category || '' }
    return requestCover(body, (error) => showToast(creationErrorText(error, '生成失败')))
  }

  /** In the chosen way. */
  function makeCover() {
    if (generating.value) return
    if (form.cover_mode === 'ai') void aiRun.start(question, requestAiCover)
    else if (form.cover_mode === 'default') void requestSystemCover()
    else if (form.cover_image) void pickCoverImage()
    else showToast('请先上传封面图片')
  }

  const confirmCoverChoice = () => (form.cover_image ? onStep('result') : makeCover())

  function chooseMode(mode: CoverMode) {
    form.cover_mode = mode
    if (mode === 'upload') void pickCoverImage()
  }

  async function pickCoverImage() {
    const picture = await pickPicture()
    if (picture && isWanted()) cropSource.value = picture
  }

  /** Also gives up an upload that is on its way. */
  function closeCropper() {
    if (uploading) hideLoading()
    uploading = false
    cropSource.value = null
  }

  /** The cropper stays open until the picture has arrived. */
  async function uploadCoverFile(file: CoverFile) {
    if (uploading) return
    const source = cropSource.value
    const isGivenUp = () => cropSource.value !== source
    uploading = true
    showLoading('上传中...')
    try {
      const address = await sendCover(file)
      if (isGivenUp()) return
      form.cover_image = address
      showToast({ title: '上传成功', icon: 'success' })
      closeCropper()
      setTimeout(() => onStep('result'), untilCropperIsGone)
    } catch (text) {
      if (isGivenUp()) return
      hideLoading()
      uploading = false
      showToast(text as string)
    }
  }

  return {
    form,
    mode: computed(() => form.cover_mode),
    generating,
    noteShown,
    cropSource,
    chooseMode,
    confirmCoverChoice,
    makeCover,
    uploadCoverFile,
    closeCropper,
    removeCover: () => (form.cover_image = ''),
    changeCover: () => onStep('choice'),
  }
}

export type Cover = ReturnType<typeof useCover>
