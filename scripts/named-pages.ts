import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const pages = 'src/pages'
const folders = readdirSync(pages)
const filesOf = (page: string) =>
  readdirSync(join(pages, page), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.name.includes('.test.'))
    .map((entry) => join(entry.parentPath, entry.name))

function importsOf(file: string, text: string) {
  const paths = [...text.matchAll(/ from '(@\/|\.{1,2}\/)([^']+)'/g)].map(([, start, rest]) =>
    start === '@/' ? join('src', rest!) : join(dirname(file), start!, rest!),
  )
  return paths.map((path) => (path.endsWith('.vue') ? path : `${path}.ts`)).filter(existsSync)
}

/**
 * Returns the pages that a source text mentions, either by their full path or by the name of their folder. Folder
 * names of a single word are ignored, because they may mean something else.
 */
const pagesNamedIn = (text: string) => [
  ...(text.match(/\bpages\/([\w-]+)\/\1\b/g) ?? []),
  ...[...text.matchAll(/'(\w+(?:-\w+)+)'/g)]
    .filter(([, name]) => folders.includes(name!))
    .map(([, name]) => `pages/${name}/${name}`),
]

/**
 * Whether an imported file should be searched for links to other pages, too. Shared components contain such links,
 * and `src/shell/works.ts` contains the functions that open a novel or a short story. The header is not searched: it
 * mentions pages only to look up their titles.
 */
const isFollowed = (file: string) =>
  file === 'src/shell/works.ts' ||
  (file.startsWith('src/components/') && file !== 'src/components/mobile-header.vue')

/**
 * Returns the pages that can be opened from `page`. Searches the files in the folder of the page, and the imported
 * files for which `isFollowed` returns true.
 */
function linkedPages(page: string) {
  const files = new Set(filesOf(page))
  const names = new Set<string>()
  // The loop also visits files that are added to the set while it runs.
  for (const file of files) {
    const text = readFileSync(file, 'utf8')
    for (const name of pagesNamedIn(text)) names.add(name)
    // The app loads all linked pages ahead. On the home tab (`index`), loading many pages would delay the reaction to
    // the first tap. So only links in the tab's own folder count, and imported files are not searched.
    if (page === 'index') continue
    importsOf(file, text)
      .filter(isFollowed)
      .forEach((next) => files.add(next))
  }
  names.delete(`pages/${page}/${page}`)
  return [...names]
}

/** For each page, the pages that can be opened from it. The app loads these ahead while it is idle. */
export const namedPages = () =>
  Object.fromEntries(folders.map((page) => [`pages/${page}/${page}`, linkedPages(page)]))
