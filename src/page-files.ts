const files = import.meta.glob<{ default: object }>('./pages/*/*.vue')

/**
 * Loads the code of a page. This module is kept out of the entry file: the table above lists all files that each page
 * needs, so it grows with every page and would slow down the start.
 */
export const loadPageFile = (path: string) => files[`./${path}.vue`]!()
