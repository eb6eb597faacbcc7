import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { useRelationNet } from '../useRelationNet'
import { nameIn, type NewRelation, type Relation, type RelationActions } from '../useRelations'

/** The world or story whose characters and relations are loaded. */
export interface WorldSource {
  worldId?: Id
  /** Only set for a story that has relations of its own. */
  storyId?: Id
  novelId?: Id
  scope?: 'world' | 'novel'
  /** Characters and relations that are already loaded. If this is set, no request is sent to load them. */
  initialData?: { nodes?: unknown[]; edges?: unknown[] }
}

/**
 * Relations with the same key are duplicates. If a relation has no direction, the order of its two characters does
 * not matter.
 */
function keyOf({ source, target, relationship, directional }: Relation) {
  const ends = [String(source), String(target)]
  return [...(directional ? ends : ends.sort()), relationship].join('-')
}

/** Returns the relations that repeat an earlier one in the list. */
export function findDuplicates(relations: Relation[]) {
  const seenKeys = new Set<string>()
  return relations.filter((relation) => {
    const key = keyOf(relation)
    const isRepeated = seenKeys.has(key)
    seenKeys.add(key)
    return isRepeated
  })
}

/** Loads, edits and saves the relations between the characters of a world or of one of its stories. */
export function useWorldRelations(
  { worldId, storyId, novelId, scope, initialData }: WorldSource,
  canEdit: () => boolean,
) {
  const worldAndStory = { worldview_id: worldId, story_id: storyId || 0 }
  const requestRelations = () =>
    scope === 'world' ? api.getWorldRelationships(worldAndStory) : api.getRelationshipNetwork(novelId ?? 0)

  async function load(): Promise<ApiReply> {
    if (initialData) return { code: 200, data: initialData }
    const reply = await requestRelations()
    return hasRequestedData(reply) ? { code: 200, data: reply.data ?? reply } : reply
  }
  const relationNet = useRelationNet({
    id: initialData ? 'ready' : `world/${worldId}/${storyId || 0}`,
    load,
    save: (relationships) =>
      api.saveWorldRelationships({
        ...worldAndStory,
        relationships: JSON.stringify(relationships),
        clear_all: 1,
      }),
    failedText: '关系网加载失败，请稍后重试',
    canEdit,
  })
  const { people, relations } = relationNet
  const { remove: removeRelationship } = relations

  function addRelationship({ target, ...relation }: NewRelation) {
    const relationship = relation.relationship.trim()
    if (target === undefined || !relationship) {
      showToast(target === undefined ? '请选择角色' : '请填写关系名称')
      return false
    }
    relations.add({ ...relation, target, relationship, description: relation.description.trim() })
    return true
  }

  const titleOf = ({ source, target, relationship, directional }: Relation) => {
    const [one, other] = [source, target].map((id) => nameIn(people.value, id) ?? '')
    return `${one} —${relationship || '未知关系'}${directional ? '→' : '—'} ${other}`
  }

  async function saveAllRelationships() {
    let duplicates: Relation[] = []
    function withoutDuplicates(rows: Relation[]) {
      duplicates = findDuplicates(rows)
      return rows.filter((relation) => !duplicates.includes(relation))
    }
    if (
      !(await relationNet.saveAndReport(
        { refusalText: '保存失败', noReplyText: '保存失败，请稍后重试' },
        withoutDuplicates,
      ))
    )
      return
    duplicates.forEach(removeRelationship)
    showToast('已保存')
    await relationNet.reload()
  }

  const actions: RelationActions = {
    titleOf,
    add: addRelationship,
    remove: removeRelationship,
    maxLengths: { relationship: 20, description: 200 },
  }
  return { relationNet, actions, saveAllRelationships }
}
