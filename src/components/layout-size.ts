/** A number counts in points of a screen 375 wide and grows with the screen; a text is a length as it stands. */
export const layoutSize = (size: number | string) =>
  typeof size === 'number' ? `calc(var(--u) * ${size * 2})` : size
