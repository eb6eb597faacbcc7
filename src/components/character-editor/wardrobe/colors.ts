// prettier-ignore
export const COLOR_PRESETS = [
  '#000000', '#333333', '#666666', '#999999', '#CCCCCC', '#FFFFFF',
  '#8B4513', '#A0522D', '#D2691E', '#DEB887', '#F5DEB3', '#FFE4C4',
  '#8B0000', '#DC143C', '#FF6B35', '#FF8C5A', '#FFB085', '#FFD700',
  '#2E8B57', '#3CB371', '#7E6B06', '#9ACD32', '#556B2F', '#006400',
  '#191970', '#4169E1', '#87CEEB', '#4B0082', '#8A2BE2', '#DA70D6',
]

/** The red, green and blue parts of a colour, each from 0 to 255. */
export type Channels = [red: number, green: number, blue: number]

/** Returns undefined if `color` does not have the form #rrggbb. */
export function channelsOf(color: string): Channels | undefined {
  const [, ...parts] = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(color) ?? []
  return parts.length ? (parts.map((part) => parseInt(part, 16)) as Channels) : undefined
}

export const colorOf = (channels: Channels) =>
  '#' + channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')
