import { beforeEach, describe, expect, it, vi } from 'vitest'
import { showGlobalToast, showModal } from '@/platform/dialogs'
import { definePages, navigateTo, reLaunch, topPage } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { pageTable } from './page-table'
import { publicName } from './public-name'
import {
  askRenameOrPrivate,
  checkUsernameGate,
  displayUserName,
  goEditUsername,
  isDefaultUsername,
  leaveUsernameGate,
  usernameGateState,
} from './username-gate'

vi.mock('@/platform/dialogs', () => ({ showModal: vi.fn(), showGlobalToast: vi.fn() }))
definePages(pageTable, Object.fromEntries(pageTable.map(({ path }) => [path, async () => ({ default: {} })])))
beforeEach(() => {
  localStorage.clear()
  vi.mocked(showGlobalToast).mockClear()
})

it.each([
  ['a name that the user has chosen is shown without the blanks around it', ' 青山 ', '青山'],
  ['a generated name with a phone number is replaced by 墨友', '用户_13800000000', '墨友'],
  ['a generated name without a phone number is replaced by 墨友', '用户42', '墨友'],
  ['a chosen name that only begins like a generated one is shown unchanged', '用户体验师', '用户体验师'],
  ['the name 匿名用户 (anonymous user) is replaced by 墨友', '匿名用户', '墨友'],
  [
    'a name with six digits in a row is replaced by 墨友, because they may be part of a phone number',
    '小明138000',
    '墨友',
  ],
  ['a name with only five digits in a row is shown unchanged', '小明13800', '小明13800'],
  ['a name that consists only of blanks is replaced by a word such as 作者', '  ', '作者'],
  ['a missing name is replaced by a word such as 作者', null, '作者'],
])('on a user page, %s', (_, name, shown) => expect(displayUserName(name, '作者')).toBe(shown))

it.each([
  ['a generated name without a phone number, such as 用户42, is shown unchanged', '用户42', '用户42'],
  ['a name with a phone number is replaced by 墨友', '用户_13800000000', '墨友'],
  ['a missing name is replaced by a word such as 作者', '', '作者'],
])('in comments and in the feed, %s', (_, name, shown) => expect(publicName(name, '作者')).toBe(shown))

it('a user whose name is unknown has to choose a name, like a user with a generated one, but a user who has chosen a name does not', () => {
  expect(isDefaultUsername()).toBe(true)
  setStorage('user', JSON.stringify({ nickname: '青山' }))
  expect(isDefaultUsername()).toBe(false)
})

describe('the dialog that asks for a new user name', () => {
  beforeEach(async () => {
    setStorage('user', { username: '用户_13800000000' })
    await reLaunch('pages/novels/novels')
    await navigateTo('pages/co-create-character/co-create-character')
  })

  it.each([
    ['to 创作中心 by default', undefined, 'pages/novels/novels'],
    [
      'to another tab if the current page asks for that',
      '/pages/discover/discover',
      'pages/discover/discover',
    ],
    [
      'to the page of a world if the current page asks for that',
      '/pages/world-detail/world-detail?id=3',
      'pages/world-detail/world-detail',
    ],
  ])('sends a user who declines to change the name %s', async (_, redirectTo, path) => {
    expect(checkUsernameGate({ action: '创建角色', redirectTo })).toBe(true)
    expect(usernameGateState).toMatchObject({ visible: true, action: '创建角色' })
    leaveUsernameGate()
    await vi.waitFor(() => expect(topPage()?.entry.path).toBe(path))
    expect(usernameGateState.visible).toBe(false)
  })

  it('opens the profile editor, and does not appear again once the name was changed', async () => {
    checkUsernameGate()
    expect(goEditUsername()).toBe('/pages/novels/novels')
    await vi.waitFor(() => expect(topPage()?.entry.path).toBe('pages/edit-profile/edit-profile'))
    setStorage('user', { username: '青山' })
    usernameGateState.visible = true
    expect(checkUsernameGate()).toBe(false)
    expect(usernameGateState.visible).toBe(false)
  })
})

it.each([
  ['角色', true, 'edit', 0],
  ['世界', false, 'private', 1],
  ['作品', false, 'private', 0],
])(
  'before publishing a %s, a user with a generated name can change the name or publish privately (agrees to change the name: %s, result: "%s")',
  async (targetName, confirm, choice, notices) => {
    vi.mocked(showModal).mockResolvedValue({ confirm, cancel: !confirm })
    expect(await askRenameOrPrivate({ targetName })).toBe(choice)
    expect(showGlobalToast).toHaveBeenCalledTimes(notices)
  },
)
