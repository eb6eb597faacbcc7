import { computed, reactive, ref, toRef, type Ref } from 'vue'
import { api } from '@/api'
import { incompleteText, shortStoryCastWords, type PurchaseWords } from '@/api/failure-words'
import type { StillWanted } from '@/api/quote'
import { accepted, recordIn } from '@/api/replies'
import type { CreationForm } from '@/components/creation/creation-form'
import { hasPeople, readCast, relateCast, withoutRelations } from '@/components/creation/story/cast'
import { useWay, type Way } from '@/components/creation/story/useWay'
import { useLiveText, type LiveText } from '@/components/creation/useLiveText'
import { showToast } from '@/platform/dialogs'
import { showAlert } from '@/shell/dialogs'
import type { CreationStep, StoryStep } from '../flow'
import { emptyShortStory, type ShortStoryForm } from '../works'

interface Creation {
  creationForm: CreationForm
  creationStep: Ref<CreationStep>
  goOn: () => void
  isWanted: StillWanted
  tellFailure: (error: unknown, options?: { words?: PurchaseWords; fallback?: string }) => void
}

const usualLength = 20_000
const chaptersIn = (words: number) => Math.ceil(words / 2000)

/** What a short story has before its name: a length, a background, characters and a plot. Each run opens its own step. */
export function useShortStory(
  draft: ShortStoryForm | undefined,
  { creationForm, creationStep, goOn, isWanted, tellFailure }: Creation,
) {
  const shortStoryForm = reactive({ ...emptyShortStory(), ...draft })
  const texts = {
    background: useLiveText(toRef(shortStoryForm, 'story_background'), { isWanted }),
    plot: useLiveText(toRef(shortStoryForm, 'main_plot'), { isWanted }),
  }
  const inventing = ref(false)
  const busy = computed(() => inventing.value || texts.background.writing.value || texts.plot.writing.value)

  const aboutWork = () => ({
    title: creationForm.title || '短篇小说',
    idea: creationForm.idea,
    category: creationForm.category || '其他',
    template_id: creationForm.template_id || 0,
  })

  /** Resolves with what the service says at the end of the text; with nothing when there is none. */
  async function write(text: LiveText, action: string, body: object) {
    const result = await text.write(`novel.php?action=${action}&stream=1`, { ...aboutWork(), ...body })
    if (result && 'failure' in result) tellFailure(result.failure || incompleteText)
    return result && 'done' in result ? result.done : undefined
  }

  const wantedLength = () => shortStoryForm.target_words || usualLength

  function writeBackground() {
    creationStep.value = 'background'
    const { template_data } = creationForm
    const body = { template_data, chapter_count: chaptersIn(wantedLength()) }
    return write(texts.background, 'generate_background', body)
  }

  async function inventCast() {
    creationStep.value = 'cast'
    inventing.value = true
    try {
      const body = { ...aboutWork(), background: shortStoryForm.story_background }
      const reply = await api.generateShortStoryCharacters(body, isWanted)
      if (!accepted(reply)) throw reply
      const cast = readCast(reply.data)
      if (!hasPeople(cast)) throw new Error(incompleteText)
      Object.assign(shortStoryForm, cast)
    } catch (failure: any) {
      const said = failure?.msg || failure?.error || failure?.message
      tellFailure(said, { words: shortStoryCastWords, fallback: '生成失败' })
    } finally {
      inventing.value = false
    }
  }

  async function writePlot() {
    creationStep.value = 'plot'
    const { target_words, story_background } = shortStoryForm
    const done = await write(texts.plot, 'generate_plot', {
      chapter_count: chaptersIn(Number.parseInt(String(target_words), 10)),
      background: story_background,
      ...withoutRelations(shortStoryForm),
    })
    if (!done) creationStep.value = 'cast'
    else if (Object.keys(recordIn(done.relationships)).length)
      Object.assign(shortStoryForm, relateCast(withoutRelations(shortStoryForm), done.relationships))
  }

  const ways: Record<StoryStep, Way> = {
    length: {
      label: '下一步：生成故事背景',
      isReady: () => wantedLength() >= 6000 && wantedLength() <= 100_000,
      problem: '请输入6000-100000之间的字数',
      price: 'AI生成故事背景将消耗500字包，确定继续吗？',
      run: writeBackground,
    },
    background: {
      label: '下一步：生成角色',
      isReady: () => shortStoryForm.story_background.trim() !== '',
      problem: '请先填写故事背景',
      price: 'AI生成角色设定将消耗500字包，确定继续吗？',
      run: inventCast,
    },
    cast: {
      label: '下一步：生成情节',
      isReady: () => shortStoryForm.protagonists.length > 0,
      problem: '请先添加主角',
      price: 'AI生成故事主要情节将消耗1500字包，确定继续吗？',
      run: writePlot,
    },
    plot: {
      label: '下一步：命名',
      isReady: () => shortStoryForm.main_plot.trim() !== '',
      problem: '',
      run: goOn,
    },
  }
  /** Of the current step, which is one of these while a way is asked for. */
  const way = computed(() => ways[creationStep.value as StoryStep])

  /** On to what the author has written elsewhere. */
  function skip() {
    if (creationStep.value === 'background' && !ways.background.isReady())
      void showAlert('故事背景不可为空，请填写故事背景后再跳过')
    else if (creationStep.value === 'cast' && !hasPeople(shortStoryForm))
      void showAlert('请至少添加一个角色（主角或配角）后再跳过')
    else goOn()
  }

  /** What is left should a run never end. */
  const lasting = computed<ShortStoryForm>(() => ({
    ...shortStoryForm,
    story_background: texts.background.lasting.value,
    main_plot: texts.plot.lasting.value,
  }))

  return {
    shortStoryForm,
    lasting,
    texts,
    inventing,
    busy,
    way,
    takeWay: useWay({ way: () => way.value, isWanted, say: showToast }),
    skip,
  }
}

export type ShortStory = ReturnType<typeof useShortStory>
