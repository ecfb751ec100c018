export { createWebLocalKv as createPlatformKv, type Kv } from './localKv'
