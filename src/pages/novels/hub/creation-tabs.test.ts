import { expect, it } from 'vitest'
import { normalizeCreationTabs } from './creation-tabs'

/** Labels in their order, hidden ones in brackets. */
const shown = (list: unknown) =>
  normalizeCreationTabs(list)
    .map(({ tab_label, is_visible }) => (is_visible ? tab_label : `(${tab_label})`))
    .join(' ')

const usual = '角色/OC 世界 故事 历史 聊过'

it.each<[string, unknown, string]>([
  ['nothing', null, usual],
  ['no list', { tab_key: 'chat' }, usual],
  ['gaps in the list', [null, {}, { tab_key: 'comic', sort_order: -1 }], usual],
  ['one tab alone', [{ tab_key: 'chat', sort_order: -1 }], '聊过 角色/OC 世界 故事 历史'],
  [
    'places taken twice',
    [
      { tab_key: 'story', sort_order: '0' },
      { tab_key: 'world', sort_order: null },
    ],
    usual,
  ],
  ['a place that is no number', [{ tab_key: 'character', sort_order: 'x' }], usual],
  ['a blank name', [{ tab_key: 'world', tab_label: '  ' }], usual],
  ['a name of its own', [{ tab_key: 'world', tab_label: ' 大陆 ' }], '角色/OC 大陆 故事 历史 聊过'],
  ['a tab that comes twice', [{ tab_key: 'chat', is_visible: 0 }, { tab_key: 'chat' }], usual],
  [
    'every way to hide a tab',
    [0, '0', null, '', '1'].map((is_visible, place) => ({
      tab_key: ['character', 'world', 'story', 'history', 'chat'][place],
      is_visible,
    })),
    '(角色/OC) (世界) (故事) (历史) 聊过',
  ],
])('makes the five tabs out of %s', (_, list, tabs) => {
  expect(shown(list)).toBe(tabs)
})
