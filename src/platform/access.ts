/** Plugins tell by their message only that the user has closed something to the app. */
export const isAccessRefused = (failure: unknown) =>
  /denied|not allowed|permission/i.test(String((failure as Error)?.message))

/** Where the user changes that on iOS. Android closes nothing to the app that it uses itself. */
export async function openAppSettings() {
  const { AppLauncher } = await import('@capacitor/app-launcher')
  await AppLauncher.openUrl({ url: 'app-settings:' })
}
