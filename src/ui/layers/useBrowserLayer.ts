/** Phones close a layer by their own back action, and return to what opened it by themselves. */
export function useBrowserLayer(_onClose: (() => void) | undefined, _shown: boolean): void {}
