const files = import.meta.glob<{ default: object }>('./pages/*/*.vue')

/** Each names all files it needs: together too much for the first file of the app, which would grow with every page. */
export const loadPageFile = (path: string) => files[`./${path}.vue`]!()
