import { markRaw, ref } from 'vue'
import { api } from '@/api'
import { hasRequestedData, isReplyLost, isOutcomeUnknown } from '@/api/outcomes'
import type { ApiError, ApiReply } from '@/api/records/reply'
import { replyData, parseList, parseRecord, readableReason, recordOrEmpty } from '@/api/replies'
import { readFace } from '@/components/character-editor/portrait-data'
import { readBones } from '@/components/character-editor/pose/pose'
import { wearPortraitItems } from '@/components/character-editor/wardrobe/equipment'
import type { PagePurpose } from '../page-purpose'
import { steps, type CharacterPlan } from '../plan'

async function dataOrThrow(request: Promise<ApiReply>) {
  const reply = await request
  if (!hasRequestedData(reply)) throw reply
  return replyData(reply)
}

const unauthorized = 401
const mayHaveSavedLook = (failure: ApiError) =>
  isOutcomeUnknown(failure) || Number(failure.code) === unauthorized

/**
 * Loads an existing character and the look of its portrait (pose, face and clothes), so that the user can make
 * another portrait. Does nothing for a new character.
 */
export function useExistingCharacter(plan: CharacterPlan, { mode, characterId, portraitId }: PagePurpose) {
  const needsLoading = mode !== 'create' && characterId > 0 && plan.step < steps.look
  const state = ref<'loading' | 'failed' | 'loaded'>(needsLoading ? 'loading' : 'loaded')
  /** Why the character could not be loaded; empty if the service gives no reason. */
  const reason = ref('')

  function copyCharacterToPlan(character: Record<string, any>) {
    const characterValuesFor = (fields: object) =>
      Object.fromEntries(Object.keys(fields).map((field) => [field, character[field] ?? '']))
    Object.assign(plan.traits, characterValuesFor(plan.traits))
    Object.assign(plan.texts, characterValuesFor(plan.texts))
  }

  function copyLookToPlan({ edit_data, ...data }: Record<string, any>) {
    const editData = recordOrEmpty(edit_data)
    const { pose } = plan
    const face = readFace(editData.face_params ?? data.face_params)
    const bones = readBones(parseList(editData.bones ?? data.bones))
    plan.pose = markRaw({
      bones: bones ?? pose.bones,
      params: { ...pose.params, head: { ...pose.params.head, ...face } },
    })
    plan.equipped = wearPortraitItems({}, parseList(editData.styles) ?? parseList(data.styles) ?? [])
  }

  async function loadPortraitEditorData() {
    state.value = 'loading'
    const lookRequest = api.getPortraitEditorData({ character_id: characterId, portrait_id: portraitId })
    try {
      const [detail, look] = await Promise.all([
        dataOrThrow(api.getCharacterDetail({ character_id: characterId })),
        // Without a saved look, the editor starts with the default look. If it is unclear whether a look was saved,
        // show an error, so that the user does not edit the wrong one. An additional portrait can always start with
        // the default look.
        dataOrThrow(lookRequest).catch((failure) => {
          if (mode !== 'add_portrait' && mayHaveSavedLook(failure)) throw failure
          return {}
        }),
      ])
      const character = parseRecord(detail.character)
      if (!character) throw detail
      copyCharacterToPlan(character)
      copyLookToPlan(look)
      plan.characterId = characterId
      plan.step = steps.look
      state.value = 'loaded'
    } catch (failure) {
      reason.value = isReplyLost(failure as ApiReply) ? '' : readableReason(failure)
      state.value = 'failed'
    }
  }

  return { state, reason, loadPortraitEditorData }
}
