/**
 * Returns a CSS length. A number means pixels on a screen that is 375 pixels wide. It grows with the screen, up to a
 * width of 480 pixels. A string is returned unchanged.
 */
export const layoutSize = (size: number | string) =>
  typeof size === 'number' ? `calc(var(--u) * ${size * 2})` : size
