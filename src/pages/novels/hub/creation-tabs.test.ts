import { expect, it } from 'vitest'
import { normalizeCreationTabs } from './creation-tabs'

/** Returns the labels of the tabs in their order. Hidden tabs are in brackets. */
const shown = (list: unknown) =>
  normalizeCreationTabs(list)
    .map(({ tab_label, is_visible }) => (is_visible ? tab_label : `(${tab_label})`))
    .join(' ')

const usual = '角色/OC 世界 故事 历史 聊过'

it.each<[string, unknown, string]>([
  ['nothing', null, usual],
  ['a record instead of a list', { tab_key: 'chat' }, usual],
  ['empty and unknown entries', [null, {}, { tab_key: 'comic', sort_order: -1 }], usual],
  ['only one tab', [{ tab_key: 'chat', sort_order: -1 }], '聊过 角色/OC 世界 故事 历史'],
  [
    'the same position for several tabs',
    [
      { tab_key: 'story', sort_order: '0' },
      { tab_key: 'world', sort_order: null },
    ],
    usual,
  ],
  ['an invalid position', [{ tab_key: 'character', sort_order: 'x' }], usual],
  ['a blank name', [{ tab_key: 'world', tab_label: '  ' }], usual],
  ['a renamed tab', [{ tab_key: 'world', tab_label: ' 大陆 ' }], '角色/OC 大陆 故事 历史 聊过'],
  ['the same tab twice', [{ tab_key: 'chat', is_visible: 0 }, { tab_key: 'chat' }], usual],
  [
    'some of them as hidden',
    [0, '0', null, '', '1'].map((is_visible, place) => ({
      tab_key: ['character', 'world', 'story', 'history', 'chat'][place],
      is_visible,
    })),
    '(角色/OC) (世界) (故事) (历史) 聊过',
  ],
])('`normalizeCreationTabs` returns all five tabs, even if the service sends %s', (_, list, tabs) => {
  expect(shown(list)).toBe(tabs)
})
