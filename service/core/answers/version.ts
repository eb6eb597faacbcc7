import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'
import { ok, withoutLogin, type Endpoint } from '../call.ts'
import { timeText } from '../times.ts'

/** The app's update package. It is large enough for tests to watch the download. */
export const releasePackage = new Uint8Array(3 * 1024 * 1024).map((_, i) => (i * 31 + (i >> 8)) & 0xff)

let digest = ''

export const version: Endpoint = {
  check: withoutLogin(({ store, origin, body }) => {
    const { md5: steered, ...release } = store.release
    if (!release.has_update || body.version === release.latest_version) return ok({ has_update: false })
    digest ||= bytesToHex(md5(releasePackage))
    return ok({
      ...release,
      wgt_url: `${origin}/downloads/quillmere.wgt`,
      full_url: `${origin}/downloads/quillmere.apk`,
      md5: steered ?? digest,
      package_size: '3.00MB',
      update_time: timeText(),
    })
  }),
}
