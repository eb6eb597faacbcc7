import { expect, it } from 'vitest'
import { keepUnsaved } from '@/composables/useUnsaved'
import { makeRoom } from './make-room'

it('replaced texts give way to those of a hundred works opened later, unsaved ones never', () => {
  const held = { text: '旧文', intel: null }
  const draft = (id: string) => keepUnsaved<object>('draft', id, () => null)
  draft('replaced').stop({ current: null, setAside: [held] })
  draft('unsaved').stop({ current: held, setAside: [held] })
  const open = (works: number) => {
    for (let id = 0; id < works; id++) makeRoom('draft', `${id}`)
  }
  makeRoom('draft', 'replaced')
  makeRoom('draft', 'unsaved')
  open(98)
  open(98)
  expect(draft('replaced').read()).toMatchObject({ setAside: [held] })
  open(100)
  expect(draft('replaced').read()).toBeNull()
  expect(draft('unsaved').read()).toMatchObject({ current: held, setAside: [] })
})
