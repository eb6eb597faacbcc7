import { reactive, ref, toRefs } from 'vue'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import type { ContinentTemplate, EraDimension, MapElement, WorldOptions } from '@/api/records/world'
import { isSuccess, replyData, parseList, listOrEmpty, readableReason, replyText } from '@/api/replies'
import type { NoticeKind } from '@/shell/dialogs'

interface Catalogue {
  isLoaded: () => boolean
  request: () => Promise<ApiReply>
  /** Stores the options of a reply. Returns false if the reply contains no list of them. */
  setData: (data: Record<string, any>) => boolean
  refusalText?: (reply: ApiReply) => string
  failurePrefix: string
}

/**
 * The options that the steps of the wizard offer. The service sends them in several lists (catalogues). If one list
 * fails to load, the others can still be used.
 */
export function useCatalogues(showMessage: (text: string, kind: NoticeKind) => void) {
  const loadedData = reactive({
    options: {
      world_types: [],
      map_styles: [],
      power_sources: [],
      power_levels: [],
      power_limits: [],
      continents: [],
      climates: [],
      terrains: [],
      domains: [],
    } as WorldOptions,
    elements: [] as MapElement[],
    templates: [] as ContinentTemplate[],
    eraDimensions: [] as EraDimension[],
  })
  const loading = ref(false)

  const listCatalogue = (
    name: 'elements' | 'templates' | 'eraDimensions',
    key: string,
    readEntry = (entry: any) => entry,
  ) => ({
    isLoaded: () => loadedData[name].length > 0,
    setData(data: Record<string, any>) {
      const entries = parseList(data[key])?.map(readEntry)
      if (entries) loadedData[name] = entries
      return entries !== undefined
    },
  })
  const catalogues: Catalogue[] = [
    {
      isLoaded: () => loadedData.options.power_sources.length > 0 && loadedData.options.map_styles.length > 0,
      request: api.getWorldViewOptions,
      setData(data) {
        for (const name in data) loadedData.options[name as keyof WorldOptions] = listOrEmpty(data[name])
        return true
      },
      refusalText: (reply) => `选项加载失败: ${replyText(reply, '')}`,
      failurePrefix: '选项加载出错: ',
    },
    {
      ...listCatalogue('elements', 'elements'),
      request: api.getMapElements,
      failurePrefix: '地图元素加载出错: ',
    },
    {
      ...listCatalogue('templates', 'templates'),
      request: api.getContinentTemplates,
      failurePrefix: '大陆模板加载出错: ',
    },
    {
      ...listCatalogue('eraDimensions', 'dimensions', (dimension) => ({
        ...dimension,
        options: listOrEmpty(dimension.options),
      })),
      request: api.getWorldEraDimensions,
      refusalText: (reply) => `时代维度加载失败(code=${reply?.code ?? ''})`,
      failurePrefix: '时代维度加载出错: ',
    },
  ]

  async function loadCatalogue({ request, setData, refusalText, failurePrefix }: Catalogue) {
    try {
      const reply = await request()
      if (isSuccess(reply) && setData(replyData(reply))) return
      if (refusalText) showMessage(refusalText(reply), 'error')
    } catch (failure) {
      showMessage(failurePrefix + (readableReason(failure) || '网络错误'), 'error')
    }
  }

  /** Loads the lists of options that are still missing. Call this again after a failure. */
  async function load() {
    if (loading.value) return
    loading.value = true
    for (const catalogue of catalogues) if (!catalogue.isLoaded()) await loadCatalogue(catalogue)
    loading.value = false
  }

  return reactive({ ...toRefs(loadedData), loading, load })
}

export type Catalogues = ReturnType<typeof useCatalogues>
