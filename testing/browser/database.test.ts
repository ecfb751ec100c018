import { expect } from 'vitest'
import { test, withoutPrivateFiles } from './app'
import { WITHOUT_APP } from './storedData'

test.for([{ privateFiles: true }, { privateFiles: false }])(
  'what was entered is there after a reload, with private files: $privateFiles',
  async ({ privateFiles }, { openApp }) => {
    const { page } = await openApp({ path: WITHOUT_APP })
    if (!privateFiles) await withoutPrivateFiles(page)
    await page.goto('/budget')
    await page.getByTestId('period-limit-edit').click()
    await page.getByTestId('period-limit').fill('1234.50')
    await page.getByTestId('period-limit-save').click()
    const limit = () => page.getByTestId('period-limit-value').textContent()
    await expect.poll(limit).toContain('1,234.50')

    // Should the browser gain or lose such files later, the data stays where it is.
    await page.addInitScript((had) => {
      StorageManager.prototype.getDirectory = () =>
        had ? Promise.reject(new DOMException('', 'UnknownError')) : Promise.resolve(null as never)
    }, privateFiles)
    await page.reload()
    await expect.poll(limit).toContain('1,234.50')
  },
)
