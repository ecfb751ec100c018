import { OverlayStack } from './overlays'

/** The sign-in pages: each draws its own header. */
export const AuthLayout = () => <OverlayStack screenOptions={{ headerShown: false }} />
