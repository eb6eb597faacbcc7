import { expect, it, vi } from 'vitest'
import { findTheme } from './find-theme'
import { defaultSettings, readSessionSettings, readSettings, settingsForNewWallpaper } from './settings'
import { chatStyle } from './style-values'
import { defaultTheme, deriveChatTheme } from './theme'

vi.mock('@/api', () => ({ api: { analyzeWallpaper: async () => ({ code: 500 }) } }))
vi.mock('@/view-modules/picture-colour', async (original) => ({
  ...(await original()),
  averageColour: async () => {
    throw new Error('The pixels cannot be read')
  },
}))

it('a chat bubble without its own colour or blur gets the ones that are set for all bubbles', () => {
  expect(
    readSettings({ bubble_color: '#1A1D26', bubble_blur: '4', font_scale: 'x', dialogue_action: '0' }),
  ).toEqual({
    ...defaultSettings,
    ...{ bubble_color: '#1A1D26', bubble_color_user: '#1A1D26', bubble_color_char: '#1A1D26' },
    ...{ bubble_blur: 4, bubble_blur_user: 4, bubble_blur_char: 4 },
    dialogue_action: 0,
  })
  // In the settings record of a chat (`ui`), an empty colour stands for the default colour, so it stays empty.
  expect(readSettings({ bubble_color: '#1A1D26', bubble_color_user: '' }).bubble_color_user).toBe('')
  // In the `ui_` fields of a chat session, an empty colour means that the user has chosen none. So the colour for all
  // bubbles is used instead.
  const session = { ui_bubble_color: '#1A1D26', ui_bubble_color_user: '', ui_bubble_blur_user: null, id: 7 }
  expect(readSessionSettings(session)).toMatchObject({ bubble_color_user: '#1A1D26', bubble_blur_user: 0 })
})

it('a new wallpaper resets the colours and blur of a chat, but not its font size', () => {
  const settings = { ...defaultSettings, font_scale: 1.2, wallpaper_blur: 5, bubble_color_user: '#3A4256' }
  expect(settingsForNewWallpaper(settings)).toEqual({ ...defaultSettings, font_scale: 1.2 })
})

it('on light and on dark wallpapers, the chat bubbles get a colour that matches the wallpaper', () => {
  expect(deriveChatTheme([255, 255, 255])).toMatchObject({
    tone: 'light',
    accent: '#919191',
    accentMedium: 'rgba(145,145,145,0.5)',
  })
  const night = deriveChatTheme([13, 20, 38])
  expect(night).toMatchObject({ tone: 'dark', accent: '#5a76bf' })
  expect(night.textBackground).toBeUndefined()
  expect(chatStyle(defaultSettings, night, '')['--chat-bubble-right-bg']).toBe('rgba(32,43,70,0.78)')
})

it('a chat gets the default colours if neither the service nor the phone can find out the colour of its wallpaper', async () => {
  expect(await findTheme('/lamp.jpg')).toBe(defaultTheme)
})

it.each([
  [
    'the bubbles of the user get the colour chosen for them',
    'bubble_color_user',
    '#3A4256',
    '--chat-bubble-right-bg',
    'rgba(58,66,86,0.78)',
  ],
  [
    'the bubbles of the character are white while their colour code is incomplete',
    'bubble_color_char',
    '#3A425',
    '--chat-bubble-left-border',
    'rgba(255,255,255,0.85)',
  ],
  ['white bubbles get dark text', 'bubble_color_char', '#FFFFFF', '--chat-bubble-left-text', '#1a1a1a'],
  [
    'the bubbles of the character become brighter if their brightness is raised',
    'bubble_brightness_char',
    1.5,
    '--chat-bubble-left-bg',
    'rgba(23,15,30,0.48)',
  ],
  [
    'the text of the user stays white while its colour code is incomplete',
    'font_color_user',
    '#E8C57',
    '--chat-bubble-right-text',
    '#fff',
  ],
  [
    'the text of the user gets the colour chosen for it',
    'font_color_user',
    '#E8C57C',
    '--chat-bubble-right-text',
    '#E8C57C',
  ],
  [
    'the text of the character gets the colour chosen for all messages',
    'font_color',
    '#E8C57C',
    '--chat-bubble-left-text',
    '#E8C57C',
  ],
  ['the text grows with the chosen font size', 'font_scale', 1.25, '--chat-font-size', 'calc(38 * var(--u))'],
])('when the user changes the look of a chat, %s', (_, name, value, variable, expected) =>
  expect(chatStyle({ ...defaultSettings, [name]: value }, defaultTheme, '')[variable]).toBe(expected),
)

it('quotes and brackets in the address of a wallpaper are escaped', () => {
  const style = chatStyle(defaultSettings, defaultTheme, '/a") ; x: url("b')
  expect(style['--chat-wallpaper']).toBe('url("/a\\") ; x: url(\\"b")')
})
