import { useWorkRelations } from '@/components/graph/useRelationNet'
import {
  isFromTo,
  nameIn,
  type NewRelation,
  type Relation,
  type RelationActions,
} from '@/components/graph/useRelations'
import { hasLoginToken } from '@/shell/login-gates'
import { useStoryWorkspace } from '../workspace'

/**
 * Loads and edits the relations between the characters of the story. Changes are sent to the service when the user
 * saves them all.
 */
export function useStoryRelations() {
  const { storyId, showStoryToast } = useStoryWorkspace()
  const relationNet = useWorkRelations(storyId, '加载关系网失败')
  const { people, relations } = relationNet
  const { rows: storyRelations } = relations

  async function loadRelationshipNetwork() {
    await relationNet.reload()
    if (relationNet.loadError.value && hasLoginToken()) showStoryToast(relationNet.loadError.value, 'error')
  }

  /** Adds a relation. Two characters can have only one, in whichever direction it was entered. */
  function addStoryRelation({ target, ...relation }: NewRelation) {
    const { source, relationship } = relation
    if (target === undefined || !relationship) {
      showStoryToast('请填写完整的角色和关系信息', 'info')
      return false
    }
    if (
      storyRelations.value.some((other) => isFromTo(other, source, target) || isFromTo(other, target, source))
    ) {
      showStoryToast('该关系已存在', 'info')
      return false
    }
    relations.add({ ...relation, target })
    showStoryToast('关系添加成功')
    return true
  }

  function remove(relation: Relation) {
    relations.remove(relation)
    showStoryToast('关系已删除')
  }

  const titleOf: RelationActions['titleOf'] = ({ source, target, relationship }) => {
    const [one, other] = [source, target].map((id) => nameIn(people.value, id))
    return one === undefined || other === undefined ? '' : `${one} → ${other}: ${relationship}`
  }

  async function saveAllRelations() {
    const isSaved = await relationNet.saveAndReport({
      refusalText: '保存失败',
      noReplyText: '保存失败，请重试',
      showMessage: (text) => showStoryToast(text, 'error'),
    })
    if (!isSaved) return
    showStoryToast('保存成功')
    relationNet.closeRelationEditor()
    await loadRelationshipNetwork()
  }

  return {
    relationNet,
    actions: { titleOf, add: addStoryRelation, remove },
    loadRelationshipNetwork,
    saveAllRelations,
  }
}

export type StoryRelations = ReturnType<typeof useStoryRelations>
