import type { DataHandle } from '../schema/records'
export declare const db: DataHandle
