import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import LongProse from './long-prose.vue'

test('a word that an input method is still composing becomes part of the text when the field loses the focus', async () => {
  const field = mount(LongProse, { props: { modelValue: '他走了。', readonly: false } })
  field.element.lastElementChild!.append('天亮')
  field.element.dispatchEvent(new InputEvent('input', { isComposing: true }))
  expect(field.emitted('update:modelValue')).toBeUndefined()
  await field.trigger('blur')
  expect(field.emitted('update:modelValue')).toEqual([['他走了。天亮']])
})
