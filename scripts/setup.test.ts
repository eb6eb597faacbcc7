import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { countProcessors } from './setup.mjs'

const all = availableParallelism()

test.each<[string, Record<string, string>, number]>([
  ['a quota of one', { 'cpu.max': '100000 100000\n' }, 1],
  ['half a one', { 'cpu.max': '50000 100000\n' }, 1],
  ['no quota', { 'cpu.max': 'max 100000\n' }, all],
  ['the older form', { 'cpu/cpu.cfs_quota_us': '200000\n', 'cpu/cpu.cfs_period_us': '200000\n' }, 1],
  ['no quota in it', { 'cpu/cpu.cfs_quota_us': '-1\n', 'cpu/cpu.cfs_period_us': '100000\n' }, all],
  ['no container', {}, all],
])('%s', (_, files, count) => {
  const groups = mkdtempSync(join(tmpdir(), 'groups-'))
  for (const [name, text] of Object.entries(files)) {
    const file = join(groups, name)
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, text)
  }
  expect(countProcessors(groups)).toBe(count)
})
