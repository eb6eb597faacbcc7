import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import UserAvatar from './user-avatar.vue'

vi.mock('./cover-top-image.vue', () => ({ default: { render: () => null } }))

it.each([
  ['沈渡', '沈'],
  ['🐉龙', '🐉'],
  [' 沈渡', '沈'],
  ['  ', '?'],
  [null, '?'],
])('without a portrait, the avatar of %j shows %s', (name, letter) =>
  expect(mount(UserAvatar, { props: { name } }).text()).toBe(letter),
)
