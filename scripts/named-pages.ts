import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

const pages = 'src/pages'
const filesOf = (page: string) =>
  readdirSync(join(pages, page), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.name.includes('.test.'))
    .map((entry) => readFileSync(join(entry.parentPath, entry.name), 'utf8'))

/** By page the others that its own files name: it leads to them. */
export const namedPages = () =>
  Object.fromEntries(
    readdirSync(pages).map((page) => {
      const names = filesOf(page).flatMap((text) => text.match(/\bpages\/([\w-]+)\/\1\b/g) ?? [])
      const own = `pages/${page}/${page}`
      return [own, [...new Set(names)].filter((name) => name !== own)]
    }),
  )
