import * as Crypto from 'expo-crypto'

/** Random bytes fit for secrets. */
export const randomBytes = (count: number): Uint8Array => Crypto.getRandomBytes(count)

/** A random UUID (version 4). */
export const randomUuid = (): string => Crypto.randomUUID()

/** The SHA-256 of a text's UTF-8 bytes, in lower-case hexadecimal. */
export const sha256Hex = (text: string): Promise<string> =>
  Crypto.digestStringAsync(Crypto.CryptoDigestAlgorithm.SHA256, text)
