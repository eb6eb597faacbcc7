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

/** A page by its address, or by the name of its folder where that can be nothing else. */
const namesIn = (text: string) => [
  ...(text.match(/\bpages\/([\w-]+)\/\1\b/g) ?? []),
  ...[...text.matchAll(/'(\w+(?:-\w+)+)'/g)]
    .filter(([, name]) => folders.includes(name!))
    .map(([, name]) => `pages/${name}/${name}`),
]

/** The header names pages only for their titles. */
const leadsOn = (file: string) =>
  file === 'src/shell/works.ts' ||
  (file.startsWith('src/components/') && file !== 'src/components/mobile-header.vue')

/** The pages that a page's own files name, and those that its components name, or what opens its works. */
function waysFrom(page: string) {
  const files = new Set(filesOf(page))
  const names = new Set<string>()
  // A set also hands out what joins it meanwhile.
  for (const file of files) {
    const text = readFileSync(file, 'utf8')
    for (const name of namesIn(text)) names.add(name)
    // The home tab names the likeliest ways itself: more would hold up the first tap after the start.
    if (page === 'index') continue
    importsOf(file, text)
      .filter(leadsOn)
      .forEach((next) => files.add(next))
  }
  names.delete(`pages/${page}/${page}`)
  return [...names]
}

/** By page the others to which it leads. */
export const namedPages = () =>
  Object.fromEntries(folders.map((page) => [`pages/${page}/${page}`, waysFrom(page)]))
