import { runnerImport } from 'vite'
import config from '../vitest.config.mts'

/**
 * Imports a module that uses the app's own, for code that Vitest doesn't load with them: they are
 * found as in the unit tests, with Node's twins of the platform files. The path starts at the
 * project's folder.
 */
export async function importWithApp<Module>(path: string): Promise<Module> {
  const { module } = await runnerImport<Module>(path, {
    resolve: config.resolve,
    define: config.define,
    environments: { inline: { resolve: { noExternal: config.test?.server?.deps?.inline } } },
  })
  return module
}
