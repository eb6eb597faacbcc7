import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { countProcessors } from './setup.mjs'

const all = availableParallelism()

test.each<[string, Record<string, string>, number]>([
  ['in a container that may use one processor, it counts one', { 'cpu.max': '100000 100000\n' }, 1],
  ['in a container that may use half a processor, it counts one', { 'cpu.max': '50000 100000\n' }, 1],
  ['in a container that may use all processors, it counts all of them', { 'cpu.max': 'max 100000\n' }, all],
  [
    'on an older Linux system, in a container that may use one processor, it counts one',
    { 'cpu/cpu.cfs_quota_us': '200000\n', 'cpu/cpu.cfs_period_us': '200000\n' },
    1,
  ],
  [
    'on an older Linux system, in a container that may use all processors, it counts all of them',
    { 'cpu/cpu.cfs_quota_us': '-1\n', 'cpu/cpu.cfs_period_us': '100000\n' },
    all,
  ],
  ['outside of a container, it counts all processors of the machine', {}, all],
])('if the setup script runs %s', (_, files, count) => {
  const groups = mkdtempSync(join(tmpdir(), 'groups-'))
  for (const [name, text] of Object.entries(files)) {
    const file = join(groups, name)
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, text)
  }
  expect(countProcessors(groups)).toBe(count)
})
