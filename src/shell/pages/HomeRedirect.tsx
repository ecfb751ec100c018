import { Redirect } from 'expo-router'

/** Stands for pages that this build doesn't have: their links lead home. */
export const HomeRedirect = () => <Redirect href="/" />
