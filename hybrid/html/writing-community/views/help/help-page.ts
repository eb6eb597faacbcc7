import { inject, provide, ref, type InjectionKey } from 'vue'
import { isSameId } from '@/api/replies'
import { onAppEvent } from '@/platform/events'
import { reactionState } from '../../shared/reactions'
import { usePostActions } from '../../shared/usePostActions'
import { useOpenedHelpPost } from './useOpenedHelpPost'
import { useHelpForm } from './form/useHelpForm'

/** Returns the message after a success. Likes and favourites need none, because their buttons change. */
const successText = (action: string, { parent_id }: { parent_id?: unknown }) =>
  ({
    reply: parent_id ? '回复已提交' : '回答已提交',
    report: '举报已提交',
    challenge: '异议已提交',
    choose: '已提交拟选结果',
  })[action]

/** The state of the page that shows a request for help. All components of the page share it. */
function createHelpPage(id: string | undefined) {
  /** The result of the last action, as a text for the user. */
  const message = ref('')
  const showMessage = (text: string) => void (message.value = text)

  const { post, failure, load } = useOpenedHelpPost(id)
  void load()
  onAppEvent('loginSuccess', load)

  const actions = usePostActions({
    post: () => post.value,
    reload: load,
    successText,
    showMessage,
    isDone(action, { reaction, enabled, reply_id }) {
      const { help } = post.value!
      if (action === 'choose') return isSameId(help.proposed_reply, reply_id)
      if (action === 'challenge') return help.state === 'disputed'
      return action === 'react' && reactionState(post.value, reaction as 'like').hasUserReacted === enabled
    },
  })

  return { message, post, failure, load, ...actions, ...useHelpForm(post, actions.isPostBusy, showMessage) }
}

const key: InjectionKey<ReturnType<typeof createHelpPage>> = Symbol('help')

export function provideHelpPage(id: string | undefined) {
  const page = createHelpPage(id)
  provide(key, page)
  return page
}

export const useHelpPage = () => inject(key)!
