import { reactive, ref } from 'vue'
import { api } from '@/api'
import type { ApiReply } from '@/api/records/reply'
import type { ContinentTemplate, EraDimension, MapElement, WorldOptions } from '@/api/records/world'
import { accepted, listIn, recordIn, replyText } from '@/api/replies'
import type { NoticeKind } from '@/shell/dialogs'

interface Catalogue {
  call: () => Promise<ApiReply>
  /** False for a reply that holds none. */
  take: (data: Record<string, any>) => unknown
  refused?: (reply: ApiReply) => string
  failed: string
}

/** What the steps offer. Each catalogue can be missing without the others. */
export function useCatalogues(show: (text: string, kind: NoticeKind) => void) {
  const options = reactive<WorldOptions>({
    world_types: [],
    map_styles: [],
    power_sources: [],
    power_levels: [],
    power_limits: [],
    continents: [],
    climates: [],
    terrains: [],
    domains: [],
  })
  const elements = ref<MapElement[]>([])
  const templates = ref<ContinentTemplate[]>([])
  const eraDimensions = ref<EraDimension[]>([])
  const loading = ref(false)

  let missing: Catalogue[] = [
    {
      call: api.getWorldViewOptions,
      take: (data) => Object.assign(options, data),
      refused: (reply) => `选项加载失败: ${replyText(reply, '')}`,
      failed: '选项加载出错: ',
    },
    {
      call: api.getMapElements,
      take: (data) => data.elements && (elements.value = listIn(data.elements)),
      failed: '地图元素加载出错: ',
    },
    {
      call: api.getContinentTemplates,
      take: (data) => data.templates && (templates.value = listIn(data.templates)),
      failed: '大陆模板加载出错: ',
    },
    {
      call: api.getWorldEraDimensions,
      take: (data) => data.dimensions && (eraDimensions.value = listIn(data.dimensions)),
      refused: (reply) => `时代维度加载失败(code=${reply?.code})`,
      failed: '时代维度加载出错: ',
    },
  ]

  async function isLoaded({ call, take, refused, failed }: Catalogue) {
    try {
      const reply = await call()
      if (accepted(reply) && take(recordIn(reply.data ?? reply))) return true
      if (refused) show(refused(reply), 'error')
    } catch (failure: any) {
      show(failed + (failure?.message ?? ''), 'error')
    }
    return false
  }

  /** Those that are not there yet. */
  async function loadWorldCatalogues() {
    if (loading.value) return
    loading.value = true
    const stillMissing: Catalogue[] = []
    for (const catalogue of missing) if (!(await isLoaded(catalogue))) stillMissing.push(catalogue)
    missing = stillMissing
    loading.value = false
  }

  return reactive({ options, elements, templates, eraDimensions, loading, load: loadWorldCatalogues })
}

export type Catalogues = ReturnType<typeof useCatalogues>
