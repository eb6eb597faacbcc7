import { version } from '../../package.json'

/** Of the resources that run, which an update may have made newer than the installed app. */
export const appInfo = {
  id: 'quillmere',
  version,
  versionCode: Number(version.replaceAll('.', '')),
  appStoreId: import.meta.env.VITE_APP_STORE_ID ?? '',
}
