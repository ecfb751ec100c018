/** A Google ID token together with the service's nonce that it was made for. */
export type GoogleCredential = { idToken: string; nonce: string }

/** Who is asking for a sensitive action: proved by the password, or by a fresh Google sign-in. */
export type ReauthProof = string | { google: GoogleCredential }

/** The proof as the service reads it. */
export function proofBody(proof: ReauthProof): { password: string } | { google: GoogleCredential } {
  if (typeof proof === 'string') return { password: proof }
  const { idToken, nonce } = proof.google
  return { google: { idToken, nonce } }
}
