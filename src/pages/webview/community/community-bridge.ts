import { request } from '@/platform/http'
import type { AppBridge } from '@/platform/app-bridge'
import { emitAppEvent } from '@/platform/events'
import { createLocalFile, type LocalFile } from '@/platform/local-file'
import { choosePictures } from '@/platform/pictures'
import { copyToPreferences } from '@/platform/storage'
import { copyText } from '@/platform/system'
import { ensureLogin } from '@/shell/ensure-login'

function formOf(entries: [string, FormDataEntryValue][]) {
  const form = new FormData()
  for (const [name, value] of entries)
    if (typeof value === 'string') form.append(name, value)
    else form.append(name, value, value.name)
  return form
}

const keptPhotos = new Map<string, LocalFile[]>()
/** Creates a new file object, because those of a closed iframe would keep its whole memory in use. */
const copyOf = ({ blob, name }: LocalFile) => createLocalFile(new Blob([blob], { type: blob.type }), name)

/** The functions that the app lends to the community, because phone plugins do not work inside an iframe. */
export const communityBridge: AppBridge = {
  request: ({ form, ...options }) => request(form ? { ...options, data: formOf(form) } : options),
  choosePictures,
  copyText,
  keepPhotos(key, photos) {
    const kept = [...photos].map(copyOf)
    keptPhotos.set(key, kept)
    return kept
  },
  findKeptPhotos: (key) => keptPhotos.get(key),
  keepCopy: copyToPreferences,
  checkLogin: ensureLogin,
  reportNewCirclePost: () => emitAppEvent('circlePostPublished'),
}
