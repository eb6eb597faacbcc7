import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import TemplateEditor from './template-editor.vue'

it('editing one value of a template leaves the others unchanged, and a value with fields of its own cannot be edited', async () => {
  const data = { 主角: '沈渡', 章数: 12, 关系: { 林知夏: '旧友' } }
  const editor = mount(TemplateEditor, { props: { modelValue: data } })
  const fields = editor.findAll('textarea')
  expect(fields.map(({ element }) => element.value)).toEqual(['沈渡', '12', '{"林知夏":"旧友"}'])
  expect(fields.map(({ element }) => element.readOnly)).toEqual([false, false, true])
  await fields[0].setValue('沈渡，一个在渡口守了十年灯的人')
  expect(editor.emitted('update:modelValue')).toEqual([[{ ...data, 主角: '沈渡，一个在渡口守了十年灯的人' }]])
})
