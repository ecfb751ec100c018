import * as SecureStore from 'expo-secure-store'

export type SecureStoreOptions = {
  /** Readable only while the device is unlocked, and never moved to another device. */
  whenUnlockedThisDeviceOnly?: boolean
}

const protection = (options?: SecureStoreOptions): SecureStore.SecureStoreOptions =>
  options?.whenUnlockedThisDeviceOnly
    ? { keychainAccessible: SecureStore.WHEN_UNLOCKED_THIS_DEVICE_ONLY }
    : {}

/** The device's encrypted store of small texts. */
export const secureStore = {
  get: (key: string, options?: SecureStoreOptions): Promise<string | null> =>
    SecureStore.getItemAsync(key, protection(options)),
  set: (key: string, value: string, options?: SecureStoreOptions): Promise<void> =>
    SecureStore.setItemAsync(key, value, protection(options)),
  remove: (key: string, options?: SecureStoreOptions): Promise<void> =>
    SecureStore.deleteItemAsync(key, protection(options)),
}
