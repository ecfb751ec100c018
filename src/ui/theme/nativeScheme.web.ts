/** Browsers have no appearance to override; the page's own styles follow the app. */
export function useNativeColorSchemeSync(): void {}
