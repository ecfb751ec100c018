import { createWebLocalKv, type Kv } from './localKv'

export { createMemoryKv, createWebLocalKv, type Kv } from './localKv'

export const createDevicePreferenceKv = (): Kv => createWebLocalKv()

export const createPlatformKv = createDevicePreferenceKv
