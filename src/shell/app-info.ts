export const appInfo = {
  id: 'quillmere',
  appStoreId: import.meta.env.VITE_APP_STORE_ID ?? '',
}
