/**
 * Whether a plugin failed because the user has denied the app access, for example to the album. Plugins say so only
 * in the text of the error.
 */
export const isAccessRefused = (failure: unknown) =>
  /denied|not allowed|permission/i.test(String((failure as Error)?.message))

/**
 * Opens the iOS settings of this app, where the user can allow the access to the album again. On Android the app
 * saves pictures without a permission.
 */
export async function openAppSettings() {
  const { AppLauncher } = await import('@capacitor/app-launcher')
  await AppLauncher.openUrl({ url: 'app-settings:' })
}
