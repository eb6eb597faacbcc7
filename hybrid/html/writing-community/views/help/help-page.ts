import { inject, provide, ref, type InjectionKey } from 'vue'
import { isSameId } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { markOn } from '../../shared/marks'
import { usePostActions } from '../../shared/usePostActions'
import { useOpenedRequest } from './useOpenedRequest'
import { useWriting } from './writing/useWriting'

/** What the reader is told of what the service has taken. Marks tell of themselves. */
const taken = (action: string, { parent_id }: { parent_id?: unknown }) =>
  ({
    reply: parent_id ? '回复已提交' : '回答已提交',
    report: '举报已提交',
    challenge: '异议已提交',
    choose: '已提交拟选结果',
  })[action]

/** What the parts of an opened request for help share. */
function createHelpPage(id: string | undefined) {
  /** What has come of the last action. */
  const message = ref('')
  const tell = (text: string) => void (message.value = text)

  const { post, failure, load } = useOpenedRequest(id)
  void load()
  onAppEvent('loginSuccess', load)

  const actions = usePostActions({
    post: () => post.value,
    reload: load,
    successText: taken,
    showMessage: tell,
    isDone(action, { reaction, enabled, reply_id }) {
      const { help } = post.value!
      if (action === 'choose') return isSameId(help.proposed_reply, reply_id)
      if (action === 'challenge') return help.state === 'disputed'
      return action === 'react' && markOn(post.value, reaction as 'like').isOwn === enabled
    },
  })

  return { message, post, failure, load, ...actions, ...useWriting(post, actions.working, tell) }
}

const key: InjectionKey<ReturnType<typeof createHelpPage>> = Symbol('help')

export function provideHelpPage(id: string | undefined) {
  const page = createHelpPage(id)
  provide(key, page)
  return page
}

export const useHelpPage = () => inject(key)!
