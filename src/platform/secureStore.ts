import * as SecureStore from 'expo-secure-store'
import { forgetFormerInstallation } from './formerInstallation'

export type SecureStoreOptions = {
  /** Readable only while the device is unlocked, and never moved to another device. */
  whenUnlockedThisDeviceOnly?: boolean
}

const protection = (options?: SecureStoreOptions): SecureStore.SecureStoreOptions =>
  options?.whenUnlockedThisDeviceOnly
    ? { keychainAccessible: SecureStore.WHEN_UNLOCKED_THIS_DEVICE_ONLY }
    : {}

const ready = forgetFormerInstallation()

/** The device's encrypted store of small texts. */
export const secureStore = {
  async get(key: string, options?: SecureStoreOptions): Promise<string | null> {
    await ready
    return SecureStore.getItemAsync(key, protection(options))
  },
  async set(key: string, value: string, options?: SecureStoreOptions): Promise<void> {
    await ready
    return SecureStore.setItemAsync(key, value, protection(options))
  },
  async remove(key: string, options?: SecureStoreOptions): Promise<void> {
    await ready
    return SecureStore.deleteItemAsync(key, protection(options))
  },
}
