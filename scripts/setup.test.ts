import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { availableParallelism, tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, test } from 'vitest'
import { countProcessors } from './setup.mjs'

const all = availableParallelism()

test.each<[string, Record<string, string>, number]>([
  ['one in a container limited to one processor', { 'cpu.max': '100000 100000\n' }, 1],
  ['one in a container limited to half a processor', { 'cpu.max': '50000 100000\n' }, 1],
  ['all processors of the machine in a container without a limit', { 'cpu.max': 'max 100000\n' }, all],
  [
    'one in a container limited to one processor on an older Linux system',
    { 'cpu/cpu.cfs_quota_us': '200000\n', 'cpu/cpu.cfs_period_us': '200000\n' },
    1,
  ],
  [
    'all processors of the machine in a container without a limit on an older Linux system',
    { 'cpu/cpu.cfs_quota_us': '-1\n', 'cpu/cpu.cfs_period_us': '100000\n' },
    all,
  ],
  ['all processors of the machine outside of a container', {}, all],
])('the setup script counts the processors that it may use: %s', (_, files, count) => {
  const groups = mkdtempSync(join(tmpdir(), 'groups-'))
  for (const [name, text] of Object.entries(files)) {
    const file = join(groups, name)
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, text)
  }
  expect(countProcessors(groups)).toBe(count)
})
