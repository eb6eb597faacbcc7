import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { systemInfo } from './system'

it('has the version that the phone projects install', () => {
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
