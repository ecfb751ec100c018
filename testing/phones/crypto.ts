import { createHash, randomBytes, randomUUID } from 'node:crypto'

// The phones' cryptography by Node's own.

export const CryptoDigestAlgorithm = { SHA256: 'sha256' } as const

export const getRandomBytes = (count: number): Uint8Array => new Uint8Array(randomBytes(count))

export { randomUUID }

export const digestStringAsync = async (algorithm: string, text: string): Promise<string> =>
  createHash(algorithm).update(text).digest('hex')
