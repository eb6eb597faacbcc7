import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import GrowingText from './growing-text.vue'

it('a long text that arrives in pieces keeps all its lines, including the empty ones', async () => {
  const text = `\n\n${'渡口的灯。\n\n\n'.repeat(1500)}尾声\n`
  const growing = mount(GrowingText, { props: { text: '别的' } })
  for (let end = 0; end < text.length + 700; end += 700) await growing.setProps({ text: text.slice(0, end) })
  const blocks = growing.findAll('p').map(({ element }) => element.textContent!)
  expect(blocks.length).toBeGreaterThan(3)
  expect(blocks.join('\n')).toBe(text)
  expect(blocks.slice(0, -1).filter((block) => block.endsWith('\n'))).toEqual([])
})

it('a scroll event that arrives after AI has finished the text is ignored', () => {
  const errorHandler = vi.fn()
  const growing = mount(GrowingText, { props: { text: '渡口的灯。' }, global: { config: { errorHandler } } })
  const { element } = growing
  growing.unmount()
  element.dispatchEvent(new Event('scroll'))
  expect(errorHandler).not.toHaveBeenCalled()
})
