import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { systemInfo, versionCodeOf } from './system'

it('the Android and iOS projects have the same version as the app', () => {
  const { version, versionCode } = systemInfo()
  const android = readFileSync('android/app/build.gradle', 'utf8')
  const ios = readFileSync('ios/App/App.xcodeproj/project.pbxproj', 'utf8')
  expect(android).toContain(`versionName "${version}"`)
  expect(android).toContain(`versionCode ${versionCode}\n`)
  expect(ios.match(/(MARKETING|CURRENT_PROJECT)_VERSION = .*;/g)).toEqual(
    Array(2)
      .fill([`CURRENT_PROJECT_VERSION = ${versionCode};`, `MARKETING_VERSION = ${version};`])
      .flat(),
  )
})

it('every newer version has a higher version code', () => {
  const codes = ['1.2.5', '1.2.9', '1.2.10', '1.3.0', '1.10.0', '2.0.0'].map(versionCodeOf)
  expect(codes[0]).toBe(125)
  expect(codes).toEqual([...new Set(codes)].sort((a, b) => a - b))
})
