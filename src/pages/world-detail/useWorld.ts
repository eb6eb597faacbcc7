import { reactive, ref } from 'vue'
import { api } from '@/api'
import { outcomeOf } from '@/api/outcomes'
import { describeLoadFailure } from '@/api/load-failure'
import type { World } from '@/api/records/world'
import { isSuccess, nonEmptyRecord } from '@/api/replies'
import { onAppEvent } from '@/platform/events'

export function useWorld(id: number) {
  const world = ref<World>()
  const loading = ref(true)
  const error = ref('')

  async function load() {
    loading.value = true
    error.value = ''
    const reply = await outcomeOf(api.getWorldviewDetail({ id }))
    const found = isSuccess(reply) && nonEmptyRecord(reply?.data)
    if (found) world.value = found
    else error.value = describeLoadFailure(reply).reason || '加载失败'
    loading.value = false
  }

  function showError(reason: string) {
    loading.value = false
    error.value = reason
  }

  // If the world failed to load because the login had expired, load it again after the next login.
  onAppEvent('loginSuccess', () => {
    if (error.value && id > 0) void load()
  })

  return reactive({ id, world, loading, error, load, showError })
}
