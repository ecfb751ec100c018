import { chromium } from 'playwright-core'
import type { TestProject } from 'vitest/node'
import { findChromium } from './chromium'
import { serveBuild } from './serve'
import { buildWithService } from './serviceSite'

declare module 'vitest' {
  interface ProvidedContext {
    appUrl: string
    browserEndpoint: string
  }
}

/** One browser and one server for all test files. */
export default async function setup(project: TestProject) {
  buildWithService()
  const browser = await chromium.launchServer({
    executablePath: findChromium(),
    // As on phones, a finger that pulls a page down loads it anew.
    args: ['--pull-to-refresh=1'],
  })
  const site = await serveBuild('dist/web')
  project.provide('appUrl', site.url)
  project.provide('browserEndpoint', browser.wsEndpoint())
  return async () => {
    site.close()
    await browser.close()
  }
}
