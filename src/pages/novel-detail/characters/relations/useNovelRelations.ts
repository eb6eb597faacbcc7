import { isSameId } from '@/api/replies'
import { useWorkRelations } from '@/components/graph/useRelationNet'
import {
  isFromTo,
  nameIn,
  type NewRelation,
  type Relation,
  type RelationActions,
} from '@/components/graph/useRelations'
import { showPageAlert } from '../../page-dialogs'

const unknownName = '未知角色'

/**
 * Lets the user edit the relations between the characters of a novel. If a new relation is incomplete or exists
 * already, a message says so.
 */
export function useNovelRelations(novelId: string) {
  const relationNet = useWorkRelations(novelId, '加载失败')
  const { people, relations, reload: loadRelationshipGraph } = relationNet
  const { rows } = relations
  const nameOf = (id: Relation['source']) => nameIn(people.value, id) ?? unknownName

  /** Adds a relation, unless the two characters already have one in the same direction. */
  function addRelation({ target, ...relation }: NewRelation) {
    const { source, relationship } = relation
    if (target === undefined || !relationship) {
      void showPageAlert('请填写完整的关系信息')
      return false
    }
    if (rows.value.some((other) => isFromTo(other, source, target))) {
      void showPageAlert('与该角色已存在关系，请勿重复添加')
      return false
    }
    relations.add({ ...relation, target: Number(target) })
    void showPageAlert(`成功添加关系：${nameOf(source)} - ${relationship} - ${nameOf(target)}`)
    return true
  }
  const removeRelation = ({ source, target }: Relation) =>
    rows.value.filter((other) => isFromTo(other, source, target)).forEach(relations.remove)

  /**
   * Returns the title of a relation, such as `林远 → 苏晴: 师徒`, for the list of all relations of one character. The name
   * of this character always comes first, even if the relation was entered for the other character.
   */
  const titleOf: RelationActions['titleOf'] = ({ source, target, relationship }, { id, name }) =>
    `${name} → ${nameOf(isSameId(source, id) ? target : source)}: ${relationship}`

  async function save() {
    const noReplyText = '保存失败'
    if (
      !(await relationNet.saveAndReport({ successText: '保存成功', refusalText: noReplyText, noReplyText }))
    )
      return
    relationNet.closeRelationEditor()
    await loadRelationshipGraph()
  }

  return {
    relationNet,
    actions: { titleOf, add: addRelation, remove: removeRelation },
    loadRelationshipGraph,
    save,
  }
}
