import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import LongProse from './long-prose.vue'

test('a word that an input method is still composing becomes part of the text when the field loses the focus', async () => {
  const field = mount(LongProse, { props: { modelValue: '他走了。', readonly: false } })
  field.element.lastElementChild!.append('天亮')
  field.element.dispatchEvent(new InputEvent('input', { isComposing: true }))
  expect(field.emitted('update:modelValue')).toBeUndefined()
  await field.trigger('blur')
  expect(field.emitted('update:modelValue')).toEqual([['他走了。天亮']])
})

test('no error occurs if the page closes while an input method is composing a word', () => {
  const errorHandler = vi.fn()
  const props = { modelValue: '他走了。', readonly: false }
  const field = mount(LongProse, { props, global: { config: { errorHandler } } })
  const { element } = field
  element.dispatchEvent(new InputEvent('input', { isComposing: true }))
  field.unmount()
  element.dispatchEvent(new FocusEvent('blur'))
  expect(errorHandler).not.toHaveBeenCalled()
})
