import { markRaw, ref } from 'vue'
import { api } from '@/api'
import { hasRequestedData, isReplyLost, isOutcomeUnknown } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { replyData, parseList, parseRecord, readableReason, recordOrEmpty } from '@/api/replies'
import { readFace } from '@/components/character-editor/editor-export'
import { readBones } from '@/components/character-editor/pose/pose'
import { wearExported } from '@/components/character-editor/wardrobe/equipment'
import type { Entry } from '../entry'
import { stepOf, type CharacterPlan } from '../plan'

async function answerOf(request: Promise<ApiReply>) {
  const reply = await request
  if (!hasRequestedData(reply)) throw reply
  return replyData(reply)
}

const endedLogin = 401
const mayHaveLook = (failure: ApiError) => isOutcomeUnknown(failure) || Number(failure.code) === endedLogin

/** For another portrait of somebody who exists: who that is, and the look to begin with. */
export function useStoredPortrait(plan: CharacterPlan, { mode, characterId, portraitId }: Entry) {
  const isMissing = mode !== 'create' && characterId > 0 && plan.step < stepOf.look
  const state = ref<'loading' | 'failed' | 'there'>(isMissing ? 'loading' : 'there')
  /** Why it has failed, where the service says so. */
  const reason = ref('')

  function takeCharacter(character: Record<string, any>) {
    const known = (fields: object) =>
      Object.fromEntries(Object.keys(fields).map((field) => [field, character[field] ?? '']))
    Object.assign(plan.traits, known(plan.traits))
    Object.assign(plan.texts, known(plan.texts))
  }

  function takeLook({ edit_data, ...data }: Record<string, any>) {
    const own = recordOrEmpty(edit_data)
    const { pose } = plan
    const face = readFace(own.face_params ?? data.face_params)
    const bones = readBones(parseList(own.bones ?? data.bones))
    plan.pose = markRaw({
      bones: bones ?? pose.bones,
      params: { ...pose.params, head: { ...pose.params.head, ...face } },
    })
    plan.equipped = wearExported({}, parseList(own.styles) ?? parseList(data.styles) ?? [])
  }

  async function load() {
    state.value = 'loading'
    const asked = api.getPortraitEditorData({ character_id: characterId, portrait_id: portraitId })
    try {
      const [detail, look] = await Promise.all([
        answerOf(api.getCharacterDetail({ character_id: characterId })),
        // A new portrait can do without a former one, and not every former one has kept its look.
        answerOf(asked).catch((failure) => {
          if (mode !== 'add_portrait' && mayHaveLook(failure)) throw failure
          return {}
        }),
      ])
      const character = parseRecord(detail.character)
      if (!character) throw detail
      takeCharacter(character)
      takeLook(look)
      plan.characterId = characterId
      plan.step = stepOf.look
      state.value = 'there'
    } catch (failure) {
      reason.value = isReplyLost(failure as ApiReply) ? '' : readableReason(failure)
      state.value = 'failed'
    }
  }

  return { state, reason, load }
}
