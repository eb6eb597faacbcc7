import { api } from '@/api'
import { hasRequestedData } from '@/api/outcomes'
import type { ApiReply, Id } from '@/api/records/reply'
import { showToast } from '@/platform/dialogs'
import { useRelationNet } from '../useRelationNet'
import { nameIn, type NewRelation, type Relation, type RelationRules } from '../useRelations'

/** Where the characters of a world and their relations come from. */
export interface WorldSource {
  worldId?: Id
  /** Of a story that has relations of its own. */
  storyId?: Id
  novelId?: Id
  scope?: 'world' | 'novel'
  /** Ready ones: nothing is loaded. */
  initialData?: { nodes?: unknown[]; edges?: unknown[] }
}

/** Without a direction it is all the same from which end it was written. */
function keyOf({ source, target, relationship, directional }: Relation) {
  const ends = [String(source), String(target)]
  return [...(directional ? ends : ends.sort()), relationship].join('-')
}

/** Those that say what another one has said before them. */
export function repeatedIn(relations: Relation[]) {
  const said = new Set<string>()
  return relations.filter((relation) => {
    const key = keyOf(relation)
    const isRepeated = said.has(key)
    said.add(key)
    return isRepeated
  })
}

/** Who is what to whom in a world, or in one of its stories. */
export function useWorldRelations({ worldId, storyId, novelId, scope, initialData }: WorldSource) {
  const place = { worldview_id: worldId, story_id: storyId || 0 }
  const ask = () =>
    scope === 'world' ? api.getWorldRelationships(place) : api.getRelationshipNetwork(novelId ?? 0)

  async function load(): Promise<ApiReply> {
    if (initialData) return { code: 200, data: initialData }
    const reply = await ask()
    return hasRequestedData(reply) ? { code: 200, data: reply.data ?? reply } : reply
  }
  const net = useRelationNet({
    id: initialData ? 'ready' : `world/${worldId}/${storyId || 0}`,
    load,
    save: (relationships) =>
      api.saveWorldRelationships({ ...place, relationships: JSON.stringify(relationships), clear_all: 1 }),
    failedText: '关系网加载失败，请稍后重试',
  })
  const { people, relations } = net

  function add({ target, ...relation }: NewRelation) {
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
    const repeated = repeatedIn(relations.rows.value)
    const sent = relations.rows.value.filter((relation) => !repeated.includes(relation))
    if (!(await net.send({ refusalText: '保存失败', noReplyText: '保存失败，请稍后重试' }, sent))) return
    repeated.forEach(relations.remove)
    showToast('已保存')
    await net.reload()
  }

  const rules: RelationRules = {
    titleOf,
    add,
    remove: relations.remove,
    longest: { relationship: 20, description: 200 },
  }
  return { net, rules, saveAllRelationships }
}
