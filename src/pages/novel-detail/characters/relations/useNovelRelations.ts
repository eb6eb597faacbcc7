import { computed, ref, shallowRef } from 'vue'
import { api } from '@/api'
import type { NovelCharacter } from '@/api/records/character'
import { accepted, listIn, recordIn, replyText } from '@/api/replies'
import {
  isPair,
  isSameId,
  useRelations,
  type Relation,
  type UnsavedRelations,
} from '@/components/graph/useRelations'
import { useNewest } from '@/composables/useNewest'
import { useUnsaved } from '@/composables/useUnsaved'
import { showToast } from '@/platform/dialogs'
import { showPageAlert } from '../../page-dialogs'

const readRelation = ({ from, to, relationship, relation, description, directional }: any): Relation => ({
  source: from,
  target: to,
  relationship: relationship || relation || '',
  description: description ?? '',
  directional: Boolean(Number(directional)) || directional === true || directional === 'true',
})

/** Who is what to whom in this novel. */
export function useNovelRelations(novelId: string) {
  const people = shallowRef<NovelCharacter[]>([])
  const relations = useRelations()
  const { rows, take, takeUp, add, markSaved } = relations
  const loaded = ref(false)
  const failure = ref('')
  const newest = useNewest()
  const unsaved = useUnsaved<UnsavedRelations>('relations', novelId, () => relations.unsaved.value)

  async function reload() {
    const reply = await newest(api.getRelationshipNetwork(novelId).catch(() => null))
    if (reply === undefined) return
    failure.value =
      accepted(reply) && reply?.data ? '' : replyText(accepted(reply) ? null : reply, '加载失败')
    if (failure.value) return
    const { characters, relationships } = recordIn(reply?.data)
    people.value = listIn<NovelCharacter>(characters)
    take(listIn(relationships).map(readRelation))
    if (loaded.value) return
    loaded.value = true
    const kept = unsaved.read()
    if (kept) takeUp(kept)
    unsaved.start()
  }

  const person = shallowRef<NovelCharacter>()
  const find = (id: unknown) => people.value.find((other) => isSameId(other.id!, id as string))
  const open = (id: unknown) => (person.value = find(id) ?? person.value)
  const isOpen = ref(false)

  function edit(id: unknown) {
    if (!find(id)) return
    open(id)
    isOpen.value = true
  }

  /** The other way round the same two may have another relation. */
  function addRelation({
    source,
    target,
    relationship,
    description,
    directional,
  }: Partial<Relation>): boolean {
    if (target === undefined || !relationship) {
      void showPageAlert('请填写完整的关系信息')
      return false
    }
    if (rows.value.some((other) => isPair(other, source!, target))) {
      void showPageAlert('与该角色已存在关系，请勿重复添加')
      return false
    }
    add({
      source: source!,
      target: Number(target),
      relationship,
      description: description!,
      directional: directional!,
    })
    const name = find(target)?.name ?? '未知角色'
    void showPageAlert(`成功添加关系：${find(source)?.name} - ${relationship} - ${name}`)
    return true
  }

  const saving = ref(false)
  async function save() {
    if (saving.value) return
    saving.value = true
    const sent = rows.value.map((relation) => ({ ...relation }))
    const relationships = sent.map(({ source, target, relationship, description, directional }) => ({
      from_id: source,
      to_id: target,
      relation: relationship,
      description,
      type: 'other',
      directional,
    }))
    const body = { novel_id: novelId, relationships, clear_all: true }
    const reply = await api.saveRelationships(body).catch(() => undefined)
    saving.value = false
    if (!accepted(reply)) return showToast(replyText(reply, '保存失败'))
    markSaved(sent)
    isOpen.value = false
    showToast({ title: '保存成功', icon: 'success' })
    await reload()
  }

  const named = computed(() => people.value.map(({ id, name }) => ({ id: id!, name })))

  return {
    people,
    named,
    relations,
    loaded,
    failure,
    reload,
    person,
    isOpen,
    edit,
    addRelation,
    saving,
    save,
  }
}
