// Only the browser edition can be installed; here is nothing to offer.

/**
 * How this browser can install the web app: by its own question ("prompt"), from Google Play, or by
 * the user's hand on an iPhone or iPad, who is then told how.
 */
export type InstallOffer = 'none' | 'prompt' | 'play' | 'ios-hint'

export const useInstallOffer = (): InstallOffer => 'none'

/** Whether the dock offers it, which it does until the user closes the banner. */
export const useInstallBannerShown = (): boolean => false
export const useIosHintShown = (): boolean => false

export function runInstall(): void {}
export function dismissInstallBanner(): void {}
export function dismissIosHint(): void {}

/** Google's sign-in window can't find back to a web app on an iPhone's Home Screen. */
export const googleHiddenInInstalledIos = (): boolean => false
